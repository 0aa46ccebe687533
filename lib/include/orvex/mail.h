/* The mail library, ORXMAI32. */
#pragma once

#include "orvex/mail_envelopes.h"
#include "orvex/mail_folders.h"
#include "orvex/mail_messages.h"
#include "orvex/mail_sessions.h"
#include "orvex/mailboxes.h"

/* The whole C interface of the Orvex client. */
#pragma once

#include "orvex/accounts.h"
#include "orvex/attributes.h"
#include "orvex/convert.h"
#include "orvex/directory.h"
#include "orvex/login.h"
#include "orvex/mail.h"
#include "orvex/mappings.h"
#include "orvex/rpc.h"
#include "orvex/servers.h"
#include "orvex/services.h"
#include "orvex/sockets.h"
#include "orvex/texts.h"
#include "orvex/workstation.h"

/* The whole C interface of the Orvex client. */
#pragma once

#include "orvex/convert.h"
#include "orvex/rpc.h"
#include "orvex/sockets.h"
#include "orvex/workstation.h"

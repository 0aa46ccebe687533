/* The public headers must compile as strict C, and together. */
#include <windows.h>

#pragma GCC diagnostic error "-Wpedantic"

#include "orvex/orvex.h"

#include "orvex/client_common.h"
#include "orvex/devices.h"
#include "orvex/print_backend.h"
#include "orvex/setup.h"

/* The public headers must compile as C, and together. */
#include <windows.h>

#include "orvex/orvex.h"

#include "orvex/client_common.h"
#include "orvex/devices.h"
#include "orvex/print_backend.h"
#include "orvex/setup.h"

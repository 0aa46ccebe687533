// The provider interface of Windows NT: the platform's header, with C linkage.
#pragma once

#include <windows.h>

extern "C" {
#include <npapi.h>
}

// The spooler's provider interface: the platform's header, with what it needs before it. The table of Windows 95 has
// the same entries, with ANSI texts behind the same pointers.
#pragma once

#include <windows.h>

#include <winspool.h>

#include <winsplp.h>

// The machine's event log, reached through the system-call seam.
#pragma once

#include <windows.h>

#include <initializer_list>

namespace base {

/// Reports one event of an EVENTLOG_..._TYPE with its insertion strings and data; false when the log did not take it.
bool LogEvent(const char* source, WORD type, DWORD id, std::initializer_list<const char*> strings,
              const DWORD* data = nullptr);

} // namespace base

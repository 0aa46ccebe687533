// Lines for a debugger.
#pragma once

namespace base {

/// printf to the debugger; cut at 1023 characters. The thread's last error stays as it was.
[[gnu::format(gnu_printf, 1, 2)]] void Trace(const char* format, ...) noexcept;

} // namespace base

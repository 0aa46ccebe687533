#include "platform/base/system_error.h"

#include "platform/base/strings.h"

namespace base {

std::string SystemErrorText(DWORD error)
{
    char text[256];
    const DWORD length = FormatMessageA(FORMAT_MESSAGE_FROM_SYSTEM | FORMAT_MESSAGE_IGNORE_INSERTS, nullptr, error, 0,
                                        text, sizeof text, nullptr);
    return length ? std::string(Trim({text, length})) : Format("Error 0x%08lX.", error);
}

} // namespace base

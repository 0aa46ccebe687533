#include "platform/appfw/automation/ole_exception.h"

#include "platform/base/strings.h"

namespace appfw {
namespace {

std::string SystemText(HRESULT code)
{
    char text[256];
    const DWORD length = FormatMessageA(FORMAT_MESSAGE_FROM_SYSTEM | FORMAT_MESSAGE_IGNORE_INSERTS, nullptr, code, 0,
                                        text, sizeof text, nullptr);
    if (length == 0)
        return base::Format("Automation error 0x%08lX.", code);
    return std::string(base::Trim({text, length}));
}

} // namespace

COleException::COleException(HRESULT code, const std::string& description)
    : std::runtime_error(description.empty() ? SystemText(code) : description), m_code(code)
{
}

} // namespace appfw

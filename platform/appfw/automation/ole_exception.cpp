#include "platform/appfw/automation/ole_exception.h"

#include "platform/base/system_error.h"

namespace appfw {

COleException::COleException(HRESULT code, const std::string& description)
    : std::runtime_error(description.empty() ? base::SystemErrorText(code) : description), m_code(code)
{
}

} // namespace appfw

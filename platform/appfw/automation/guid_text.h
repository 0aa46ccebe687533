#pragma once

#include "platform/base/wide_strings.h"

#include <objbase.h>

namespace appfw {

/// In braces, as the registry has it.
inline std::string GuidText(const GUID& id)
{
    wchar_t text[sizeof "{00000000-0000-0000-0000-000000000000}"];
    StringFromGUID2(id, text, std::size(text));
    return base::Narrow(text);
}

} // namespace appfw

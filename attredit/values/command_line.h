// The editor's switches: /nNAME /v:VENDOR /a:ATTRIBUTE /t:TYPE. The colon is optional.
#pragma once

#include "attredit/values/value_type.h"

#include <string>
#include <string_view>

namespace attredit {

struct CAttrCommandLineInfo {
    /// Whatever is no switch of the editor's is ignored.
    void ParseParam(std::string_view argument);

    std::string objectName;
    ValueType type = kNoType;
    int32_t vendor = 0;
    int32_t attribute = 0;
};

} // namespace attredit

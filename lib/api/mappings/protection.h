// The redirector's mark that keeps login profiles from changing a mapping.
#pragma once

#include "lib/wire/status.h"

namespace api {

enum class MappingKind : uint16_t {
    Printer = 3,
    Drive = 4,
};

Status ReadProtection(MappingKind kind, const char* name, uint32_t* isProtected);
Status SetProtection(MappingKind kind, const char* name, bool protect);

} // namespace api

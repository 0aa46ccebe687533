// What the names and patterns that the user types stand for.
#pragma once

#include "attredit/objects/directory_error.h"
#include "automation/interfaces/values.h"

#include <functional>

namespace attredit {

struct FoundName {
    /// As the directory spells it.
    std::string name;
    int32_t type = dirvale::kNoClass;
};

/// Looks through one nickname. Throws DirectoryError.
FoundName LookUpName(const std::string& name);

using TextSink = std::function<void(const std::string&)>;

/// Finds the objects of one type that a name stands for: itself, or else its members, and theirs. The search goes on
/// after a failure. False when the name itself is at fault.
bool FindTargets(const std::string& name, dirvale::ClassCode type, TextSink onTarget, TextSink onFailure);

} // namespace attredit

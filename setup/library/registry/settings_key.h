// The library's own settings, a key of HKEY_LOCAL_MACHINE at a time.
#pragma once

#include "setup/library/setting.h"

namespace setup {

struct SettingsKey {
    struct Value {
        const char* name;
        SettingField field;
    };

    std::string path;
    std::vector<Value> values;

    /// A missing text or list becomes empty and a missing number stays. Without the key everything stays, and the
    /// error is returned.
    LSTATUS Read() const;
    /// Stops at the first error.
    LSTATUS Write() const;
};

} // namespace setup

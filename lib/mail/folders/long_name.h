// A folder's long name, which travels as bytes with its terminator.
#pragma once

#include "lib/mail/records.h"
#include "lib/wire/status.h"

namespace mail {

using LongName = Counted<VEV_MAIL_LONG_NAME_SIZE>;

inline Status TakeLongName(const char* given, LongName& name)
{
    name.bytes.assign(base::OrEmpty(given)).push_back('\0');
    return name.bytes.size() > LongName::kLongest ? VEV_MAIL_DATA_TOO_LONG : VEV_OK;
}

/// Reads a long name into a cleared record, where it may fill the field without a terminator.
inline auto LongNameOf(VEV_MAIL_FOLDER& folder)
{
    return [&folder](wire::Reader& reader) {
        reader.Read<Counted<>>().bytes.copy(folder.longName, sizeof folder.longName);
    };
}

} // namespace mail

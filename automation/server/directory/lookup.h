// Asks the directory what a name denotes.
#pragma once

#include "automation/server/directory/names.h"

namespace ole {

/// What the toolkit's calls need to reach one object.
struct ObjectAddress {
    VEV_DV_SESS* session;
    const char* name;
    uint16_t type;
};

/// `fullName` is the directory's spelling. Asked with no type, a nickname yields its target's record and name.
Status ReadMainRecord(const ObjectAddress& object, VEV_ASSOC_RECORD& record, std::string& fullName);

constexpr int32_t kNoSubtype = -1;
int32_t SubtypeOf(const VEV_ASSOC_RECORD& record);

struct ResolvedObject {
    std::string name;
    std::string target;   ///< of a nickname: what it points to directly
    std::string realName; ///< of a nickname: what the directory takes it for
    int32_t classCode = kNoClass;
    uint16_t type = VEV_CLASS_ANY;
    int32_t subtype = kNoSubtype;
};

/// For a name from a listing of organizations or groups, the listing's `level` is answer enough.
Status ResolveObjectName(VEV_DV_SESS* session, const std::string& name, ResolvedObject& resolved,
                         uint16_t level = VEV_LEVEL_ITEM);

struct AnalysedName {
    NameParts parts;
    std::string fullName;
    int32_t classCode = kNoClass; ///< by the shape of the name; kObjectName for any object
    bool exists = false;
};

enum class Nicknames {
    Keep,
    Resolve,
};

/// Completes a name part by part. A part that the directory does not know gives 1011, 1012 or 1013.
Status AnalyseName(VEV_DV_SESS* session, const std::string& name, Nicknames nicknames, AnalysedName& analysed);

/// 0 when the status only says that the named thing has yet to be created.
Status AcceptMissing(const AnalysedName& name, Status status);

} // namespace ole

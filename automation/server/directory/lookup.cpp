#include "automation/server/directory/lookup.h"

namespace ole {
namespace {

Status ResolveByRecords(VEV_DV_SESS* session, const std::string& name, ResolvedObject& resolved)
{
    VEV_ASSOC_RECORD record{};
    std::string fullName;
    const Status status = ReadMainRecord({session, name.c_str(), VEV_CLASS_ANY}, record, fullName);
    if (!status && record.kind != VEV_KIND_NICKNAME && SameName(fullName, name)) {
        resolved = {fullName, {}, {}, ClassOfType(record.kind), record.kind, SubtypeOf(record)};
        return VEV_OK;
    }

    // The directory answered under another name, or not at all: this may be a nickname, with or without a target.
    std::string nickname, target = fullName;
    if (ReadMainRecord({session, name.c_str(), VEV_CLASS_NICKNAME}, record, nickname) == VEV_OK)
        target = base::TextIn(record.nickname.target);
    else if (status)
        return status;
    resolved = {nickname.empty() ? name : nickname, target, status ? target : fullName, kNickname, VEV_CLASS_NICKNAME};
    return VEV_OK;
}

using FormatFunction = decltype(VevFormatSDvOrg);

/// Replaces `parts` with the directory's spelling of them.
Status Complete(VEV_DV_SESS* session, FormatFunction* format, NameParts& parts)
{
    NameBuffer completed;
    uint16_t size = completed.kSize;
    const Status status = format(session, BuildName(parts).c_str(), completed.data(), &size);
    return status ? status : SplitName(completed.c_str(), parts);
}

Status CompleteContainers(VEV_DV_SESS* session, NameParts& parts)
{
    NameParts organization{.organization = parts.organization};
    if (const Status status = Complete(session, VevFormatSDvOrg, organization))
        return status;
    parts.organization = organization.organization;
    if (!IsDefinite(parts.group))
        return VEV_OK;

    NameParts group{.group = parts.group, .organization = parts.organization};
    if (const Status status = Complete(session, VevFormatSDvGroup, group))
        return status;
    parts = {parts.item, group.group, group.organization};
    return VEV_OK;
}

Status CompleteItem(VEV_DV_SESS* session, Nicknames nicknames, NameParts& parts)
{
    ResolvedObject object;
    if (const Status status = ResolveObjectName(session, BuildName(parts), object))
        return status;
    const bool follow = object.classCode == kNickname && nicknames == Nicknames::Resolve;
    return SplitName(follow ? object.realName : object.name, parts);
}

int32_t ClassByShape(const NameParts& parts)
{
    if (IsPattern(parts.item))
        return kItemPattern;
    if (IsPattern(parts.group))
        return kGroupPattern;
    if (!IsDefinite(parts.organization))
        return kOrganizationPattern;
    if (parts.group.empty())
        return kOrganization;
    return parts.item.empty() ? kGroup : kObjectName;
}

/// 0 for a pattern, which is never missing.
Status MissingStatusOf(int32_t classCode)
{
    switch (classCode) {
    case kOrganization:
        return VEV_DV_NO_SUCH_ORG;
    case kGroup:
        return VEV_DV_NO_SUCH_GROUP;
    case kObjectName:
        return VEV_DV_NOT_FOUND;
    default:
        return VEV_OK;
    }
}

} // namespace

Status ReadMainRecord(const ObjectAddress& object, VEV_ASSOC_RECORD& record, std::string& fullName)
{
    NameBuffer name;
    uint16_t nameSize = name.kSize, valueSize = 0;
    const Status status = VevGetSDvAssocRecord(object.session, VEV_RECORD_MAIN, object.name, object.type, &record,
                                               name.data(), &nameSize, nullptr, &valueSize);
    if (!status)
        fullName = name.View();
    return status;
}

int32_t SubtypeOf(const VEV_ASSOC_RECORD& record)
{
    switch (record.kind) {
    case VEV_KIND_USER:
        return record.user.subtype;
    case VEV_KIND_SERVICE:
        return record.service.type;
    case VEV_KIND_LIST:
        return record.list.type;
    case VEV_KIND_NICKNAME:
        return record.nickname.hash;
    default:
        return kNoSubtype;
    }
}

Status ResolveObjectName(VEV_DV_SESS* session, const std::string& name, ResolvedObject& resolved, uint16_t level)
{
    resolved = {name};
    if (level == VEV_LEVEL_ORG || level == VEV_LEVEL_GROUP) {
        resolved.classCode = level == VEV_LEVEL_ORG ? kOrganization : kGroup;
        resolved.type = TypeOfClass(resolved.classCode);
        return VEV_OK;
    }

    const Status status = ResolveByRecords(session, name, resolved);
    // A list may hold a mail address with a remark: "Gateway@Mail@Acme[ann]".
    const size_t remark = name.find('[');
    if (status == VEV_DV_BAD_CHARACTER && name.find(']', remark) != name.npos)
        return ResolveByRecords(session, name.substr(0, remark), resolved) ? status : VEV_OK;
    if (status == VEV_DV_BAD_NAME && IsPattern(name)) {
        resolved.classCode = kTemplate;
        return VEV_OK;
    }
    return status;
}

Status AnalyseName(VEV_DV_SESS* session, const std::string& name, Nicknames nicknames, AnalysedName& analysed)
{
    analysed = {.fullName = name};
    NameParts& parts = analysed.parts;
    if (const Status status = SplitName(name, parts))
        return status;
    analysed.classCode = ClassByShape(parts);
    const Status missing = MissingStatusOf(analysed.classCode);

    Status status = IsDefinite(parts.organization) ? CompleteContainers(session, parts) : VEV_OK;
    if (missing && (status == VEV_DV_NO_SUCH_ORG || status == VEV_DV_NO_SUCH_GROUP))
        status = missing;
    if (!status && analysed.classCode == kObjectName)
        status = CompleteItem(session, nicknames, parts);

    analysed.fullName = BuildName(parts);
    analysed.exists = missing && !status;
    return status;
}

Status AcceptMissing(const AnalysedName& name, Status status)
{
    return status == MissingStatusOf(name.classCode) ? VEV_OK : status;
}

} // namespace ole

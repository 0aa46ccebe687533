#include "console/optimizer/former_names.h"

#include "orvex/attributes.h"
#include "orvex/convert.h"
#include "orvex/directory_listing.h"

#include <windows.h>

namespace optimizer {
namespace {

constexpr VEV_ATTR_ID kRenameAttribute{0, 11};
/// A byte, the outcome and the time come first.
constexpr size_t kFormerNameOffset = 9;
constexpr size_t kRenameRecordSize = 1024;

std::string PlainCapitals(std::string name)
{
    VevConvLatin1ToUpAscii(name.data());
    return name;
}

VEV_STATUS AddGroupsBeside(Session& session, const std::string& name, std::vector<std::string>& groups)
{
    const std::string pattern = "*@" + name.substr(name.rfind('@') + 1);
    auto listing = orvex::DirectoryListing::Names(session, pattern, VEV_LEVEL_GROUP, VEV_CLASS_GROUP);
    for (const char* group : listing)
        groups.emplace_back(group);
    return IsMissing(listing.Status()) ? VEV_OK : listing.Status();
}

VEV_STATUS ReadFormerName(Session& session, const char* user, std::string& former)
{
    char record[kRenameRecordSize + 1] = {};
    uint32_t type = VEV_ATTR_BINARY, offset = 0, count = kRenameRecordSize, flags = 0;
    const VEV_STATUS status =
        VevGetSDvAttr(session, user, VEV_CLASS_USER, &kRenameAttribute, &type, &offset, &count, record, &flags);
    former = record + kFormerNameOffset;
    return status == VEV_ATTR_NOT_FOUND ? VEV_OK : status;
}

} // namespace

VEV_STATUS FormerNames::ReadGroup(Session& session, const std::string& group, Renames& renames) const
{
    auto users = orvex::DirectoryListing::Names(session, "*@" + group, VEV_LEVEL_ITEM, VEV_CLASS_USER);
    for (const char* user : users) {
        if (m_cancelled)
            return ERROR_CANCELLED;
        std::string former;
        if (const VEV_STATUS status = ReadFormerName(session, user, former))
            return status;
        if (!former.empty())
            renames[PlainCapitals(former)] = user;
    }
    return IsMissing(users.Status()) ? VEV_OK : users.Status();
}

VEV_STATUS FormerNames::FindUser(Session& session, std::vector<std::string> groups, const std::string& name,
                                 std::string& user)
{
    if (const VEV_STATUS status = AddGroupsBeside(session, name, groups))
        return status;
    for (const std::string& group : groups) {
        auto known = m_groups.find(PlainCapitals(group));
        if (known == m_groups.end()) {
            Renames renames;
            if (const VEV_STATUS status = ReadGroup(session, group, renames))
                return status;
            known = m_groups.emplace(PlainCapitals(group), std::move(renames)).first;
        }
        if (const auto rename = known->second.find(PlainCapitals(name)); rename != known->second.end()) {
            user = rename->second;
            break;
        }
    }
    return VEV_OK;
}

} // namespace optimizer

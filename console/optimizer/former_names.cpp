#include "console/optimizer/former_names.h"

#include "console/optimizer/resource.h"
#include "orvex/attributes.h"
#include "orvex/directory_listing.h"
#include "orvex/rpc.h"
#include "orvex/servers.h"
#include "platform/appfw/texts.h"

#include <windows.h>

namespace optimizer {
namespace {

constexpr uint32_t kAttributesRevision = 53000;
constexpr VEV_ATTR_ID kRenameAttribute{0, 11};
/// A byte, the outcome and the time come first.
constexpr size_t kFormerNameOffset = 9;
constexpr size_t kRenameRecordSize = 1024;

VEV_STATUS ReadServerRevision(Session& session, const std::string& group, uint32_t& revision)
{
    Name server;
    uint16_t size = Name::kSize;
    VEV_PORT port;
    VEV_STATUS status = VevGetSDvGroup(session, group.c_str(), server.data(), &size);
    if (status || (status = VevCreateSSvrWkp(session, server.c_str(), VEV_SERVICE_DIRECTORY, &port)))
        return status;
    return VevGetSvrLRev(&port, nullptr, nullptr, &revision, nullptr, nullptr, nullptr);
}

/// VEV_ATTR_NOT_FOUND for a user who was not renamed.
VEV_STATUS ReadFormerName(Session& session, const char* user, std::string& former)
{
    char record[kRenameRecordSize + 1] = {};
    uint32_t type = VEV_ATTR_BINARY, offset = 0, count = kRenameRecordSize, flags = 0;
    const VEV_STATUS status =
        VevGetSDvAttr(session, user, VEV_CLASS_USER, &kRenameAttribute, &type, &offset, &count, record, &flags);
    former = record + kFormerNameOffset;
    return status;
}

} // namespace

VEV_STATUS FormerNames::Read(Session& session, const std::atomic<bool>& cancelled)
{
    auto groups = orvex::DirectoryListing::Names(session, "*@*", VEV_LEVEL_GROUP, VEV_CLASS_GROUP);
    for (const char* group : groups) {
        if (const VEV_STATUS status = ReadGroup(session, group, cancelled))
            return status;
    }
    return groups.Status();
}

VEV_STATUS FormerNames::ReadGroup(Session& session, const std::string& group, const std::atomic<bool>& cancelled)
{
    bool hasUsers = false;
    auto users = orvex::DirectoryListing::Names(session, "*@" + group, VEV_LEVEL_ITEM, VEV_CLASS_USER);
    for (const char* user : users) {
        if (cancelled)
            return ERROR_CANCELLED;
        std::string former;
        const VEV_STATUS status = ReadFormerName(session, user, former);
        if (status == VEV_OK)
            m_renames[PlainCapitals(former)] = user;
        else if (status != VEV_ATTR_NOT_FOUND)
            return status;
        hasUsers = true;
    }
    if (users.Status())
        return users.Status();

    uint32_t revision = kAttributesRevision;
    const VEV_STATUS status = hasUsers ? ReadServerRevision(session, group, revision) : VEV_OK;
    if (revision < kAttributesRevision)
        m_groupWithoutNotes = group;
    return status;
}

std::string FormerNames::DoubtAbout(const std::string& name) const
{
    if (const auto rename = m_renames.find(PlainCapitals(name)); rename != m_renames.end())
        return appfw::FormatText(IDS_FORMER_NAME, rename->second);
    if (!m_groupWithoutNotes.empty())
        return appfw::FormatText(IDS_NO_FORMER_NAMES, m_groupWithoutNotes);
    // Whoever was renamed once may have been renamed before.
    return m_renames.empty() ? "" : appfw::FormatText(IDS_MAYBE_FORMER_NAME, m_renames.begin()->second);
}

} // namespace optimizer

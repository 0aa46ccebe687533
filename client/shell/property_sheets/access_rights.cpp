#include "client/shell/property_sheets/access_rights.h"

#include "client/providers/names/directory_session.h"
#include "client/shared/found_name.h"
#include "client/shared/login_state.h"
#include "client/shell/property_sheets/temporary_drive.h"
#include "orvex/convert.h"
#include "platform/base/files.h"
#include "platform/base/handle.h"
#include "platform/base/strings.h"

#include <algorithm>
#include <cstring>

namespace shell {
namespace {

// VEV_RIGHTS_ENTRY.type
constexpr uint16_t kUserEntry = 1;
constexpr uint16_t kGroupEntry = 2;
constexpr uint16_t kOrganizationEntry = 4;
constexpr uint16_t kListEntry = 8;

bool Administers(const std::string& user, const std::string& service)
{
    const size_t group = service.find('@');
    if (group == service.npos)
        return false;
    provider::DirectorySession session;
    const std::string list = VEV_ADMIN_LIST_NAME + service.substr(group);
    uint16_t isMember = FALSE;
    return session &&
           VevTestSDvMembership(session.Get(), user.c_str(), list.c_str(), VEV_MEMBER_INDIRECT, &isMember) == VEV_OK &&
           isMember;
}

/// Depth first, up to the first failure. Returns a status or a Windows error.
uint32_t CopyToAllIn(const std::string& folder, const std::string& source)
{
    // A link may lead out of the folder, or back into it.
    constexpr DWORD kFolderLink = FILE_ATTRIBUTE_DIRECTORY | FILE_ATTRIBUTE_REPARSE_POINT;
    WIN32_FIND_DATAW found;
    const base::FindHandle search(FindFirstFileW(base::Widen(base::JoinPath(folder, "*")).c_str(), &found));
    for (bool more = static_cast<bool>(search); more; more = FindNextFileW(search.Get(), &found)) {
        const std::wstring_view ownName = found.cFileName;
        if (ownName == L"." || ownName == L".." || (found.dwFileAttributes & kFolderLink) == kFolderLink)
            continue;
        const std::string name = client::FoundName(found);
        if (name.empty())
            return ERROR_NO_UNICODE_TRANSLATION;
        const std::string path = base::JoinPath(folder, name);
        uint32_t failure = VevDuplicateAccessRightsList(source.c_str(), path.c_str());
        if (!failure && found.dwFileAttributes & FILE_ATTRIBUTE_DIRECTORY)
            failure = CopyToAllIn(path, source);
        if (failure)
            return failure;
    }
    const DWORD ending = GetLastError();
    return ending == ERROR_NO_MORE_FILES || ending == ERROR_FILE_NOT_FOUND ? ERROR_SUCCESS : ending;
}

struct Completed {
    uint16_t type;
    std::string name;
};

/// The parts with an asterisk stay as they were typed.
std::optional<Completed> Complete(const std::string& name, std::span<const std::string_view> parts)
{
    const auto isWild = [&](size_t part) { return parts[part].find('*') != std::string_view::npos; };
    if (isWild(2) || (isWild(1) && !isWild(0)))
        return std::nullopt;
    provider::DirectorySession session;
    if (!session)
        return std::nullopt;

    char full[VEV_NAME_SIZE];
    uint16_t size = sizeof full;
    if (isWild(0)) {
        const size_t known = (isWild(1) ? name.rfind('@') : name.find('@')) + 1;
        if ((isWild(1) ? VevFormatSDvOrg : VevFormatSDvGroup)(session.Get(), name.c_str() + known, full, &size))
            return std::nullopt;
        return Completed{isWild(1) ? kOrganizationEntry : kGroupEntry, name.substr(0, known) + full};
    }
    VEV_ASSOC_RECORD record{};
    if (VevGetSDvAssocRecord(session.Get(), VEV_RECORD_MAIN, name.c_str(), VEV_CLASS_ANY, &record, full, &size, nullptr,
                             nullptr) != VEV_OK ||
        (record.kind != VEV_KIND_USER && record.kind != VEV_KIND_LIST))
        return std::nullopt;
    return Completed{record.kind == VEV_KIND_USER ? kUserEntry : kListEntry, full};
}

} // namespace

std::shared_ptr<AccessRights> AccessRights::Read(const NetworkObject& object)
{
    const std::string user = client::LoggedInUser();
    if (user.empty())
        return nullptr;
    const TemporaryDrive drive(object.service);
    const std::string path = drive.PathOf(object.path);
    if (drive.Status() || path.size() >= MAX_PATH)
        return nullptr;

    const auto rights = std::make_shared<AccessRights>();
    rights->m_object = object;
    std::string pcUser = user;
    VevConvLatin1ToPcm(pcUser.data());
    uint32_t granted = 0;
    const VEV_STATUS status = VevGetUserAccessRights(pcUser.c_str(), path.c_str(), VEV_VIEW_NATIVE, &granted);
    rights->m_isOnOldDrive = status == VEV_RIGHTS_OLD_DRIVE;
    if ((status && !rights->m_isOnOldDrive) || VevGetAccessRightsList(path.c_str(), VEV_VIEW_NATIVE, &rights->list))
        return nullptr;
    rights->m_stored = rights->list;

    // On an old drive a file merely shows the list of its directory.
    const bool hasOwnList = !(rights->m_isOnOldDrive && rights->IsOfFile());
    rights->m_mayEdit = hasOwnList && (granted & VEV_RIGHT_CONTROL || Administers(user, object.service));
    return rights;
}

uint32_t AccessRights::Write()
{
    const bool isStored = m_stored && std::memcmp(&list, &*m_stored, sizeof list) == 0;
    if (isStored && !copyBelow)
        return VEV_OK;
    const TemporaryDrive drive(m_object.service);
    if (drive.Status())
        return drive.Status();

    const std::string path = drive.PathOf(m_object.path);
    // The call changes the record that it is given, and refuses one whose saved view is unknown.
    VEV_ACCESS_RIGHTS_LIST copy = list;
    copy.savedView = copy.view;
    m_stored.reset();
    if (const VEV_STATUS status = VevSetAccessRightsList(path.c_str(), &copy))
        return status;
    m_stored = list;
    m_isPartlyCopied = copyBelow;
    if (const uint32_t failure = copyBelow ? CopyToAllIn(path, path) : VEV_OK)
        return failure;
    copyBelow = m_isPartlyCopied = false;
    return VEV_OK;
}

std::string ShownName(const char (&name)[VEV_NAME_SIZE])
{
    std::string text(base::TextIn(name));
    VevConvPcmToLatin1(text.data());
    return text;
}

std::optional<VEV_RIGHTS_ENTRY> EntryFor(const std::string& typed)
{
    const auto parts = base::Split(typed, '@');
    if (parts.size() != 3 || std::ranges::any_of(parts, &std::string_view::empty))
        return std::nullopt;
    const auto completed = Complete(typed, parts);
    VEV_RIGHTS_ENTRY entry{};
    if (!completed || !base::CopyText(entry.name, completed->name))
        return std::nullopt;
    entry.type = completed->type;
    VevConvLatin1ToPcm(entry.name);
    return entry;
}

} // namespace shell

#include "client/providers/network/logon/stored_profile_95.h"

#include "platform/base/strings.h"

#include <algorithm>
#include <cstring>

namespace provider {
namespace {

constexpr uint32_t kVendor = 18;
constexpr uint32_t kFirstNumber = 100'000;

enum class EntryKind : uint8_t {
    File = 1,
    Folder = 2,
};

struct Header {
    EntryKind kind;
    char path[255]; ///< begins with a backslash
};

/// The path below the profile folder. Nothing when it is not terminated or would lead out of the folder or to a device.
std::optional<std::string> PathIn(const Header& header)
{
    const std::string_view path = base::TextIn(header.path);
    if (path.size() == sizeof header.path || !path.starts_with('\\') || path.find_first_of(":/\n") != path.npos)
        return std::nullopt;
    // Windows 95 also reads "..." as a way up.
    const auto isOnlyDots = [](std::string_view component) { return base::Trim(component, ". ").empty(); };
    if (std::ranges::any_of(base::Split(path.substr(1), '\\'), isOnlyDots))
        return std::nullopt;

    const std::string folder = ProfileFolder::Path();
    char full[2 * MAX_PATH] = "";
    GetFullPathNameA((folder + std::string(path)).c_str(), sizeof full, full, nullptr);
    return base::StartsWithNoCase(full, folder + '\\') ? std::optional<std::string>(full + folder.size())
                                                       : std::nullopt;
}

} // namespace

bool StoredProfile::CanHold(const std::string& path)
{
    return path.size() < sizeof Header::path;
}

StoredValue StoredProfile::At(uint32_t number) const
{
    return {m_session, m_user, VEV_CLASS_USER, {kVendor, number}};
}

bool StoredProfile::Read(const Visitor& visit)
{
    std::string value;
    for (m_end = kFirstNumber;; ++m_end) {
        if (At(m_end).Read(value) != VEV_OK)
            return false;
        if (value.empty())
            return true;
        Header header{};
        std::memcpy(&header, value.data(), std::min(value.size(), sizeof header));
        const bool isKnown = header.kind == EntryKind::File || header.kind == EntryKind::Folder;
        const auto path = isKnown && value.size() >= sizeof header ? PathIn(header) : std::nullopt;
        // The second value for a file is one that could not be deleted.
        if (!path || ProfileFolder::IsNote(*path) || !m_numbers.emplace(*path, m_end).second) {
            m_spare.insert(m_end);
            continue;
        }
        const std::string_view content = std::string_view(value).substr(sizeof header);
        const Print print = header.kind == EntryKind::Folder ? kFolderPrint : PrintOf(content);
        m_files.emplace(*path, print);
        visit(*path, print, content);
    }
}

bool StoredProfile::Update(ProfileFolder& folder, const Paths& changed, const Paths& gone)
{
    for (const std::string& path : gone) {
        // Should this break off, the file comes back: on another computer the same content may get this name again.
        folder.agreed.erase(path);
        m_spare.insert(m_numbers.at(path));
    }
    for (const std::string& path : changed) {
        const auto known = m_numbers.find(path);
        const bool isNew = known == m_numbers.end();
        // What an unfinished deletion has left behind the end must not show again.
        if ((isNew && !At(m_end + 1).Delete()) || !Store(folder, path, isNew ? m_end : known->second))
            return false;
        m_end += isNew;
    }
    return FillSpare();
}

bool StoredProfile::Store(ProfileFolder& folder, const std::string& path, uint32_t number) const
{
    Header header{EntryKind::Folder};
    base::CopyText(header.path, path);
    std::string content;
    Print print = kFolderPrint;
    if (folder.PrintAt(path) != kFolderPrint) {
        auto read = folder.Read(path);
        if (!read)
            return false;
        header.kind = EntryKind::File;
        content = std::move(*read);
        print = PrintOf(content);
    }
    content.insert(0, reinterpret_cast<const char*>(&header), sizeof header);
    const VEV_STATUS status = At(number).Write(std::move(content));
    if (status == VEV_OK)
        folder.agreed[path] = print;
    else if (status == VEV_DV_VALUE_CUT)
        folder.agreed.erase(path);
    else
        folder.agreed[path].insert(0, 1, kUnsure);
    return status == VEV_OK;
}

/// Moves the last values to the spare numbers.
bool StoredProfile::FillSpare()
{
    for (const uint32_t number : m_spare) {
        const StoredValue last = At(--m_end);
        std::string value;
        if (number != m_end && (last.Read(value) != VEV_OK || value.empty() || At(number).Write(value) != VEV_OK))
            return false;
        if (!last.Delete())
            return false;
    }
    return true;
}

} // namespace provider

// A user's profile folder in the directory, by which it follows the user between workstations.
//
// Each file or folder is an attribute of the user, numbered from 18:100000 without gaps. Its value is a header of 256
// bytes, a kind and the path below the folder, and then a file's content. Values of other kinds count for nothing.
#pragma once

#include "client/providers/network/logon/profile_folder_95.h"
#include "client/providers/network/logon/stored_value_95.h"

#include <functional>
#include <set>
#include <vector>

namespace provider {

class StoredProfile {
public:
    using Paths = std::vector<std::string>;
    using Visitor = std::function<void(const std::string& path, const Print& print, std::string_view content)>;

    StoredProfile(DirectorySession& session, std::string user) : m_session(session), m_user(std::move(user)) {}

    static bool CanHold(const std::string& path);

    /// Shows every file. False when the directory fails before the last.
    bool Read(const Visitor& visit);
    /// The files that Read has found.
    const Prints& Files() const { return m_files; }

    /// Stores those at `changed` as they are in the folder, and deletes those at `gone`. When it breaks off, each file
    /// is there as it was or as it is, or is missing while its new content is under way; deleted ones may come back.
    bool Update(ProfileFolder& folder, const Paths& changed, const Paths& gone);

private:
    StoredValue At(uint32_t number) const;
    bool Store(ProfileFolder& folder, const std::string& path, uint32_t number) const;
    bool FillSpare();

    DirectorySession& m_session;
    std::string m_user;
    Prints m_files;
    std::map<std::string, uint32_t, LessPath> m_numbers;
    /// The numbers of values that count for nothing, the highest first.
    std::set<uint32_t, std::greater<>> m_spare;
    /// The number after the last.
    uint32_t m_end = 0;
};

} // namespace provider

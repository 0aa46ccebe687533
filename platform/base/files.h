// Whole files and their paths. Failures leave their cause in GetLastError.
#pragma once

#include <optional>
#include <string>
#include <string_view>

namespace base {

/// Joins with exactly one backslash.
std::string JoinPath(std::string_view folder, std::string_view name);
/// What stands before the last separator; empty when there is none.
std::string FolderOf(std::string_view path);
std::string FileNameOf(std::string_view path);
/// The user's folder for temporary files.
std::string TempFolder();
/// The system directory of Windows.
std::string SystemFolder();

bool FileExists(const std::string& path);
bool FolderExists(const std::string& path);
/// Creates a folder and those above it; true when it exists afterwards.
bool CreateFolders(const std::string& path);

std::optional<std::string> ReadWholeFile(const std::string& path);
/// Writes beside the file and then renames, so a failure leaves the old content as it was.
bool WriteWholeFile(const std::string& path, std::string_view content);

} // namespace base

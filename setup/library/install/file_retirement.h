// Getting a file out of the way that a program may still be using.
#pragma once

#include <string>

namespace setup {

/// The path with `mark` as the third character of its extension, or behind a shorter one: OLD.DL$, A.B$, README.$
std::string MarkedName(const std::string& path, char mark);

/// Deletes a file, or else moves it aside and has it deleted at the next restart. False when there was no such file,
/// or when it can go only at that restart.
bool RetireFile(const std::string& path);
/// Whether a file of this name would be deleted at the next restart.
bool IsLeaving(const std::string& path);

/// Whether an old server needs this file of the client itself.
bool IsSharedWithServer(const std::string& path);

} // namespace setup

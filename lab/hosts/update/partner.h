// What the stand-ins for the two 16-bit halves of the revision update share.
#pragma once

#include "lab/shared/segmented_pointer.h"
#include "platform/base/files.h"
#include "setup/update/file_listing.h"
#include "setup/update/folders.h"

namespace lab {

/// In a client's folder: which revision it is, as Revision under [Client].
constexpr char kRevisionFile[] = "REVISION.INI";
constexpr char kSettingsFile[] = "reg.ini";
constexpr char kSettingsKey[] = "SOFTWARE\\Tolmar\\Vev\\Client";

/// Records the host call "update STEP DETAILS". False when the environment variable LAB_FAILING_STEP names the step.
bool BeginStep(const std::string& step, const std::string& details = "");

std::string InClientFolder(std::string_view name);

/// A list of files in the client's folder, which lasts until this library makes the next.
update::SegmentedPointer MakeFileList(const std::vector<std::string>& names);
/// The paths of the records that are not blanked.
std::vector<std::string> PathsIn(FileList list);

} // namespace lab

// The system's Open and Save As dialogs.
#pragma once

#include "platform/appfw/texts.h"

#include <optional>

namespace appfw {

struct FileChoice {
    /// Descriptions and patterns in turn: "Text files|*.txt|All files|*.*".
    std::string filter;
    /// Without the dot; added to a name that has none.
    std::string defaultExtension;
    /// The name or path offered at first.
    std::string path;
    std::string folder;
    std::string title;
};

/// The path of an existing file, or nothing when the user cancels.
std::optional<std::string> ChooseFileToOpen(const FileChoice& choice);
/// Asks before it answers with a file that exists.
std::optional<std::string> ChooseFileToSave(const FileChoice& choice);

} // namespace appfw

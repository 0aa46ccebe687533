// What differs between the Windows NT and the Windows 95 build.
#pragma once

#include <windows.h>

#include <string>

namespace support {

extern const char kResourceLibrary[];
/// With the help window, if any, in which the pop-up options are explained.
extern const char kPopupHelpFile[];

enum class AssistanceTopic {
    Browsing,
    Subset,
    SearchList
};

void ShowAssistanceHelp(HWND dialog, AssistanceTopic topic);

/// A description from directory assistance, as it is to be shown.
std::string ShownDescription(std::string description);

/// The version that the about box gives for a module.
std::string ShownVersion(const std::string& fileVersion);

} // namespace support

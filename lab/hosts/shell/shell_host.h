// The part of the Windows shell that Wine lacks: it knows no network entries and printers, and never asks a
// context-menu handler. Each function needs an apartment, and throws when an extension is not registered.
#pragma once

#include "platform/appfw/automation/com_ptr.h"

#include <shlobj.h>

#include <string>
#include <vector>

namespace lab {

using Selection = appfw::ComPtr<IDataObject>;

/// A file, folder, drive or printer.
Selection SelectFile(const std::string& path);

/// An entry of the network, as the bytes of its "Net Resource" block.
Selection SelectNetResource(const std::string& block);
std::string NetResourceBytes(DWORD displayType, const std::string& remoteName, const std::string& provider = "");

/// The pages that the property-sheet extension adds. As in Windows, it is released before they are shown.
std::vector<HPROPSHEETPAGE> CollectPages(const Selection& selection);

/// Runs a sheet with the caption "TITLE Properties".
void ShowPages(const std::string& title, std::vector<HPROPSHEETPAGE> pages);

appfw::ComPtr<IContextMenu> MenuHandlerFor(const Selection& selection);

} // namespace lab

// usage: labshell [PATH | PRINTER]
//
// Shows the network's pages for a drive, a network path or a printer. Without one it shows the menu of the network's
// own entry.
#include "lab/hosts/shell/shell_host.h"
#include "platform/base/handle.h"
#include "platform/base/strings.h"

#include <winnetwk.h>

#include <stdexcept>

namespace {

void ShowNetworkMenu()
{
    // Numbering starts at 1 because TrackPopupMenu returns 0 when the user picks nothing.
    constexpr UINT kFirstId = 1;
    const auto handler =
        lab::MenuHandlerFor(lab::SelectNetResource(lab::NetResourceBytes(RESOURCEDISPLAYTYPE_ROOT, "")));
    const base::MenuHandle menu(CreatePopupMenu());
    handler->QueryContextMenu(menu.Get(), 0, kFirstId, MAXSHORT, CMF_NORMAL);

    // A popup menu needs an owner window. The system's STATIC class saves registering one, and the
    // menu opens at the corner of its client area.
    const base::Handle<HWND, DestroyWindow> owner(CreateWindowA(
        "STATIC", "Entire Network", WS_CAPTION | WS_VISIBLE, 200, 200, 240, 100, nullptr, nullptr, nullptr, nullptr));
    SetForegroundWindow(owner.Get());
    POINT corner{};
    ClientToScreen(owner.Get(), &corner);
    if (const UINT id = TrackPopupMenu(menu.Get(), TPM_RETURNCMD, corner.x, corner.y, 0, owner.Get(), nullptr)) {
        // The handler wants an offset from the first id, not the id itself: choosing id 3 sends 2.
        CMINVOKECOMMANDINFO command{.cbSize = sizeof command, .lpVerb = MAKEINTRESOURCEA(id - kFirstId)};
        handler->InvokeCommand(&command);
    }
}

void ShowProperties(const std::string& path)
{
    // Two leading backslashes mark a network path, which goes as a share record. Anything else,
    // such as "F:\" or a printer, goes as a file.
    auto pages = lab::CollectPages(path.starts_with("\\\\")
                                       ? lab::SelectNetResource(lab::NetResourceBytes(RESOURCEDISPLAYTYPE_SHARE, path))
                                       : lab::SelectFile(path));
    if (pages.empty())
        throw std::runtime_error("The network has no pages for " + path);
    lab::ShowPages(path, std::move(pages));
}

} // namespace

int WINAPI WinMain(HINSTANCE, HINSTANCE, char* arguments, int)
{
    try {
        // Declared first, so that it outlives the COM pointers that the calls below hold.
        const appfw::OleApartment apartment;
        if (const std::string path(base::Trim(arguments, " \"")); path.empty())
            ShowNetworkMenu();
        else
            ShowProperties(path);
        return 0;
    } catch (const std::exception& failure) {
        // A WinMain program has no console of its own, so failures go to a message box.
        MessageBoxA(nullptr, failure.what(), "labshell", MB_ICONERROR);
        return 1;
    }
}

#include "platform/appfw/file_chooser.h"

#include "platform/appfw/modal_window.h"
#include "platform/appfw/threads.h"
#include "platform/base/strings.h"

#include <cderr.h>
#include <commdlg.h>

#include <algorithm>

namespace appfw {
namespace {

const char* OrNull(const std::string& text)
{
    return text.empty() ? nullptr : text.c_str();
}

std::optional<std::string> Choose(const FileChoice& choice, DWORD flags, decltype(GetOpenFileNameA)* show)
{
    std::string filter = choice.filter + '|';
    std::ranges::replace(filter, '|', '\0');
    char path[MAX_PATH];
    base::CopyText(path, choice.path);

    OPENFILENAMEA request{.lStructSize = sizeof request,
                          .hwndOwner = CurrentOwner(),
                          .lpstrFilter = choice.filter.empty() ? nullptr : filter.c_str(),
                          .lpstrFile = path,
                          .nMaxFile = sizeof path,
                          .lpstrInitialDir = OrNull(choice.folder),
                          .lpstrTitle = OrNull(choice.title),
                          .Flags = flags | OFN_HIDEREADONLY | OFN_PATHMUSTEXIST | OFN_NOCHANGEDIR,
                          .lpstrDefExt = OrNull(choice.defaultExtension)};
    bool chosen = show(&request);
    if (!chosen && CommDlgExtendedError() == FNERR_INVALIDFILENAME) {
        // The dialog does not even open when the name on offer is one that no file can have.
        path[0] = '\0';
        chosen = show(&request);
    }
    // A dialog that WM_QUIT has ended answers with the name on offer.
    return chosen && !IsQuitting() ? std::optional<std::string>(path) : std::nullopt;
}

} // namespace

std::optional<std::string> ChooseFileToOpen(const FileChoice& choice)
{
    return Choose(choice, OFN_FILEMUSTEXIST, GetOpenFileNameA);
}

std::optional<std::string> ChooseFileToSave(const FileChoice& choice)
{
    return Choose(choice, OFN_OVERWRITEPROMPT, GetSaveFileNameA);
}

} // namespace appfw

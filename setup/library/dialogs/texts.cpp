#include "setup/library/dialogs/texts.h"

#include "platform/base/library.h"

namespace setup {

std::string LoadText(int id)
{
    return base::LoadText(Resources(), id);
}

int ShowMessage(HWND owner, const std::string& text, const std::string& caption, UINT style)
{
    return MessageBoxA(owner, text.c_str(), caption.empty() ? nullptr : caption.c_str(), style);
}

bool AskYesNo(HWND owner, const std::string& question, int captionId, UINT icon)
{
    return ShowMessage(owner, question, LoadText(captionId), MB_YESNO | icon) == IDYES;
}

bool ConfirmQuit(HWND owner)
{
    return AskYesNo(owner, LoadText(IDS_QUIT_QUESTION), IDS_QUIT_CAPTION);
}

} // namespace setup

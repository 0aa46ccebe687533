#include "setup/library/dialogs/setup_dialog.h"

#include "orvex/client_common.h"
#include "platform/base/strings.h"
#include "platform/base/window_placement.h"

namespace setup {

SetupDialog::SetupDialog(int templateId, bool setupMode, HelpTopic help)
    : PlainDialog(Resources(), templateId), m_setupMode(setupMode), m_help(help)
{
}

void SetupDialog::OnInit()
{
    base::CenterOnScreen(Window());
    if (m_setupMode) {
        SetText(IDOK, LoadText(IDS_CONTINUE));
        SetText(IDCANCEL, LoadText(IDS_EXIT_SETUP));
    }
    Load();
}

void SetupDialog::OnCommand(int id, int notification)
{
    if (id == IDOK) {
        if (Store())
            Close(IDOK);
    } else if (id == IDCANCEL) {
        if (!m_setupMode || ConfirmQuit(Window()))
            Close(IDCANCEL);
    } else if (id == IDC_SETUP_HELP) {
        OrvexHelpContext(Window(), base::Format("%s>%s", m_help.file, m_help.window).c_str(), m_help.context);
    } else {
        OnControl(id, notification);
    }
}

void SetupDialog::Close(int result) const
{
    if (m_help.context)
        OrvexHelpQuit(Window(), m_help.file);
    End(result);
}

bool SetupDialog::Refuse(int id, const std::string& reason) const
{
    char caption[128] = {};
    GetWindowTextA(Window(), caption, sizeof caption);
    ShowMessage(Window(), reason, caption, MB_ICONWARNING);
    Focus(id);
    return false;
}

bool SetupDialog::TakeNumber(int id, DWORD& number) const
{
    const auto typed = Number(id);
    number = typed.value_or(number);
    return typed || Refuse(id, LoadText(IDS_BAD_NUMBER));
}

void SetupDialog::AddToList(int id, const Strings& texts) const
{
    for (const std::string& text : texts)
        Send(id, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(text.c_str()));
}

Strings SetupDialog::ListTexts(int id) const
{
    Strings texts(Send(id, LB_GETCOUNT));
    for (size_t index = 0; index < texts.size(); ++index) {
        std::string& text = texts[index];
        text.resize(Send(id, LB_GETTEXTLEN, index));
        text.resize(Send(id, LB_GETTEXT, index, reinterpret_cast<LPARAM>(text.data())));
    }
    return texts;
}

std::string SetupDialog::ListSelection(int id) const
{
    const LRESULT index = Send(id, LB_GETCURSEL);
    return index == LB_ERR ? "" : ListTexts(id)[index];
}

int SetupDialog::FindInList(int id, const std::string& text) const
{
    return Send(id, LB_FINDSTRINGEXACT, -1, reinterpret_cast<LPARAM>(text.c_str()));
}

} // namespace setup

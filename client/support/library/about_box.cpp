#include "client/support/library/dialog_height.h"
#include "client/support/library/edition.h"
#include "client/support/library/formatted_texts.h"
#include "client/support/library/resources.h"
#include "client/support/library/version_record.h"
#include "client/support/library/windows_version.h"
#include "orvex/client_support.h"
#include "platform/base/plain_dialog.h"

namespace support {
namespace {

class AboutDialog : public base::PlainDialog {
public:
    AboutDialog(HMODULE program, HMODULE second, HICON icon)
        : PlainDialog(Resources(), IDD_ABOUT), m_program(program), m_second(second), m_icon(icon)
    {
    }

private:
    void OnInit() override
    {
        ShowIcon();
        const std::string description = m_program.Text("FileDescription");
        FillWindowText(Window(), description.c_str());
        Fill(IDC_ABOUT_DESCRIPTION, description);
        Fill(IDC_ABOUT_VERSION, ShownVersion(m_program.Text("FileVersion")));
        Fill(IDC_ABOUT_LANGUAGE, m_second.Language(), ShownVersion(m_second.Text("FileVersion")));
        Fill(IDC_ABOUT_COPYRIGHT, m_program.Text("LegalCopyright"));
        const std::string buildLine = m_program.BuildLine();
        Fill(IDC_ABOUT_BUILD, buildLine);
        if (buildLine.empty())
            EndAtDivider();
    }

    void OnCommand(int id, int) override
    {
        if (id == IDOK || id == IDCANCEL)
            End(TRUE);
    }

    void ShowIcon() const
    {
        const auto icon = reinterpret_cast<WPARAM>(m_icon);
        if (IsWindows30())
            Send(IDC_ABOUT_ICON, WM_SETTEXT, 0, LOWORD(icon));
        else
            Send(IDC_ABOUT_ICON, STM_SETICON, icon);
    }

    void Fill(int id, const auto&... texts) const { SetDlgItemTextf(Window(), id, texts.c_str()...); }

    void EndAtDivider() const
    {
        SetHeight(Window(), DepthOf(Item(IDC_ABOUT_DIVIDER)));
        SetVisible({IDC_ABOUT_DIVIDER}, false);
    }

    VersionRecord m_program;
    VersionRecord m_second;
    HICON m_icon;
};

} // namespace
} // namespace support

int WINAPI AboutBox(HWND owner, HINSTANCE programModule, HINSTANCE secondModule, HICON icon)
{
    return base::Guarded(-1, [&] { return support::AboutDialog(programModule, secondModule, icon).Run(owner); });
}

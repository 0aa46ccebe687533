#include "installer/wizard/error_dialog.h"

#include "installer/resource.h"
#include "installer/wizard/expanding_dialog.h"
#include "platform/base/strings.h"

namespace installer {
namespace {

constexpr int kDetailPoints = 8;

class CErrorDialog : public CExpandingDialog {
public:
    enum class Form {
        Report,
        Question,
    };

    CErrorDialog(Form form, UINT operation, const CXException& failure, const std::string& argument)
        : CExpandingDialog(IDD_ERROR), m_form(form), m_operation(appfw::FormatText(operation, argument)),
          m_shortText(appfw::LoadText(failure.LookupMessages().caption)),
          m_longText(appfw::LoadText(failure.LookupMessages().detail)),
          m_information(base::Format("%d.%d (%s)", static_cast<int>(operation), failure.Code(), failure.what()))
    {
        OnMessage(WM_CTLCOLORSTATIC, &CErrorDialog::ColourLongText);
    }

private:
    void DoDataExchange(appfw::DataExchange& data) override
    {
        data.Text(IDC_OPERATION, m_operation);
        data.Text(IDC_SHORT_TEXT, m_shortText);
        data.Text(IDC_LONG_TEXT, m_longText);
        data.Text(IDC_ERROR_INFORMATION, m_information);
    }

    void OnInitDialog() override
    {
        CExpandingDialog::OnInitDialog();
        Item(IDC_ERROR_ICON).Send(STM_SETICON, reinterpret_cast<WPARAM>(LoadIconA(nullptr, IDI_EXCLAMATION)));
        if (m_form == Form::Question) {
            SetItemText(IDOK, IDS_CONTINUE_OPERATION);
            SetItemText(IDCANCEL, IDS_CANCEL_OPERATION);
        } else {
            Item(IDCANCEL).Show(false);
        }
        Item(IDC_LONG_TEXT).SetFont(m_detailFont.Get());
        Item(IDC_ERROR_INFORMATION).SetFont(m_detailFont.Get());
        PositionWindow(*this, {1, 2}, {1, 2});
    }

    appfw::Reply ColourLongText(const appfw::Message& message)
    {
        if (reinterpret_cast<HWND>(message.lParam) != Item(IDC_LONG_TEXT).Handle())
            return std::nullopt;
        SetBkColor(reinterpret_cast<HDC>(message.wParam), GetSysColor(COLOR_BTNFACE));
        SetTextColor(reinterpret_cast<HDC>(message.wParam), GetSysColor(COLOR_BTNTEXT));
        return reinterpret_cast<LRESULT>(GetSysColorBrush(COLOR_BTNFACE));
    }

    const Form m_form;
    std::string m_operation;
    std::string m_shortText;
    std::string m_longText;
    std::string m_information;
    const appfw::CFont m_detailFont = CreateScaledFont("Arial", kDetailPoints);
};

} // namespace

void ReportException(HWND owner, UINT operation, const CXException& failure, const std::string& argument)
{
    CErrorDialog(CErrorDialog::Form::Report, operation, failure, argument).DoModal(owner);
}

bool AskException(HWND owner, UINT operation, const CXException& failure, const std::string& argument)
{
    return CErrorDialog(CErrorDialog::Form::Question, operation, failure, argument).DoModal(owner) == IDOK;
}

} // namespace installer

// Edits the toolkit's search list, each change at once, and its default service.
#include "client/support/library/dialogs/search_patterns.h"
#include "client/support/library/dialogs/string_list.h"
#include "client/support/library/edition.h"
#include "client/support/library/resources.h"
#include "orvex/client_common.h"
#include "orvex/client_support.h"
#include "orvex/dvda_dialogs.h"
#include "platform/base/plain_dialog.h"
#include "platform/base/strings.h"

namespace support {
namespace {

std::vector<std::string> SearchList()
{
    std::string buffer(kSearchListSize, '\0');
    uint32_t size = buffer.size();
    VevGetDvdaContainerList(buffer.data(), &size);
    std::vector<std::string> patterns;
    for (const char* pattern = buffer.c_str(); *pattern; pattern += patterns.back().size() + 1)
        patterns.emplace_back(pattern);
    return patterns;
}

std::string DefaultService()
{
    char service[VEV_DVDA_SERVICE_SIZE] = "";
    VevGetDefaultDvdaService(service);
    return service;
}

class SearchListDialog : public base::PlainDialog {
public:
    explicit SearchListDialog(const char* title) : PlainDialog(Resources(), "SearchSubsets"), m_title(title) {}

private:
    void OnInit() override
    {
        SetText(IDC_SEARCH_LIST_TITLE, m_title ? m_title : "");
        Send(IDC_SEARCH_LIST, CB_LIMITTEXT, VEV_NAME_SIZE - 1);
        ShowList();
        LimitText(IDC_DEFAULT_SERVICE, VEV_NAME_SIZE - 1);
        SetText(IDC_DEFAULT_SERVICE, DefaultService());
    }

    void OnCommand(int id, int) override
    {
        switch (id) {
        case IDC_SEARCH_LIST:
            return ChooseDefaultButton();
        case IDC_PATTERN_TO_HEAD:
        case IDC_ADD_PATTERN:
        case IDC_DELETE_PATTERN:
            return ChangeList(id);
        case IDC_SEARCH_LIST_HELP:
            return ShowAssistanceHelp(Window(), AssistanceTopic::SearchList);
        case IDOK:
            return Confirm();
        case IDCANCEL:
            return End(FALSE);
        }
    }

    void ShowList() const { StringList::OfComboBox(Item(IDC_SEARCH_LIST)).Fill(SearchList()); }

    std::string Pattern() const { return std::string(base::Trim(Text(IDC_SEARCH_LIST))); }

    /// Enter after typing a pattern must not close the dialog without it.
    void ChooseDefaultButton() const
    {
        const std::string text = Pattern();
        const bool isNew = !text.empty() && !StringList::OfComboBox(Item(IDC_SEARCH_LIST)).Find(text);
        SendMessageA(Window(), DM_SETDEFID, isNew ? IDC_ADD_PATTERN : IDOK, 0);
    }

    void ChangeList(int button)
    {
        const std::string pattern = Pattern();
        if (pattern.find(',') != std::string::npos)
            return Complain(IDS_COMMA_IN_PATTERN);
        const bool isSaved =
            (button == IDC_ADD_PATTERN || VevDeleteDvdaContainer(pattern.c_str())) &&
            (button == IDC_DELETE_PATTERN || VevAddDvdaContainer(pattern.c_str(), button == IDC_PATTERN_TO_HEAD));
        if (!isSaved)
            return Complain(IDS_NOT_SAVED);
        ShowList();
        m_isChanged = true;
        // The next command is meant for this pattern, and the next text is to take its place.
        const StringList list = StringList::OfComboBox(Item(IDC_SEARCH_LIST));
        // After a deletion there is none, so that a double click on the button does not delete the next one too.
        list.Select(list.Find(pattern).value_or(-1));
        Focus(IDC_SEARCH_LIST);
        Send(IDC_SEARCH_LIST, CB_SETEDITSEL, 0, MAKELPARAM(0, -1));
        ChooseDefaultButton();
    }

    void Confirm() const
    {
        const std::string service = Text(IDC_DEFAULT_SERVICE);
        if (!base::EqualsNoCase(service, DefaultService())) {
            if (!VevSetDefaultDvdaService(service.c_str()))
                return Complain(IDS_NOT_SAVED);
            // Until it searches again, the toolkit goes on answering with the service that it remembers.
            VevGetDefaultDvdaService(nullptr);
        }
        OrvexHelpQuit(Window(), "VEV32.HLP");
        End(m_isChanged);
    }

    void Complain(UINT reasonId) const
    {
        IDMessageBox(Resources(), Window(), reasonId, IDS_ASSISTANCE_CAPTION, MB_ICONHAND);
    }

    const char* m_title;
    bool m_isChanged = false;
};

} // namespace
} // namespace support

int WINAPI ConfigureDVDASearch(HWND owner, const char* title)
{
    return support::SearchListDialog(title).Run(owner);
}

#include "console/browse/auto_browse.h"

#include "console/browse/browse_settings.h"
#include "platform/appfw/dialog.h"

namespace browse {
namespace {

class CConfigureBrowserDlg : public appfw::CDialog {
public:
    explicit CConfigureBrowserDlg(CAutoBrowse::Properties& properties)
        : CDialog(IDD_CONFIGURE_BROWSER), m_properties(properties)
    {
    }

private:
    void DoDataExchange(appfw::DataExchange& data) override
    {
        bool multiple = !m_properties.singleSelection;
        data.Radio({IDC_SINGLE, IDC_MULTIPLE}, multiple);
        m_properties.singleSelection = !multiple;
        data.Text(IDC_WINDOW_TITLE, m_properties.dialogTitle);
        data.Text(IDC_AVD_PATH, m_properties.avdFilePath);
    }

    CAutoBrowse::Properties& m_properties;
};

} // namespace

template <auto kField>
appfw::DispatchMember CAutoBrowse::PlainProperty(std::string_view name)
{
    using Value = std::remove_reference_t<decltype(m_properties.*kField)>;
    return appfw::Property(
        name, [](CAutoBrowse& object) { return object.m_properties.*kField; },
        [](CAutoBrowse& object, Value value) { object.m_properties.*kField = std::move(value); });
}

const appfw::DispatchTable& CAutoBrowse::Members() const
{
    static const appfw::DispatchTable table(
        IAutoBrowse, {
                         PlainProperty<&Properties::dialogTitle>("DialogTitle"),
                         PlainProperty<&Properties::avdFilePath>("AVDFilePath"),
                         appfw::Property("MultipleSelections", &CAutoBrowse::GetMultipleSelections,
                                         &CAutoBrowse::SetMultipleSelections),
                         appfw::Method("Configure", &CAutoBrowse::Configure),
                         appfw::Method("RunBrowser", &CAutoBrowse::RunBrowser),
                     });
    return table;
}

void CAutoBrowse::Configure()
{
    CConfigureBrowserDlg(m_properties).DoModal();
}

std::string CAutoBrowse::RunBrowser()
{
    const std::string& title = m_properties.dialogTitle;
    char name[VEV_NAME_SIZE] = {};
    uint32_t length = sizeof name;
    VevDlgBrowseDvdaSingleSelect(nullptr, title.empty() ? "TDvBrowse: Browse Dirvale" : title.c_str(), nullptr, name,
                                 &length, m_properties.avdFilePath.c_str());
    return name;
}

} // namespace browse

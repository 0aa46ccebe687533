/*
 * Offers a list of servers, which is read only when it is first dropped down, and checks the
 * chosen one at Next. Accept makes the server the document's before it asks about rights, because
 * that question is put to the document. If a check fails, the create server is cleared again, so
 * an earlier acceptance cannot outlive the refusal.
 */
#include "modules/wizard/server_page.h"

#include "automation/client/server_enumeration_driver.h"
#include "modules/wizard/resource.h"
#include "platform/appfw/automation/ole_exception.h"

namespace wizard {
namespace {

constexpr size_t kLongestServerName = 16;

} // namespace

CNewServerList::CNewServerList(modules::CZelServiceDoc& document, UINT comboBox)
    : CWizardPage(IDD_NEW_SERVER, document), m_comboBox(comboBox)
{
    OnControl(comboBox, CBN_DROPDOWN, &CNewServerList::FillServerList);
    OnChange(comboBox, [this] { AllowNext(); });
    OnSelect(comboBox, [this] { AllowNext(); });
}

void CNewServerList::DoDataExchange(appfw::DataExchange& data)
{
    data.Text(m_comboBox, m_server, kLongestServerName);
}

bool CNewServerList::OnSetActive()
{
    ReadControls();
    // A server that was typed or picked earlier is kept; the home server is proposed only for an
    // empty box.
    if (m_server.empty()) {
        const appfw::WaitCursor wait;
        m_server = m_document.GetDirvaleHomeServer(m_document.GetServiceName());
        WriteControls();
    }
    AllowNext(!m_server.empty());
    return true;
}

void CNewServerList::FillServerList() const
{
    const auto servers = Item<appfw::CComboBox>(m_comboBox);
    // A filled list is not read again while the page exists.
    if (servers.Count() != 0)
        return;
    const appfw::WaitCursor wait;
    try {
        for (const std::string& name : dirvale::CDvServerEnumerationDriver().Names())
            servers.Add(name);
    } catch (const appfw::COleException&) {
        // A name can still be typed, and the next drop-down tries again.
    }
}

appfw::WizardStep CNewServerList::OnWizardNext()
{
    const appfw::WaitCursor wait;
    // Both names in the document must still match for the checks to be skipped. After a refusal
    // the create server is empty, so the same name is checked in full again.
    const bool wasAccepted =
        !m_server.empty() && m_server == m_document.GetCreateServerName() && m_server == m_document.GetServerName();
    if (wasAccepted || Accept())
        return appfw::kAdjacentPage;
    // The document has turned away from the server that was accepted before, if there was one.
    m_document.SetCreateServerName("");
    // The focus may be on Next, where keys would no longer work.
    appfw::FocusMistake(Item(m_comboBox));
    // Next comes back as soon as the text is edited or an entry is picked.
    AllowNext(false);
    return appfw::kStayOnPage;
}

bool CNewServerList::Accept()
{
    if (m_server.empty()) {
        appfw::ShowMessage(IDS_NO_SERVER);
        return false;
    }
    if (m_document.SetServerName(m_server) != VEV_OK) {
        appfw::ShowMessage(m_document.GetErrorString());
        return false;
    }
    if (!m_document.GetIsAServerAdministrator()) {
        ExplainRefusal(IDS_NOT_SERVER_ADMINISTRATOR);
        return false;
    }
    // Set before the module's own check, which may then rely on it; OnWizardNext clears it if that
    // check refuses.
    m_document.SetCreateServerName(m_server);
    return IsSuitable(m_server);
}

} // namespace wizard

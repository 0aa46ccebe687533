/*
 * Leads through the creation of a file service and then opens the sheet of the new one. All pages
 * work on the wizard's one document, which carries each choice on to the next page. A server is
 * accepted only if FindServiceProgram succeeds, which also leaves the program in the document.
 */
#include "modules/fileservice/wizard.h"

#include "modules/fileservice/resource.h"
#include "modules/framework/service/pages/resource.h"

namespace fileservice {

CFileServerList::CFileServerList(CZelFSDoc& document) : CNewServerList(document, IDC_NEW_SERVER), m_files(document) {}

bool CFileServerList::IsSuitable(const std::string& server)
{
    if (m_files.FindServiceProgram())
        return true;
    ExplainRefusal(appfw::FormatText(IDS_NO_FILE_SERVICES, server));
    return false;
}

CZelSvcWizard::CZelSvcWizard()
    : CServiceWizard(IDI_FILE_SERVICE),
      m_name(m_document, {.name = IDC_NEW_NAME, .description = IDC_NEW_DESCRIPTION, .filtersCharacters = true})
{
}

int16_t CZelSvcWizard::Show(const std::string& container, uint16_t operation)
{
    const int16_t result = CServiceWizard::Show(container, operation);
    // Opened only after the wizard was finished, when the document holds the name of the new
    // service.
    if (result == appfw::kWizardFinished)
        CZelFSPropertySheet().Show(m_document.GetServiceName(), 0);
    return result;
}

void CZelSvcWizard::AddPages()
{
    AddPage(m_name);
    // The server comes before the drive, as the drive page depends on what kind of server was
    // chosen.
    AddPage(m_server);
    AddPage(m_drive);
    AddPage(m_share);
    AddPage(m_create);
}

} // namespace fileservice

#include "modules/service/wizard/create_page.h"

#include "modules/framework/service/resource.h"
#include "modules/service/wizard/resource.h"

namespace service {

using modules::CZelServiceDoc;

CNewCreateAndStart::CNewCreateAndStart(CZelServiceDoc& document)
    : CCreatePage(document,
                  {.startBox = IDC_START_AFTER,
                   .statusList = IDC_PROGRESS,
                   .nameLine = IDS_NAME_LINE,
                   .descriptionLine = IDS_DESCRIPTION_LINE,
                   .finish = IDS_DONE,
                   .program = {IDS_PROGRAM_NAME, IDS_PROGRAM_DESCRIPTION, IDS_PROGRAM_CATEGORY, IDS_PROGRAM_COUNT,
                               IDS_PROGRAM_ENABLED, IDS_PROGRAM_DISABLED, IDS_PROGRAM_DIRECTORY}})
{
}

bool CNewCreateAndStart::IsAssistance() const
{
    const VEV_PROG_DESC* const program = m_document.GetProgDesc();
    return program && program->type == modules::category::kAssistance;
}

void CNewCreateAndStart::ListChoices()
{
    const VEV_PROG_DESC* const program = m_document.GetProgDesc();
    if (!program)
        return AddStatusLine(IDS_FIRST_TYPE + modules::category::kPcBased);

    AddStatusLine(appfw::FormatText(IDS_SERVER_LINE, m_document.GetCreateServerName(), m_document.GetCreateDrive()));
    ListProgram(*program);
    if (IsAssistance()) {
        const std::string role = appfw::LoadText(m_document.GetDvdaMaster() ? IDS_MASTER : IDS_SATELLITE);
        AddStatusLine(appfw::FormatText(IDS_ROLE_LINE, role));
    }
}

bool CNewCreateAndStart::Configure()
{
    if (!IsAssistance() || Store(IDS_CONFIGURING_DVDA, &CZelServiceDoc::CreateDvdaConfig, IDS_CONFIGURED_DVDA))
        return true;
    // Without it a master would be a satellite, and nothing can change that later.
    return !m_document.GetDvdaMaster();
}

void CNewCreateAndStart::OnCreated(bool start)
{
    if (m_document.IsServiceConfigAvailable())
        Store(IDS_CONFIGURING, &CZelServiceDoc::CommitServiceConfig, IDS_CONFIGURED);
    if (start) {
        AddStatusLine(IDS_STARTING);
        AddStatusLine(m_document.Start() ? IDS_STARTED : IDS_NOT_STARTED);
    }
    Sheet().Item(IDCANCEL).Show(false);
}

bool CNewCreateAndStart::Store(UINT before, bool (CZelServiceDoc::*write)(), UINT after) const
{
    AddStatusLine(before);
    const bool stored = (m_document.*write)();
    AddStatusLine(stored ? appfw::LoadText(after) : m_document.GetErrorString());
    return stored;
}

} // namespace service

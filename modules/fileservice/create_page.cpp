/*
 * Sums up the wizard's choices in a list of status lines and, once the service is created, starts
 * it on request. ListChoices shows the server and drive, followed by the share on a Windows NT
 * server or by the program on any other. OnCreated adds the outcome of the start to the same list.
 */
#include "modules/fileservice/create_page.h"

#include "modules/fileservice/resource.h"

namespace fileservice {

using appfw::FormatText;

CNewCreateAndStart::CNewCreateAndStart(CZelFSDoc& document)
    : CCreatePage(document,
                  {.startBox = IDC_START_AFTER,
                   .statusList = IDC_PROGRESS,
                   .nameLine = IDS_NAME_LINE,
                   .descriptionLine = IDS_DESCRIPTION_LINE,
                   .finish = IDS_MANAGE,
                   .program = {IDS_PROGRAM_NAME, IDS_PROGRAM_DESCRIPTION, IDS_PROGRAM_CATEGORY, IDS_PROGRAM_COUNT,
                               IDS_PROGRAM_ENABLED, IDS_PROGRAM_DISABLED, IDS_PROGRAM_DIRECTORY}}),
      m_files(document)
{
}

void CNewCreateAndStart::ListChoices()
{
    AddStatusLine(FormatText(IDS_SERVER_LINE, m_files.GetCreateServerName(), m_files.GetCreateDrive()));
    if (m_files.GetIsANTServer())
        ListShare();
    else if (const VEV_PROG_DESC* program = m_files.GetProgDesc())
        ListProgram(*program);
}

void CNewCreateAndStart::ListShare() const
{
    AddStatusLine(IDS_PARAMETERS);
    AddStatusLine(m_files.IsGroupShare() ? IDS_GROUP_SHARE : IDS_SINGLE_SHARE);
    if (m_files.IsGroupShare())
        AddStatusLine(FormatText(IDS_SHARE_POINT, m_files.GetSharePointName()));
    AddStatusLine(FormatText(IDS_SHARE_PATH, m_files.GetSharePath()));
}

void CNewCreateAndStart::OnCreated(bool start)
{
    if (start) {
        const std::string name = m_files.GetServiceName();
        // Written before the call to Start, so that the list names the step while it is under way.
        AddStatusLine(FormatText(IDS_STARTING, name));
        AddStatusLine(m_files.Start() ? FormatText(IDS_STARTED, name)
                                      : FormatText(IDS_NOT_STARTED, name, m_files.GetErrorString()));
    }
    // There is nothing left to cancel at this point, started or not, so the button now offers to
    // close.
    Sheet().Item(IDCANCEL).SetText(IDS_CLOSE);
}

} // namespace fileservice

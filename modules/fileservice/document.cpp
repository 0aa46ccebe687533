/*
 * Finds the program that a new file service will run, and handles the drives and folders of a
 * Windows NT server. The program and the drives are kept in the document for the wizard's pages to
 * read.
 */
#include "modules/fileservice/document.h"

namespace fileservice {

using modules::category::kFile;

bool CZelFSDoc::FindServiceProgram()
{
    // Cleared first, so that an early return leaves no program of a server chosen before.
    SetProgDesc(nullptr);
    PositionAtFirstProgram();
    const VEV_PROG_DESC* program = GetNextProgramName();
    while (program && program->type != kFile)
        program = GetNextProgramName();

    if (GetIsANTServer()) {
        // Without a name, the toolkit asks the server for its program.
        static constexpr VEV_PROG_DESC kHosted{.type = kFile};
        // Replaces the result that the search left, since finding no program is no error on such a
        // server.
        Succeeded(VEV_OK);
        if (Agent().GetNTFilePort() == wire::kNullPort)
            return false;
        program = program ? program : &kHosted;
    }
    SetProgDesc(program);
    return program;
}

int32_t CZelFSDoc::RequestDriveList()
{
    std::vector<modules::CServerDrive> drives;
    // Emptied before the request, so that a failure leaves no drives of another server.
    m_drives.clear();
    if (Succeeded(Agent().ListDrives(GetSSPort(), drives))) {
        // Keeps the letter alone: a name of "C:" becomes "C:\".
        for (const modules::CServerDrive& drive : drives)
            m_drives.push_back(drive.name.substr(0, 1) + ":\\");
    }
    return GetResult();
}

bool CZelFSDoc::VerifyDirectory(std::string& path)
{
    // Turns "C:/data" into "C:\data\". A path that already ends in a backslash gains no second
    // one.
    std::ranges::replace(path, '/', '\\');
    if (!path.ends_with('\\'))
        path += '\\';
    return true;
}

void CZelFSDoc::SetShare(bool isGroupShare, std::string pointName)
{
    m_isGroupShare = isGroupShare;
    m_sharePointName = std::move(pointName);
}

} // namespace fileservice

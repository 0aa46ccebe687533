// The document of a file service.
#pragma once

#include "modules/framework/service/service_doc.h"

namespace fileservice {

class CZelFSDoc : public modules::CZelServiceDoc {
public:
    /// Makes the create server's program for file services the document's; false when it has none.
    bool FindServiceProgram();

    /// Reads the drives of a Windows NT server.
    int32_t RequestDriveList();
    /// Their roots, such as "C:\".
    const std::vector<std::string>& GetDrives() const { return m_drives; }
    /// Gives a path of a Windows NT server its usual form. Nothing can tell whether the folder exists.
    static bool VerifyDirectory(std::string& path);

    /// The choice is only shown: no request carries it to the server.
    void SetShare(bool isGroupShare, std::string pointName);
    bool IsGroupShare() const { return m_isGroupShare; }
    const std::string& GetSharePointName() const { return m_sharePointName; }
    const std::string& GetSharePath() { return GetCreateDrive(); }

private:
    std::vector<std::string> m_drives;
    bool m_isGroupShare = false;
    std::string m_sharePointName;
};

} // namespace fileservice

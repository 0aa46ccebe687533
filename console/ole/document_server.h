// The console as a server that OLE starts for one client.
#pragma once

#include "console/ole/server_item.h"

namespace console {

/// Writes what OLE needs in order to start this program, where the user's rights allow that.
void RegisterDocumentServer();

/// Whether a file is what Save Copy As writes. A document stores nothing but its class.
bool IsSavedDocument(const std::string& path);

/// Offers the document to the client who is waiting for it.
class DocumentServer {
public:
    DocumentServer(CMainFrame& frame, CEnumDocument& document);
    DocumentServer(const DocumentServer&) = delete;
    DocumentServer& operator=(const DocumentServer&) = delete;
    ~DocumentServer();

    bool IsOffered() const { return m_registration != 0; }

private:
    class Factory;

    static void SaveCopy();

    appfw::ComPtr<Factory> m_factory;
    DWORD m_registration = 0;
};

} // namespace console

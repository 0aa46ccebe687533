// The automation class AttrEdit.Document, which has no members.
#pragma once

#include <windows.h>

namespace attredit {

/// Enters the class in the registry, and offers it to one client for as long as the object lives.
class DocumentClass {
public:
    DocumentClass();
    DocumentClass(const DocumentClass&) = delete;
    DocumentClass& operator=(const DocumentClass&) = delete;
    ~DocumentClass();

private:
    DWORD m_registration = 0;
};

} // namespace attredit

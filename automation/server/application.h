// What the library keeps for the whole process: its language and the attribute view.
#pragma once

#include "automation/server/attributes/view_cache.h"
#include "automation/server/resource.h"
#include "platform/base/library.h"

namespace ole {

class CVevOleApp {
public:
    /// Loads the language library that the registry asks for. False, after a message, when it is missing.
    bool InitInstance();

    /// A text of the string table. Each conversion in it, such as "%s" or "%ld", takes the next insert.
    std::string Text(UINT id, std::initializer_list<std::string_view> inserts = {}) const;
    CAVDInternals& AttributeView() { return m_attributeView; }

private:
    base::Library m_language;
    CAVDInternals m_attributeView;
};

CVevOleApp& App();

} // namespace ole

// The sheet of one connection, which is also the wizard that adds one. Each object is shown once.
#pragma once

#include "modules/vt/pages/access_page.h"
#include "modules/vt/pages/general_page.h"
#include "modules/vt/pages/line_pages.h"
#include "modules/vt/pages/new_connection_page.h"
#include "modules/vt/pages/script_page.h"
#include "modules/vt/pages/x29_page.h"

namespace vt {

class CConnectionPropertySheet : public appfw::CPropertySheet {
public:
    explicit CConnectionPropertySheet(CZelVTDoc& document);

    /// True when the connection was changed, even if the sheet was cancelled afterwards.
    bool ShowConnection(CVTConnection& connection);
    /// The new connection, which is in the document's list; null after Cancel.
    CVTConnection* RunNewConnectionWizard();

private:
    void OnInitDialog() override { ChangeExtendedStyle(0, WS_EX_CONTEXTHELP); }
    /// Returns the string that starts the title.
    UINT AddPagesOf(Kind kind);

    Editing m_editing;
    CZelVTGeneral m_general{m_editing};
    CZelVTScriptFile m_script{m_editing};
    CZelVTAccess m_access{m_editing};
    CZelVTX29Details m_x29{m_editing};
    CZelVTDialOutPage m_dialOuts{m_editing};
    CZelVTDirectPage m_directLines{m_editing};
    CNewConnectionName m_name{m_editing};
};

} // namespace vt

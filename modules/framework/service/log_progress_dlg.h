// Waits while a server makes a log report.
#pragma once

#include "modules/framework/service/service_doc.h"
#include "platform/appfw/dialog.h"

namespace modules {

/// Ends with IDOK when the report is complete. Cancelling tells the server nothing.
class CLogProgressDlg : public appfw::CDialog {
public:
    explicit CLogProgressDlg(CZelServiceDoc& document);

private:
    void OnInitDialog() override;
    /// Enter must not pass a report off as complete.
    void OnOK() override {}
    void Poll();
    void ShowElapsed() const;

    CZelServiceDoc& m_document;
    DWORD m_startTicks = 0;
};

} // namespace modules

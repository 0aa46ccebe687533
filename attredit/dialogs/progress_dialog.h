// Shows an import or an export, for as long as the object lives.
#pragma once

#include "attredit/dialogs/work_dialog.h"
#include "attredit/objects/attr_object.h"

namespace attredit {

class CProgressDlg : public CWorkDialog {
public:
    enum class Direction {
        Import,
        Export,
    };

    CProgressDlg(Direction direction, const std::string& objectName, const AttributeKey& attribute,
                 const std::string& path);

    /// Moves the bar. False when the user has cancelled, once they have closed the dialog as well.
    bool Advance(uint64_t done, uint64_t total);

    const DWORD* GetHelpIds() const override;

private:
    void OnCancel() override;

    bool m_cancelRequested = false;
    bool m_closed = false;
};

} // namespace attredit

// The dialog that renames a user, or moves one to another group. The mailbox keeps its name.
#pragma once

#include "modules/framework/control_help.h"
#include "modules/user/user_document.h"

namespace user {

/// Ends with IDOK once the document's user has been renamed.
class CRenameDialog : public modules::CModuleDialog {
public:
    explicit CRenameDialog(CUserDocument& document);

private:
    void OnInitDialog() override;
    void OnOK() override;

    void UpdateOkButton() const;
    /// These answer false after a message.
    bool IsAvailable(const std::string& name) const;
    bool MayCreateIn(const std::string& groupName) const;
    bool Rename(const std::string& newName) const;

    CUserDocument& m_document;
    std::string m_oldName;
};

} // namespace user

// The dialog that renames a user or a list, or moves one to another group.
#pragma once

#include "modules/framework/control_help.h"
#include "modules/objects/object_messages.h"

namespace modules {

/// Ends with IDOK once the object has been renamed.
class CRenameObjectDlg : public CModuleDialog {
public:
    struct Ids {
        UINT dialog, icon;
        UINT oldName, newName;
        /// Strings.
        UINT invalidName, nameTaken, notAnAdministrator;
    };

protected:
    CRenameObjectDlg(const Ids& ids, std::string oldName);

    /// False after a message. The new name is free, and in a group that the caller administers.
    virtual bool Rename(const std::string& oldName, const std::string& newName) = 0;

private:
    void OnInitDialog() override;
    void OnOK() override;

    void UpdateOkButton() const;
    /// These two answer false after a message.
    bool IsAvailable(const std::string& name) const;
    bool MayCreateIn(const std::string& groupName) const;

    const Ids& m_ids;
    std::string m_oldName;
};

template <typename Driver>
class CRenameDialogOf : public CRenameObjectDlg {
public:
    CRenameDialogOf(const Ids& ids, Driver& object, std::string oldName)
        : CRenameObjectDlg(ids, std::move(oldName)), m_object(object)
    {
    }

private:
    bool Rename(const std::string& oldName, const std::string& newName) override
    {
        m_object.Rename(oldName, newName);
        return Succeeded(m_object);
    }

    Driver& m_object;
};

} // namespace modules

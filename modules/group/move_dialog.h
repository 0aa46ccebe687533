// The dialog that moves a group to another server.
#pragma once

#include "modules/framework/control_help.h"
#include "modules/group/group_document.h"

namespace group {

/// Ends with IDOK once the document's group has been moved.
class CMoveGroupDlg : public modules::CModuleDialog {
public:
    explicit CMoveGroupDlg(CGroupDoc& document);

private:
    void OnInitDialog() override;
    void OnOK() override;

    void ListServers() const;
    /// The listed server that the typed text names or begins; empty when there is none.
    std::string TypedServer() const;
    void ChooseTarget(std::string server);
    /// False after a message.
    bool MoveTo(const std::string& serverGroup) const;

    CGroupDoc& m_document;
    std::string m_name;
    std::string m_home;
    std::string m_target;
};

} // namespace group

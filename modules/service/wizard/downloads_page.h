// The page that chooses the servers from which a new satellite downloads.
#pragma once

#include "modules/wizard/service_wizard.h"
#include "platform/appfw/list_control.h"

namespace service {

/// Only an administrator of the group and of the server gets this far.
class CNewDvdaSatelliteConfig : public wizard::CWizardPage {
public:
    explicit CNewDvdaSatelliteConfig(modules::CZelServiceDoc& document);

private:
    void OnInitDialog() override;
    appfw::WizardStep OnWizardNext() override;

    void ListServers() const;
    void OnAdd();
    void OnModify();
    void OnRemove();
    /// Asks what to download from a server and tells the document. Returns its row, or nothing after Cancel.
    std::optional<std::vector<std::string>> AskAbout(const std::string& server);
    void EnableButtons() const;

    appfw::CListBox Servers() const;
    appfw::CListCtrl Sources() const;
};

} // namespace service

// View, Options.
#pragma once

#include "automation/client/attribute_view_driver.h"
#include "console/document/browse_source.h"
#include "platform/appfw/dialog.h"

namespace console {

/// Lists the servers when it first drops down. They appear when they are there, which can take a minute.
class CServerComboBox : public appfw::CComboBox {
public:
    CServerComboBox();

private:
    using Names = std::optional<std::vector<std::string>>;

    void StartListing();
    void ShowServers();

    /// Shared with the thread that fills it. Null until that is started.
    std::shared_ptr<Names> m_listed;
};

/// OK stores everything; it is the caller who applies the browse settings.
class COptionsDlg : public appfw::CDialog {
public:
    COptionsDlg(BrowseSettings settings, dirvale::CAttrViewDefinitionDriver& attributeView);

    const BrowseSettings& Settings() const { return m_settings; }
    const DWORD* GetHelpIds() const override;

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    void OnInitDialog() override;
    void OnOK() override;

    void EnableDvdaControls();
    void ChooseViewFile();
    bool StepInterval(const NMUPDOWN& step);
    /// The id of a message, or 0 when all went well.
    UINT UseViewFile();
    bool ViewHasCollections();

    BrowseSettings m_settings;
    dirvale::CAttrViewDefinitionDriver& m_attributeView;
    std::string m_viewFile;
    DWORD m_interval;
    bool m_viewFileChanged = false;
    bool m_intervalChanged = false;
    CServerComboBox m_servers;
};

} // namespace console

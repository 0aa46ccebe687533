// The script that is run for a connection.
#pragma once

#include "modules/vt/pages/connection_page.h"

namespace vt {

class CZelVTScriptFile : public CZelVTConnPg {
public:
    explicit CZelVTScriptFile(Editing& editing);

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    void OnInitDialog() override;
    appfw::WizardStep OnWizardBack() override;
    bool Store() override;
    void OnBrowse() const;

    std::string m_path;
};

} // namespace vt

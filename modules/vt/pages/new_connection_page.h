// The wizard's first page, whose Next creates the connection.
#pragma once

#include "modules/vt/pages/connection_page.h"

namespace vt {

class CNewConnectionName : public CZelVTConnPg {
public:
    explicit CNewConnectionName(Editing& editing);

    const DWORD* GetHelpIds() const override { return nullptr; }

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    void OnInitDialog() override;
    bool Store() override;

    std::string m_name;
    std::string m_alias;
    std::string m_description;
};

} // namespace vt

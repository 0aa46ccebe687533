// A connection's alias, description and terminal emulation.
#pragma once

#include "modules/vt/pages/connection_page.h"

namespace vt {

class CZelVTGeneral : public CZelVTConnPg {
public:
    explicit CZelVTGeneral(Editing& editing);

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    void OnInitDialog() override;
    bool Store() override;

    std::string m_alias;
    std::string m_description;
};

} // namespace vt

// Where an X.29 connection's calls leave the server, and what they carry.
#pragma once

#include "modules/vt/pages/connection_page.h"

namespace vt {

class CZelVTX29Details : public CZelVTConnPg {
public:
    explicit CZelVTX29Details(Editing& editing);

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    void OnInitDialog() override;
    bool Store() override;

    /// Only its own details are used: the rest belongs to the other pages.
    CVTX29 m_edited;
};

} // namespace vt

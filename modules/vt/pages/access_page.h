// The list whose members may use a connection.
#pragma once

#include "modules/vt/pages/connection_page.h"

namespace vt {

class CZelVTAccess : public CZelVTConnPg {
public:
    explicit CZelVTAccess(Editing& editing);

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    bool OnSetActive() override;
    bool Store() override;
    void OnBrowse() const;

    std::string m_list;
    /// The value of Editing::creations when the page was filled.
    std::optional<unsigned> m_filledAt;
    /// What the latest connection came with, which depends on its type.
    std::string m_proposed;
};

} // namespace vt

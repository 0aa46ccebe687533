// The wizard's last page, which also stores the new service's configuration.
#pragma once

#include "modules/wizard/create_page.h"

namespace service {

class CNewCreateAndStart : public wizard::CCreatePage {
public:
    explicit CNewCreateAndStart(modules::CZelServiceDoc& document);

private:
    void ListChoices() override;
    bool CanBeStarted() override { return m_document.GetProgDesc(); }
    bool Configure() override;
    void OnCreated(bool start) override;

    bool IsAssistance() const;
    bool Store(UINT before, bool (modules::CZelServiceDoc::*write)(), UINT after) const;
};

} // namespace service

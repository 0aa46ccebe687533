// The Advanced page: the service's switches and limits, its records about itself, and who may download from it.
#pragma once

#include "modules/dvda/pages/dvda_page.h"

namespace dvda {

class CDvdaConfigAttrPage : public CDvdaPage {
public:
    explicit CDvdaConfigAttrPage(CZelDVDADoc& document);

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    void Load() override;
    bool Store() override;

    void LoadServers();
    void Authorize();
    void Move(UINT from, int row, UINT to);
    void View(uint32_t attribute) const;

    AdvancedSettings m_settings;
    bool m_kanjiCleared = false;
};

} // namespace dvda

// The Display page: how the service sorts the names that it finds, and for which location.
#pragma once

#include "modules/dvda/pages/list_pair_page.h"

namespace dvda {

class CDvdaSortingPage : public CListPairPage<CDvdaPatternEntry> {
public:
    explicit CDvdaSortingPage(CZelDVDADoc& document);

private:
    void Load() override;
    bool Store() override;
    void AddTo(size_t list) override;

    void ShowLocations(const std::string& current);

    bool m_locationChosen = false;
};

} // namespace dvda

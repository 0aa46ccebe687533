// The Exclusions page: the names that the service leaves out, and those that it takes nevertheless.
#pragma once

#include "modules/dvda/pages/list_pair_page.h"

namespace dvda {

class CDvdaExclusionsPage : public CListPairPage<CDvdaPatternEntry> {
public:
    explicit CDvdaExclusionsPage(CZelDVDADoc& document);

private:
    void Load() override;
    bool Store() override;
    void AddTo(size_t list) override;
};

} // namespace dvda

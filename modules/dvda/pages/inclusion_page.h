// The Inclusions page, whose buttons send a file of names to the service at once.
#pragma once

#include "modules/dvda/document/inclusion_change_file.h"
#include "modules/dvda/pages/dvda_page.h"

namespace dvda {

class CDvdaInclusionPage : public CDvdaPage {
public:
    explicit CDvdaInclusionPage(CZelDVDADoc& document);

private:
    void Load() override;
    void Submit(Status (CInclusionChangeFile::*operation)());
};

} // namespace dvda

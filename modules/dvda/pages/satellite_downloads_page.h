// The Satellite Downloads page: the servers from which a satellite fills its database.
#pragma once

#include "modules/dvda/pages/dvda_page.h"

namespace dvda {

class CDvdaSatelliteDownloadsPage : public CDvdaPage {
public:
    explicit CDvdaSatelliteDownloadsPage(CZelDVDADoc& document);

private:
    void Load() override;
    bool Store() override;

    void ReadSources();
    void EnableButtons() const;
    /// False, after a message, when the control record takes no further entry.
    bool HasRoom() const;
    void Add();
    void Modify();
    void Remove();
};

} // namespace dvda

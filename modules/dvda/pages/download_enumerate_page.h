// The Download / Enumerate page: the sources from which a satellite or a master is to gather its names from scratch.
#pragma once

#include "modules/dvda/pages/dvda_page.h"

namespace dvda {

class CDvdaDLEnumPage : public CDvdaPage {
public:
    explicit CDvdaDLEnumPage(CZelDVDADoc& document);

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    void Load() override;
    bool Store() override;

    bool IsSatellite() const { return m_document.Config().satellite; }
    Gathering OwnGathering() const { return IsSatellite() ? Gathering::Download : Gathering::Enumeration; }
    appfw::CListCtrl Chosen() const;
    UINT RebuildBox() const;

    void ShowRoleControls() const;
    void ShowSource(const Source& source) const;
    void ShowMode() const;
    void ListGroups() const;
    void Add();
    void Remove(int row);

    appfw::CEdit m_groupPattern;
};

} // namespace dvda

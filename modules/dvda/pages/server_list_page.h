// The Server List page: the servers whose names a master collects, and those that it leaves out.
#pragma once

#include "modules/dvda/pages/list_pair_page.h"

namespace dvda {

class CDvdaServerListPage : public CListPairPage<std::string> {
public:
    explicit CDvdaServerListPage(CZelDVDADoc& document);

private:
    void Load() override;
    bool Store() override;
    void AddTo(size_t list) override;
    bool HasSomethingToAdd() const override;
    void OnRowChosen() override;

    void OnServerOpened();
    void Edit(size_t list);
    /// False, after a message, when there is no room for the pattern or the list has it already.
    bool Accepts(size_t list, const std::string& pattern, size_t room) const;
};

} // namespace dvda

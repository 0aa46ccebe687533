// The properties of a nickname, and the nicknames of any object.
#pragma once

#include "automation/client/nickname_driver.h"
#include "modules/framework/item_sheet.h"
#include "modules/objects/nicknames/nicknames_page.h"

namespace nickname {

/// The operations with which a caller asks for a page. Any other opens the Summary.
enum PageCode : uint16_t {
    kSummaryPage = 2700,
    kNicknamesPage = 2702,
};

/// Shows what the nickname stands for in the end.
class CNickSummaryPage : public appfw::CPropertyPage {
public:
    explicit CNickSummaryPage(const dirvale::CDirvaleNickNameDriver& nickname);

private:
    void OnInitDialog() override;

    const dirvale::CDirvaleNickNameDriver& m_nickname;
};

class CNickPropertySheet : public modules::CItemSheet {
public:
    explicit CNickPropertySheet(console::CDvdaClient* client = nullptr);

    /// The name need not be a nickname's; the Summary is empty then.
    int16_t Show(const std::string& name, uint16_t operation) override;
    std::string GetItemName() const override { return m_name; }

private:
    void AddPages() override;
    void OnInitDialog() override;

    std::string m_name;
    dirvale::CDirvaleNickNameDriver m_nickname;
    CNickSummaryPage m_summary{m_nickname};
    modules::CNickNicknamesPage m_nicknames;
};

} // namespace nickname

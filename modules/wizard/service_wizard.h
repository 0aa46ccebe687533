// The base of a wizard that creates a service, and of its pages.
#pragma once

#include "modules/framework/item_sheet.h"
#include "modules/framework/service/service_doc.h"
#include "modules/objects/home_group.h"

namespace wizard {

class CServiceWizard : public modules::CItemSheet {
public:
    explicit CServiceWizard(UINT icon);

    /// The container is whatever the console has selected.
    int16_t Show(const std::string& container, uint16_t operation) override;

    const std::string& GetGroupName() const { return m_home.group; }
    const std::string& GetOrgName() const { return m_home.organization; }

private:
    void OnInitDialog() override;

    UINT m_icon;
    modules::HomeGroup m_home;
};

/// Leaves its choice in the document at Next.
class CWizardPage : public appfw::CPropertyPage {
protected:
    CWizardPage(UINT templateId, modules::CZelServiceDoc& document) : CPropertyPage(templateId), m_document(document) {}

    /// Back, and Next if it is allowed; never Finish, even while no page follows.
    void AllowNext(bool allowed = true) const;
    /// After a check has said no: the document's error if the check itself failed, and else `refusal`.
    void ExplainRefusal(const appfw::Text& refusal) const;

    bool OnSetActive() override;

    modules::CZelServiceDoc& m_document;
};

} // namespace wizard

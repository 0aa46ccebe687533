// A wizard that asks for all it needs on one page.
#pragma once

#include "modules/framework/item_sheet.h"

namespace modules {

class CSingleWizardPage : public appfw::CPropertyPage {
protected:
    using CPropertyPage::CPropertyPage;

    /// For OnWizardFinish: tells the user, puts the focus where the mistake is, and answers false.
    bool Refuse(UINT id, const appfw::Text& complaint, const appfw::Text& caption = appfw::ThisModule().Title()) const
    {
        appfw::ShowMessage(complaint, MB_OK, caption);
        appfw::FocusMistake(Item(id));
        return false;
    }
};

template <typename Page>
class COnePageWizard : public CItemSheet {
protected:
    COnePageWizard(UINT caption, UINT icon) : CItemSheet(caption), m_icon(icon) { SetWizardMode(); }

    Page m_page;

private:
    void AddPages() override { AddPage(m_page); }

    void OnInitDialog() override
    {
        CItemSheet::OnInitDialog();
        SetIcon(m_icon);
    }

    UINT m_icon;
};

} // namespace modules

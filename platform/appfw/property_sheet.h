// Property sheets and wizards, and their pages.
#pragma once

#include "platform/appfw/dialog.h"

#include <vector>

namespace appfw {

class CPropertySheet;

/// What DoModal of a wizard returns after Finish.
constexpr int kWizardFinished = 12325;

/// Where Back or Next leads: one of these two, or the template id of any page.
using WizardStep = int;
constexpr WizardStep kAdjacentPage = 0;
constexpr WizardStep kStayOnPage = -1;

/// A page's window is made, and OnInitDialog runs, when the page is first shown.
class CPropertyPage : public CDialog {
public:
    explicit CPropertyPage(UINT templateId, Module& module = ThisModule()) : CDialog(templateId, module) {}

    /// The sheet to which the page was added.
    template <typename Derived = CPropertySheet>
    Derived& Sheet() const
    {
        return static_cast<Derived&>(*m_sheet);
    }

    /// In place of the template's caption; set it before the sheet is shown.
    void SetTitle(const Text& title) { m_title = title.str(); }
    /// Enables Apply. An accepted apply clears it.
    void SetModified(bool modified = true);
    bool IsModified() const { return m_modified; }
    /// Any edit, click or choice in these controls marks the page as modified.
    void ModifiedBy(std::initializer_list<UINT> ids);
    /// Tells the user that what was done can no longer be cancelled.
    void CancelToClose() const;
    /// Enter in this control presses this button while it is enabled, and not the sheet's OK.
    void EnterPresses(UINT control, UINT button) { m_enterPresses.push_back({control, button}); }

    /// The sheet's, by default.
    const DWORD* GetHelpIds() const override;

protected:
    /// The page is shown, or stays current after Apply. False passes over it.
    virtual bool OnSetActive() { return true; }
    /// The page is left, or is current at OK or Apply. False keeps the user on it. By default ReadControls.
    virtual bool OnKillActive() { return ReadControls(); }
    /// OK or Apply, for every page that has a window, in tab order. False shows this page and keeps the sheet open.
    /// By default calls OnOK and accepts.
    virtual bool OnApply();
    void OnOK() override {}
    /// The sheet was cancelled.
    void OnCancel() override {}

    virtual WizardStep OnWizardBack() { return kAdjacentPage; }
    /// Next and Finish come only after ReadControls has succeeded.
    virtual WizardStep OnWizardNext() { return kAdjacentPage; }
    /// False keeps the wizard open.
    virtual bool OnWizardFinish() { return true; }

    LRESULT Default(const Message& message) override;
    void OnInitFailed() override;

private:
    friend class CPropertySheet;

    static INT_PTR CALLBACK PageProcedure(HWND window, UINT id, WPARAM wParam, LPARAM lParam);
    PROPSHEETPAGEA Describe();
    Reply AnswerSheet(const PSHNOTIFY& notice);
    bool Apply(bool closing);
    bool Finish();

    struct ControlAndButton {
        UINT control;
        UINT button;
    };

    CPropertySheet* m_sheet = nullptr;
    std::string m_title;
    bool m_modified = false;
    bool m_broken = false;
    std::vector<ControlAndButton> m_enterPresses;
};

/// DoModal returns IDOK, IDCANCEL or kWizardFinished. The pages belong to the caller, usually as members of the sheet.
class CPropertySheet : public ModalWindow {
public:
    explicit CPropertySheet(const Text& title, Module& module = ThisModule());

    /// Pages can also be added and removed while the sheet is open.
    void AddPage(CPropertyPage& page);
    void RemovePage(CPropertyPage& page);
    void RemoveAllPages();
    const std::vector<CPropertyPage*>& Pages() const { return m_pages; }

    /// Before DoModal this chooses the start page.
    void SetActivePage(CPropertyPage& page);
    CPropertyPage* ActivePage() const;
    void SetTitle(const Text& title);

    /// Call these before DoModal.
    void SetWizardMode() { m_flags |= PSH_WIZARD; }
    void RemoveApplyButton() { m_flags |= PSH_NOAPPLYNOW; }
    bool IsWizard() const { return m_flags & PSH_WIZARD; }

    /// PSWIZB_ flags. Before a page's OnSetActive they are set to suit its place: no Back on the first page, Finish
    /// on the last.
    void SetWizardButtons(DWORD buttons) const;
    /// Shows Finish with this text, and hides Back and Next.
    void SetFinishText(const Text& text) const { Send(PSM_SETFINISHTEXTA, 0, text.c_str()); }
    /// A PSBTN_ button, once the current message is done.
    void PressButton(int button) const { Post(PSM_PRESSBUTTON, button); }

    bool PreTranslateMessage(MSG& message) override;

protected:
    /// The sheet and its start page exist.
    virtual void OnInitDialog() {}

    LRESULT Default(const Message& message) override;
    bool CreateModeless(HWND owner) override;

private:
    friend class CPropertyPage;

    int IndexOf(const CPropertyPage* page) const;
    void SetUsualWizardButtons(const CPropertyPage& page) const;
    void ChooseDefaultButton();

    std::string m_title;
    DWORD m_flags = PSH_HASHELP;
    std::vector<CPropertyPage*> m_pages;
    CPropertyPage* m_startPage = nullptr;
    int m_outcome = IDCANCEL;
    HWND m_lastFocus = nullptr;
    HWND m_pageDefault = nullptr;
};

} // namespace appfw

// A dialog from a template of the caller's resources.
#pragma once

#include "platform/appfw/controls.h"
#include "platform/appfw/data_exchange.h"
#include "platform/appfw/message_box.h"
#include "platform/appfw/modal_window.h"

#include <memory>

namespace appfw {

/// OK, Cancel, ID_HELP, and help on controls through GetHelpIds, need no handlers.
class CDialog : public ModalWindow {
public:
    explicit CDialog(UINT templateId, Module& module = ThisModule());

    /// Shows the dialog and returns at once.
    bool ShowModeless(HWND owner = nullptr);
    /// The same for a dialog that is deleted with its window. Null when it could not be made.
    static HWND ShowModeless(std::unique_ptr<CDialog> dialog, HWND owner = nullptr);

    /// Ends DoModal, or closes a modeless dialog once the current message is done.
    void EndDialog(int result);

    UINT TemplateId() const { return m_templateId; }

    /// Moves the controls' contents into the members; false, after a message, when one is refused.
    bool ReadControls();
    /// Moves the members into the controls. No change handler runs.
    void WriteControls();

    std::string GetItemText(UINT id) const { return Item(id).GetText(); }
    /// As in Windows, an edit reports this as a change, unless a NoticeLock is held.
    void SetItemText(UINT id, const Text& text) const { Item(id).SetText(text); }
    bool IsChecked(UINT id) const { return IsDlgButtonChecked(*this, id) == BST_CHECKED; }
    void SetChecked(UINT id, bool checked = true) const { CheckDlgButton(*this, id, checked); }
    void EnableItem(UINT id, bool enable = true) const { Item(id).Enable(enable); }
    void EnableItems(std::initializer_list<UINT> ids, bool enable = true) const;
    void SetDefaultButton(UINT id) const { Send(DM_SETDEFID, id); }

    /// Opens the help file at this dialog's topic.
    virtual void ShowHelp();

    bool PreTranslateMessage(MSG& message) override;

protected:
    virtual void DoDataExchange(DataExchange&) {}
    /// The controls exist and show the members. No change handler runs meanwhile, and a focus set here is kept.
    virtual void OnInitDialog() {}
    /// Ends with IDOK when ReadControls succeeds.
    virtual void OnOK();
    virtual void OnCancel();

    LRESULT Default(const Message& message) override;
    void OnDestroyed() override;
    bool CreateModeless(HWND owner) override;
    /// Handles WM_INITDIALOG and returns its result.
    bool Initialise();
    /// OnInitDialog threw, and the user has been told. Ends the dialog, whose controls may show anything.
    virtual void OnInitFailed();

private:
    static INT_PTR CALLBACK DialogProcedure(HWND window, UINT id, WPARAM wParam, LPARAM lParam);
    bool ShowControlHelp(HWND control, UINT command) const;

    UINT m_templateId;
    bool m_ending = false;
    std::unique_ptr<CDialog> m_self;
};

} // namespace appfw

// Dialogs for the libraries and small programs that do without the application framework.
#pragma once

#include "platform/base/guarded.h"

#include <windows.h>

#include <initializer_list>
#include <memory>
#include <optional>
#include <string>

namespace base {

/// A dialog template with an object behind it. An exception in a handler ends only the handling of that message.
class PlainDialog {
public:
    PlainDialog(HMODULE resources, const char* templateName) : m_resources(resources), m_template(templateName) {}
    PlainDialog(HMODULE resources, int templateId) : PlainDialog(resources, MAKEINTRESOURCEA(templateId)) {}
    PlainDialog(const PlainDialog&) = delete;
    PlainDialog& operator=(const PlainDialog&) = delete;
    virtual ~PlainDialog();

    /// Runs it modally. Returns what End was given, or -1 when it cannot be shown.
    int Run(HWND owner);
    /// Shows it modelessly, for as long as the object lives.
    bool Show(HWND owner);
    HWND Window() const { return m_window; }

    /// A dialog procedure for a template that somebody else shows. The window owns a `Dialog`, which is constructed
    /// from the dialog's parameter.
    template <typename Dialog, typename Parameter>
    static INT_PTR Host(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
    {
        if (message == WM_INITDIALOG) {
            lParam = reinterpret_cast<LPARAM>(Guarded<PlainDialog*>(
                nullptr, [&] { return std::make_unique<Dialog>(reinterpret_cast<Parameter>(lParam)).release(); }));
        }
        return OwningProcedure(window, message, wParam, lParam);
    }

protected:
    /// For use with Host.
    PlainDialog() = default;

    /// Set the focus here only to choose another control than the first.
    virtual void OnInit() {}
    /// By default IDOK and IDCANCEL end the dialog with their id.
    virtual void OnCommand(int id, int notification);
    /// Any other message; nothing leaves it to the dialog manager.
    virtual std::optional<LRESULT> OnMessage(UINT message, WPARAM wParam, LPARAM lParam);

    void End(int result) const { EndDialog(m_window, result); }

    HWND Item(int id) const { return GetDlgItem(m_window, id); }
    LRESULT Send(int id, UINT message, WPARAM wParam = 0, LPARAM lParam = 0) const;
    std::string Text(int id) const;
    void SetText(int id, const std::string& text) const { SetDlgItemTextA(m_window, id, text.c_str()); }
    void LimitText(int id, size_t characters) const { Send(id, EM_LIMITTEXT, characters); }
    /// Nothing unless the text is a number without a sign.
    std::optional<DWORD> Number(int id) const;
    void SetNumber(int id, DWORD number) const { SetDlgItemInt(m_window, id, number, FALSE); }
    bool Checked(int id) const { return IsDlgButtonChecked(m_window, id) == BST_CHECKED; }
    void SetChecked(int id, bool checked) const { CheckDlgButton(m_window, id, checked); }
    void Enable(std::initializer_list<int> ids, bool enabled) const;
    void SetVisible(std::initializer_list<int> ids, bool visible) const;
    /// Moves the focus there, and selects the text of an edit control.
    void Focus(int id) const;

private:
    static INT_PTR CALLBACK Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
    static INT_PTR OwningProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
    INT_PTR Dispatch(UINT message, WPARAM wParam, LPARAM lParam);

    HMODULE m_resources = nullptr;
    const char* m_template = nullptr;
    HWND m_window = nullptr;
};

/// Handles the messages that wait for this thread, with the keyboard of a modeless `dialog`. WM_QUIT stays queued.
void PumpMessages(HWND dialog = nullptr);

} // namespace base

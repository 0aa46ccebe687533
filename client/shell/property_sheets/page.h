// The extension's pages, and how they get into the shell's sheet.
#pragma once

#include "client/shell/common/server.h"
#include "platform/base/plain_dialog.h"

#include <prsht.h>

namespace shell {

class Page : public base::PlainDialog {
protected:
    explicit Page(const char* helpFile = "file.hlp") : m_helpFile(helpFile) {}

    virtual void OnEnter() {}
    /// Also comes before OnApply on the page in front. False keeps the user on the page.
    virtual bool OnLeave() { return true; }
    /// Comes to every page that was visited. False keeps the sheet open.
    virtual bool OnApply() { return true; }

    /// The page has no buttons, and the sheet deals with Enter and Escape.
    void OnCommand(int id, int notification) final;
    std::optional<LRESULT> OnMessage(UINT message, WPARAM wParam, LPARAM lParam) final;

    /// The user has changed a control. What OnInit, OnEnter, OnLeave and OnApply set does not count.
    virtual void OnEdited() {}
    void Warn(const std::string& text, const std::string& caption) const;

private:
    std::optional<LRESULT> OnNotify(UINT code);
    void ReleaseApplyButton() const;
    void ShowHelp(HWND control, UINT command) const;

    const char* m_helpFile;
    bool m_userIsEditing = false;
    /// 0 when the last change was not typed.
    int m_typedField = 0;
};

/// The sheet that the shell is putting together.
class Sheet {
public:
    Sheet(LPFNADDPROPSHEETPAGE add, LPARAM parameter) : m_add(add), m_parameter(parameter) {}

    /// Adds a page, whose `Shown` is made from `data` when the user first turns to it. The sheet keeps the data, since
    /// the shell releases the extension before it shows the pages.
    template <typename Shown, typename Data>
    void Add(const char* templateName, UINT title, Data data) const
    {
        struct Kept : Attachment {
            explicit Kept(Data kept) : data(std::move(kept)) {}
            Data data;
        };
        struct Hosted : Shown {
            explicit Hosted(const PROPSHEETPAGEA* page)
                : Shown(static_cast<Kept*>(reinterpret_cast<Attachment*>(page->lParam))->data)
            {
            }
            static INT_PTR CALLBACK Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
            {
                return base::PlainDialog::Host<Hosted, const PROPSHEETPAGEA*>(window, message, wParam, lParam);
            }
        };
        AddPage(templateName, title, Hosted::Procedure, std::make_unique<Kept>(std::move(data)));
    }

private:
    struct Attachment : LiveObject {
        virtual ~Attachment() = default;
    };

    void AddPage(const char* templateName, UINT title, DLGPROC procedure, std::unique_ptr<Attachment> attachment) const;
    static UINT CALLBACK OnPageEvent(HWND, UINT event, PROPSHEETPAGEA* page);

    LPFNADDPROPSHEETPAGE m_add;
    LPARAM m_parameter;
};

} // namespace shell

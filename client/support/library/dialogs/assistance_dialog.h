// What the browse dialog and the dialogs that it opens have in common.
#pragma once

#include "client/support/library/dialogs/string_list.h"
#include "client/support/library/list_box/list_control.h"
#include "client/support/library/resources.h"
#include "platform/base/plain_dialog.h"

#include <span>

namespace support {

/// The window property of a browse dialog that points to its VEV_BROWSE_RECORD.
constexpr char kBrowseRecordProperty[] = "GLOBALINFO";

/// Shows a template modally. Returns its result, or -1.
int RunTemplate(const char* name, HWND owner, DLGPROC procedure, const void* parameter);

/// The record's name buffer, which only a multiple selection gives the size of.
std::span<char> NameBuffer(const VEV_BROWSE_RECORD& record);

class AssistanceDialog : public base::PlainDialog {
protected:
    std::optional<LRESULT> OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override;

    StringList ListBoxAt(int id) const { return StringList::OfListBox(Item(id)); }
    StringList ComboBoxAt(int id) const { return StringList::OfComboBox(Item(id)); }
    /// The dialog's own DVDALISTBOX.
    ListControl FoundList() const { return ListControl(Item(IDC_FOUND)); }

    /// Keeps IDC_ENTRY and IDC_PREFIX up with a notification of that list.
    void FollowFoundList(int notification);
    /// Whether that list's latest request has failed.
    bool HasFailed() const { return m_hasFailed; }
    /// Puts the text of IDC_ENTRY among the chosen names, unless it is a pattern.
    void ChooseEntry() const;

    /// The record of the browse dialog that this one is, or stands over; null when there is none.
    const VEV_BROWSE_RECORD* BrowseRecord() const;
    bool IsMultipleSelection() const;

    int Tell(const std::string& text, const std::string& caption, UINT type = MB_OK) const;

private:
    bool m_hasFailed = false;
};

} // namespace support

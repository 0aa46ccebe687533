#include "client/support/library/dialogs/assistance_dialog.h"

#include "client/support/library/list_box/list_box.h"
#include "orvex/client_support.h"

namespace support {

int RunTemplate(const char* name, HWND owner, DLGPROC procedure, const void* parameter)
{
    return DialogBoxParamA(Resources(), name, owner, procedure, reinterpret_cast<LPARAM>(parameter));
}

std::span<char> NameBuffer(const VEV_BROWSE_RECORD& record)
{
    if (!record.names)
        return {};
    return {record.names, record.multiple ? record.namesSize : VEV_BROWSE_NAME_SIZE};
}

std::optional<LRESULT> AssistanceDialog::OnMessage(UINT message, WPARAM, LPARAM)
{
    // Left alone, some versions of Windows answer with the dialog's own colour.
    if (message == kControlColorMessage)
        return reinterpret_cast<LRESULT>(GetSysColorBrush(COLOR_WINDOW));
    return std::nullopt;
}

void AssistanceDialog::FollowFoundList(int notification)
{
    if (notification == DLN_FAILED || notification == DLN_CARETCHANGE)
        m_hasFailed = notification == DLN_FAILED;
    const ListControl list = FoundList();
    const std::string typed = list.Prefix();
    SetText(IDC_PREFIX, typed);
    // When the typed letters could not be looked up, the caret is still on another name.
    if (list.HasFocus())
        SetText(IDC_ENTRY, m_hasFailed && !typed.empty() ? typed : list.Caret().value_or(Entry()).name);
}

void AssistanceDialog::ChooseEntry() const
{
    const std::string name = Text(IDC_ENTRY).substr(0, VEV_BROWSE_NAME_SIZE - 1);
    if (name.empty() || IsDvNamePattern(name.c_str()))
        return;
    const StringList chosen = ListBoxAt(IDC_CHOSEN);
    const auto listed = chosen.Find(name);
    chosen.Select(listed ? *listed : chosen.Insert(name));
}

const VEV_BROWSE_RECORD* AssistanceDialog::BrowseRecord() const
{
    for (HWND dialog = Window(); dialog; dialog = GetParent(dialog)) {
        if (const HANDLE record = GetPropA(dialog, kBrowseRecordProperty))
            return static_cast<const VEV_BROWSE_RECORD*>(record);
    }
    return nullptr;
}

bool AssistanceDialog::IsMultipleSelection() const
{
    const VEV_BROWSE_RECORD* record = BrowseRecord();
    return record && record->multiple;
}

int AssistanceDialog::Tell(const std::string& text, const std::string& caption, UINT type) const
{
    return MessageBoxA(Window(), text.c_str(), caption.c_str(), type);
}

} // namespace support

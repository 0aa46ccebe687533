#include "modules/dvda/dialogs/add_entries_dialog.h"

#include "modules/dvda/formats/configuration.h"
#include "modules/dvda/resource.h"
#include "modules/dvda/rows.h"

namespace dvda {

CAddEntriesDlg::CAddEntriesDlg(UINT templateId, UINT classList, UINT applyButton, size_t room)
    : CDialog(templateId), m_classList(classList), m_applyButton(applyButton), m_room(room)
{
    OnSelect(classList, &CAddEntriesDlg::EnableButtons);
    OnClick(applyButton, [this] { Apply(); });
}

std::vector<CDvdaPatternEntry> CAddEntriesDlg::Ask()
{
    DoModal();
    return std::move(m_entries);
}

void CAddEntriesDlg::OfferClass(NameClass nameClass) const
{
    Classes().Add(TextOf(nameClass), static_cast<LPARAM>(nameClass));
}

void CAddEntriesDlg::OfferAllClasses() const
{
    using enum NameClass;
    for (const NameClass nameClass : {Users, Lists, Nicks, Files, Print, Other, All})
        OfferClass(nameClass);
}

std::optional<CDvdaPatternEntry> CAddEntriesDlg::Composed() const
{
    const int line = Classes().Selection();
    const auto text = ComposedText();
    if (line < 0 || !text)
        return std::nullopt;
    return CDvdaPatternEntry{static_cast<NameClass>(Classes().Data(line)), *text};
}

void CAddEntriesDlg::EnableButtons() const
{
    EnableItems({IDOK, m_applyButton}, Composed().has_value());
}

bool CAddEntriesDlg::Apply()
{
    const auto entry = Composed();
    if (!entry)
        return false;
    Reset();
    Item(FirstField()).Focus();
    EnableButtons();
    if (CostOf(*entry) > m_room) {
        appfw::ShowMessage(IDS_NO_ROOM_FOR_ENTRY);
    } else {
        m_room -= CostOf(*entry);
        m_entries.push_back(*entry);
    }
    return true;
}

void CAddEntriesDlg::OnOK()
{
    if (Apply())
        EndDialog(IDOK);
}

} // namespace dvda

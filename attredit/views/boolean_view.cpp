#include "attredit/views/boolean_view.h"

#include "attredit/dialogs/help_ids.h"
#include "attredit/documents/boolean_doc.h"
#include "attredit/resources/resource.h"

namespace attredit {

CAttrNullView::CAttrNullView() : CFormView(IDD_BOOLEAN_VIEW)
{
    OnSelect(IDC_BOOLEAN_VALUE,
             [this] { Document<CAttributeNullDoc>()->SetValue(Choice().Data(Choice().Selection())); });
}

const DWORD* CAttrNullView::GetHelpIds() const
{
    return kHelpIds<IDC_BOOLEAN_VALUE>.data();
}

appfw::CComboBox CAttrNullView::Choice() const
{
    return Item<appfw::CComboBox>(IDC_BOOLEAN_VALUE);
}

void CAttrNullView::OnInitialUpdate()
{
    // The list is sorted, so a translation may have them the other way round.
    Choice().Add(IDS_FALSE, false);
    Choice().Add(IDS_TRUE, true);
    OnViewUpdate(0, nullptr);
}

void CAttrNullView::OnViewUpdate(int, const appfw::CObject*)
{
    const auto& document = *Document<CAttributeNullDoc>();
    Choice().Enable(document.IsLoaded());
    if (document.IsLoaded())
        Choice().Select(Choice().FindData(document.GetValue()));
    if (HoldsFocus())
        Choice().Focus();
}

} // namespace attredit

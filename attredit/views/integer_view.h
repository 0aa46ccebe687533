// The values of an integer attribute, in a list whose rows are edited in place.
#pragma once

#include "attredit/documents/integer_doc.h"
#include "platform/appfw/form_view.h"

namespace attredit {

class CAttrIntegerView : public appfw::CFormView, public EditingView {
public:
    CAttrIntegerView();

    bool CommitEdits() override;
    const DWORD* GetHelpIds() const override;
    bool PreTranslateMessage(MSG& message) override;

private:
    void OnInitialUpdate() override;
    void OnViewUpdate(int code, const appfw::CObject* hint) override;

    CAttributeIntegerDoc& Attribute() const { return *Document<CAttributeIntegerDoc>(); }
    appfw::CListCtrl List() const;
    appfw::CEdit LabelEditor() const;
    void StretchList() const;
    void ShowValues(int selectedRow) const;
    void UpdateButtons() const;
    void DescribeRow(NMLVDISPINFOA& row) const;

    void Add();
    void Remove();
    void Edit() const;
    void EndLabelEdit(const NMLVDISPINFOA& edit);
    void RefuseEntry();

    /// The list holds no texts of its own, so that it is as quick with 50,000 values as with 5.
    Integers m_values;
    /// From the end of its edit until the user has been told that this was no integer.
    std::optional<int> m_refusedRow;
};

} // namespace attredit

// The dialogs behind the New button of the Display page.
#pragma once

#include "modules/dvda/dialogs/add_entries_dialog.h"

namespace dvda {

class CAddSortKeywordDlg : public CAddEntriesDlg {
public:
    CAddSortKeywordDlg();

private:
    void OnInitDialog() override;
    std::optional<std::string> ComposedText() const override;
    void Reset() override;
};

class CAddIgnoreFieldDlg : public CAddEntriesDlg {
public:
    CAddIgnoreFieldDlg();

private:
    void OnInitDialog() override;
    std::optional<std::string> ComposedText() const override;
    void Reset() override;
    UINT FirstField() const override;
};

} // namespace dvda

// The base of the dialogs in which entries of a class and a text are composed, one with each Apply.
#pragma once

#include "modules/dvda/formats/entries.h"
#include "platform/appfw/dialog.h"

namespace dvda {

class CAddEntriesDlg : public appfw::CDialog {
public:
    /// What was applied, however the dialog was closed.
    std::vector<CDvdaPatternEntry> Ask();

protected:
    /// `room` is what the entries may cost together.
    CAddEntriesDlg(UINT templateId, UINT classList, UINT applyButton, size_t room = SIZE_MAX);

    /// Nothing while something is missing.
    virtual std::optional<std::string> ComposedText() const = 0;
    /// Makes ready for the next entry.
    virtual void Reset() = 0;
    /// Where the next entry is begun. Its class is usually the same.
    virtual UINT FirstField() const { return m_classList; }

    appfw::CComboBox Classes() const { return Item<appfw::CComboBox>(m_classList); }
    void OfferClass(NameClass nameClass) const;
    void OfferAllClasses() const;
    /// Apply and OK, while there is an entry to take.
    void EnableButtons() const;

private:
    void OnOK() override;
    std::optional<CDvdaPatternEntry> Composed() const;
    bool Apply();

    UINT m_classList;
    UINT m_applyButton;
    size_t m_room;
    std::vector<CDvdaPatternEntry> m_entries;
};

} // namespace dvda

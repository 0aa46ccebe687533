// A sheet whose pages write into one automation object, which is committed once for each OK or Apply.
#pragma once

#include "modules/framework/item_sheet.h"

namespace modules {

class CObjectSheet : public CItemSheet {
public:
    using CItemSheet::CItemSheet;

    void IncrementPendingPages() { ++m_pendingPages; }
    /// The last page commits, provided that something was changed. False when that failed.
    bool DecrementPendingPages();
    void NoteChange() { m_changed = true; }

    /// Why the object's last call failed.
    virtual std::string GetErrorString() const = 0;

protected:
    /// False after a message. The next OK or Apply then calls it again.
    virtual bool CommitChanges() = 0;

private:
    int m_pendingPages = 0;
    bool m_changed = false;
};

/// Is pending from its activation until it has been applied. While it refuses to be, nothing is committed.
class CCountedPage : public appfw::CPropertyPage {
public:
    using CPropertyPage::CPropertyPage;

protected:
    /// Writes the changes into the object. False keeps the sheet open on this page.
    virtual bool Save() = 0;

    bool OnSetActive() override;
    bool OnApply() override;
    void TakeCount();
    void ShowObjectError() const;

private:
    bool m_counted = false;
};

} // namespace modules

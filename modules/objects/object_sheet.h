// A sheet whose pages write into one automation object, which is committed once for each OK or Apply.
#pragma once

#include "modules/framework/item_sheet.h"

namespace modules {

class CObjectSheet : public CItemSheet {
public:
    using CItemSheet::CItemSheet;

    void IncrementPendingPages() { ++m_pendingPages; }
    /// The last page commits. False when that failed.
    bool DecrementPendingPages() { return --m_pendingPages > 0 || CommitChanges(); }

    /// Why the object's last call failed.
    virtual std::string GetErrorString() const = 0;

protected:
    virtual bool CommitChanges() = 0;

private:
    int m_pendingPages = 0;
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

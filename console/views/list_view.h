// The right pane: the children of the current container.
#pragma once

#include "console/views/item_pane.h"

namespace console {

/// Every row stands for a child of the current container, and is removed before that is destroyed.
class CZelListView : public appfw::CListView, private ItemPane {
public:
    CZelListView(CMainFrame& frame, CEnumDocument& document);

    bool Create(HWND parent);
    void OnViewUpdate(int code, const appfw::CObject* hint) override;

private:
    CDirvaleItem* ItemAt(int row) const { return Object<CDirvaleItem>(row); }
    bool ShowsIcons() const { return Mode() == LVS_ICON || Mode() == LVS_SMALLICON; }
    CDirvaleItem* CommandItem() const override;
    void AddCommands();
    void AddDisplayCommands();

    void Empty();
    void AddNewChildren();
    void RestoreSelection();
    void OnRowFocused(int row);
    void OnRowRemoved();
    void ShowCounts();

    void SortBy(int column, bool ascending);
    void ToggleSort(int column);

    void Activate();
    void Explore(CDirvaleItem& container);
    void ShowMenuOfClick();
    void ShowMenuOfFocus();

    POINT m_clickPoint{};
    bool m_ascending = false;
    /// What was selected when a refresh began, until the list has been filled again.
    std::string m_selectedName;
    /// What this pane last put into the status bar.
    std::string m_counts;
};

} // namespace console

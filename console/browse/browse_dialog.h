// The dialog in which the user picks names. It holds one page of a search at a time, and scrolls by fetching others.
#pragma once

#include "console/browse/browse_settings.h"
#include "console/browse/dvda_search.h"
#include "platform/appfw/dialog.h"

namespace browse {

class CBrowseDlg;

/// The page of names, which leaves scrolling and copying to its owner. It has the multiple-selection style either way,
/// so its caret is the current line.
class CResultListBox : public appfw::CListBox {
public:
    explicit CResultListBox(CBrowseDlg& owner);
};

/// "Search for", whose paging keys scroll the names.
class CSearchEdit : public appfw::CEdit {
public:
    explicit CSearchEdit(CResultListBox& results);

private:
    bool m_keyPressed = false;
};

class CBrowseDlg : public appfw::CDialog {
public:
    /// With a list the user selects any number of names, which it holds at every moment; without, one.
    CBrowseDlg(CBrowseSettings settings, appfw::CStringList* names);
    ~CBrowseDlg() override;

    /// After OK in a dialog without a list; else empty.
    const std::string& SelectedName() const { return m_selectedName; }

private:
    friend CResultListBox;

    // browse_dialog.cpp
    void DoDataExchange(appfw::DataExchange& data) override;
    void OnInitDialog() override;
    void OnOK() override;
    void OnCancel() override;
    void Conclude(int code);
    void OfferCategories();
    VEV_STATUS Connect();
    const Category& CurrentCategory() const;
    void FocusSearchFor();
    void ChangeCategory();
    void RefineSearch();
    void FindByAttribute();
    bool ShowFirstPage();
    void ViewAttributes();
    void ShowAbout();

    // browse_dialog_paging.cpp
    void BindPaging();
    VEV_STATUS FetchPage(const DvdaSearch::Request& request);
    void FillResults();
    void ShowPosition(int position, int line);
    void Scroll(UINT action, int thumb = 0);
    void GoFirst();
    void GoLast();
    void PageDown(int line, uint16_t position = VEV_DVDA_CONTINUE);
    void PageUp(int line, uint16_t position = VEV_DVDA_CONTINUE);
    void LineDown(int line);
    void LineUp(int line);
    void MoveWithinPage(int line);
    void ThumbTo(int position);
    VEV_STATUS CatchUpWithTyping();
    void ForgetTyping();
    VEV_STATUS PositionAtText();

    // browse_dialog_selection.cpp
    void BindSelection();
    /// Empty when the list is.
    std::string CurrentName() const;
    void TrackSelection();
    std::string AllSelectedNames() const;
    void CopyText(const std::string& text) const;
    void Copy() { CopyText(CurrentName()); }
    void CopyAll() { CopyText(AllSelectedNames()); }
    appfw::Reply CopyOnControlC(const appfw::Message& message);
    void ShowContextMenu(POINT screen);
    void TrackDragIcon(POINT mouse);
    void DragNames();

    CBrowseSettings m_settings;
    appfw::CStringList* m_names;
    std::string m_selectedName;
    DvdaSearch m_search;
    SearchFilter m_filter;
    bool m_concluded = false;
    /// "Search for" has a text for which nothing was fetched yet.
    bool m_typing = false;
    bool m_seeksCategory = false;
    bool m_overDragIcon = false;

    CResultListBox m_results{*this};
    CSearchEdit m_searchFor{m_results};
    appfw::CComboBox m_lookIn;
};

} // namespace browse

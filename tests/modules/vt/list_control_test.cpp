/*
 * Runs an owner-drawn list and the choice that opens inside it in real windows. The fixture puts a
 * list with two columns and one selected row into a frame. How far the highlight reaches is judged
 * by the pixels the list paints, and the outcome of a choice by the notices that the frame
 * receives as its parent.
 */
#include "modules/vt/list_control/in_place_choice.h"
#include "modules/vt/list_control/owner_draw_list.h"
#include "platform/appfw/threads.h"

#include <gtest/gtest.h>

namespace vt {
namespace {

using Highlight = COwnerDrawListCtrl::Highlight;

class OwnerDrawList : public testing::Test {
protected:
    static constexpr UINT kListId = 7;
    static constexpr int kColumnWidth = 80;

    OwnerDrawList()
    {
        frame.Create({.style = WS_POPUP | WS_VISIBLE, .bounds = {0, 0, 300, 100}});
        list.Create({.className = WC_LISTVIEWA,
                     .style = WS_CHILD | WS_VISIBLE | LVS_REPORT | LVS_OWNERDRAWFIXED,
                     .bounds = frame.ClientRect(),
                     .parent = frame,
                     .id = kListId});
        for (int column = 0; column < 2; ++column) {
            list.AddColumn("");
            list.SetColumnWidth(column, kColumnWidth);
        }
        list.Select(list.AddRow({"a", "b"}));
    }

    /// Whether the row is highlighted at the end of each column and at the edge of the control.
    std::string Highlights() const
    {
        // The pixels are read from the window itself, so the list has to be painted before that.
        list.PaintNow();
        const appfw::ClientCanvas canvas(list);
        std::string marks;
        // Samples lie three pixels inside each edge, at 77, 157 and 297 for a list 300 wide. A
        // highlight that covers just the columns gives "##-".
        for (const int edge : {kColumnWidth, 2 * kColumnWidth, appfw::Width(list.ClientRect())}) {
            const COLORREF colour = GetPixel(canvas.Get(), edge - 3, appfw::Centre(*list.RowRect(0)).y);
            marks += colour == GetSysColor(COLOR_HIGHLIGHT) ? '#' : '-';
        }
        return marks;
    }

    // Declared before the list, so it is destroyed after its child.
    appfw::CWnd frame;
    COwnerDrawListCtrl list;
};

TEST_F(OwnerDrawList, HighlightsAsFarAsItsModeSays)
{
    EXPECT_EQ(Highlights(), "---");
    list.SetViewMode(Highlight::Columns);
    EXPECT_EQ(Highlights(), "##-");
    list.SetViewMode(Highlight::Row);
    EXPECT_EQ(Highlights(), "###");
    list.Select(-1);
    EXPECT_EQ(Highlights(), "---");

    // Takes the style away, so that the highlight follows the focus: it is there while the list
    // has the focus and gone once the frame takes it.
    list.ChangeStyle(LVS_SHOWSELALWAYS, 0);
    list.Focus();
    list.Select(0);
    EXPECT_EQ(Highlights(), "###");
    frame.Focus();
    EXPECT_EQ(Highlights(), "---");
}

TEST_F(OwnerDrawList, ReportsAnInPlaceChoiceUnlessItIsEscaped)
{
    std::vector<std::string> reports;
    frame.OnMessage(WM_NOTIFY, [&](const appfw::Message& message) {
        // A notice without text means that the choice was given up. Otherwise the text and its
        // value are joined, as in "Even" and 5 to "Even5".
        if (const auto& [header, item] = message.Record<NMLVDISPINFOA>(); header.code == LVN_ENDLABELEDITA)
            reports.push_back(item.pszText ? item.pszText + std::to_string(item.lParam) : "nothing");
    });
    for (const UINT key : {VK_RETURN, VK_ESCAPE}) {
        // The last number preselects the second entry, so Return reports it without a further
        // choice.
        const HWND choice = CInPlaceChoice::Open({list, 1, 0, 1, {80, 20, 160, 90}, {{"Odd", 4}, {"Even", 5}}, 1});
        SendMessageA(choice, WM_CHAR, key, 0);
        // Messages still in the queue are handled first, so that the window is gone when it is
        // checked.
        appfw::PumpPendingMessages();
        EXPECT_FALSE(IsWindow(choice));
    }
    EXPECT_EQ(reports, (std::vector<std::string>{"Even5", "nothing"}));
}

} // namespace
} // namespace vt

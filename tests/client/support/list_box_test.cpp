/*
 * Drives the list control through window messages and checks the names it shows, the notifications
 * it sends its parent and the requests it makes. A test calls Open, which creates the control and
 * gives it a session, a mode and a query before activating it; keys, mouse messages and further
 * queries follow. Notifications arrive at a replaced window procedure on the parent and collect in
 * a static vector. Requests are read from lab, which can also make a chosen request fail.
 */
#include "platform/base/handle.h"
#include "tests/client/support/assistance_test.h"
#include "tests/support/fenced.h"
#include "tests/support/message_boxes.h"

#include <algorithm>

namespace test {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;

// Paging keeps one row in view, so a page moves the caret by kRows - 1, which is 9.
constexpr int kRows = 10;
constexpr int kUsers = 60;

class ListBox : public AssistanceTest {
protected:
    ListBox()
    {
        // The parent must pass WM_COMMAND to the test, so its own procedure is replaced outright
        // before a list exists.
        SetWindowLongPtrA(m_parent.Get(), GWLP_WNDPROC, reinterpret_cast<LONG_PTR>(NoteNotifications));
        AddUsers(kUsers);
    }

    void Open(int mode, const char* pattern = "User*", DWORD style = 0)
    {
        TEXTMETRICA font;
        const HDC screen = GetDC(nullptr);
        GetTextMetricsA(screen, &font);
        ReleaseDC(nullptr, screen);
        // Rows are measured in the screen's default font, and both the list's height and the mouse
        // positions rest on this value.
        rowHeight = font.tmHeight;
        // Half a row too many, which the control takes off.
        list = CreateWindowA(VEV_DVDA_LIST_CLASS, "", WS_CHILD | WS_VISIBLE | WS_VSCROLL | style, 0, 0, 200,
                             kRows * rowHeight + rowHeight / 2, m_parent.Get(), nullptr, nullptr, nullptr);
        Send(DLM_SETSESSION, reinterpret_cast<WPARAM>(session));
        Send(DLM_SETMODE, mode);
        Ask(pattern);
        // Requests are cleared before activation and notifications after it, so a test can count
        // what activation fetches but sees no notification caused by the set-up.
        lab.ClearRequests();
        Send(DLM_SETACTIVE, TRUE);
        notifications.clear();
    }

    LRESULT Send(UINT message, WPARAM wParam = 0, const void* data = nullptr) const
    {
        return SendMessageA(list, message, wParam, reinterpret_cast<LPARAM>(data));
    }

    LRESULT Ask(const char* pattern) const
    {
        VEV_DVDA_ATTR_SEL query{VEV_DVDA_MATCH_PATTERN, VEV_DVDA_ANY_SELECTOR};
        base::CopyText(query.namePattern, pattern);
        return Send(DLM_SETQUERY, 0, &query);
    }

    /// The caret's name afterwards.
    std::string Press(std::initializer_list<UINT> keys) const
    {
        for (const UINT key : keys)
            Send(WM_KEYDOWN, key);
        return CaretOf(list);
    }

    // One pixel below the row's top edge falls inside the row. A row of kRows or more lies below
    // the client area.
    void Mouse(UINT message, int row) const { SendMessageA(list, message, 0, MAKELPARAM(5, row * rowHeight + 1)); }
    bool HasScrollBar() const { return GetWindowLongA(list, GWL_STYLE) & WS_VSCROLL; }

    // Both ends are included and the order follows the arguments: Users(3, 1) gives 3, 2, 1.
    static std::vector<std::string> Users(int from, int to)
    {
        std::vector<std::string> names{User(from)};
        while (from != to)
            names.push_back(User(from += from < to ? 1 : -1));
        return names;
    }

    // Static because a window procedure has no object to reach; it outlives a test, so Open
    // empties it.
    static inline std::vector<int> notifications;
    HWND list = nullptr;
    int rowHeight = 0;

private:
    static LRESULT CALLBACK NoteNotifications(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
    {
        if (message == WM_COMMAND)
            notifications.push_back(HIWORD(wParam));
        return DefWindowProcA(window, message, wParam, lParam);
    }

    // Destroying this window destroys the list, its child, before the base destructor ends the
    // session the list uses.
    base::Handle<HWND, DestroyWindow> m_parent{
        CreateWindowA("Static", "", WS_POPUP, 0, 0, 300, 300, nullptr, nullptr, nullptr, nullptr)};
};

class ListBoxInMode : public ListBox, public testing::WithParamInterface<int> {};

TEST_P(ListBoxInMode, ScrollingMeetsEveryNameOnceInEitherDirection)
{
    Open(GetParam());
    EXPECT_EQ(Walk(list), Users(1, kUsers));
    EXPECT_EQ(GetScrollPos(list, SB_VERT), 99);
    // Walk presses no key after the last name it was asked for, so the caret rests on 21 and the
    // next walk starts there.
    EXPECT_EQ(Walk(list, VK_UP, 40), Users(kUsers, 21));
    EXPECT_EQ(Walk(list, VK_DOWN, 30), Users(21, 50));
    // Three pages up from 60 are 27 names, which leaves the caret on 33.
    EXPECT_EQ(Press({VK_END, VK_PRIOR, VK_PRIOR, VK_PRIOR}), User(kUsers - 3 * (kRows - 1)));
    EXPECT_EQ(Walk(list, VK_UP), Users(33, 1));
    EXPECT_EQ(Walk(list), Users(1, kUsers));
    EXPECT_EQ(Press({VK_HOME, VK_NEXT}), User(kRows));
}

TEST_P(ListBoxInMode, TypingAndTheScrollBoxJump)
{
    Open(GetParam());
    EXPECT_EQ(Press({'U', 'S', 'E', 'R', '0', '0', '0', '3'}), User(30));
    EXPECT_EQ(std::ranges::count(notifications, DLN_PREFIXCHANGE), 8);
    // Backspace shortens the prefix to USER000, and the two digits make it USER00058.
    EXPECT_EQ(Press({VK_BACK, '5', '8'}), User(58)) << "too near the end to fill the rows";
    // No name begins with USER00058Z, so the caret goes to the next one in order, 59. Zoe sorts
    // after all of them and leads to the last.
    EXPECT_EQ(Press({'Z'}), User(59));
    EXPECT_EQ(Send(DLM_SETPREFIX, 0, "Zoe"), 0);
    EXPECT_EQ(CaretOf(list), User(kUsers));
    EXPECT_EQ(Send(DLM_SETPREFIX, 0, std::string(32, 'A').c_str()), DL_ERROR);

    // Moving the scroll box discards the typed prefix. A quarter of the way into 60 names is about
    // the sixteenth.
    Send(WM_VSCROLL, MAKEWPARAM(SB_THUMBPOSITION, 25));
    EXPECT_EQ(Send(DLM_GETPREFIXLEN), 0);
    EXPECT_THAT(Walk(list, VK_UP), testing::AnyOf(Users(16, 1), Users(17, 1))) << "positions are rounded";
}

TEST_P(ListBoxInMode, AShortResultIsFetchedOnceAndHasNoScrollBar)
{
    Open(GetParam(), "User00007*");
    EXPECT_FALSE(HasScrollBar());
    lab.ClearRequests();
    // With a single match the caret has nowhere to go, so the keys cause neither a request nor a
    // caret notification.
    EXPECT_EQ(Press({VK_DOWN, VK_NEXT, VK_UP}), User(7));
    EXPECT_THAT(lab.Requests(), IsEmpty());
    EXPECT_THAT(notifications, testing::Not(Contains(DLN_CARETCHANGE)));

    Ask("Nobody*");
    EXPECT_EQ(Send(DLM_GETCARETTEXTLEN), DL_ERROR);
    EXPECT_EQ(Send(DLM_GETITEMSIZE), 0);
    EXPECT_EQ(Press({VK_DOWN, VK_END, 'A'}), "");
    Ask("*");
    EXPECT_TRUE(HasScrollBar());
}

TEST_P(ListBoxInMode, AFailedRequestLosesNeitherTheNamesNorThePlace)
{
    Open(GetParam());
    const lab::Target procedure = GetParam() == DL_MODE_DATA ? kGetData : kGetNames;
    // Skipping one request lets the first succeed and fails the second, so VK_END breaks off
    // partway and the caret stays on the first name.
    lab.FailNext(procedure, VEV_DVDA_NO_MATCH, {.skip = 1});
    EXPECT_EQ(Press({VK_END}), User(1));
    EXPECT_THAT(notifications, Contains(DLN_FAILED));
    EXPECT_EQ(Send(DLM_GETSTATUS), VEV_DVDA_NO_MATCH);
    EXPECT_EQ(Walk(list), Users(1, kUsers));

    // Here the first request for the new category fails. The users already fetched must go, since
    // they do not belong to it.
    lab.FailNext(procedure, VEV_DVDA_NO_MATCH);
    Send(DLM_SETCATEGORY, VEV_DVDA_LISTS);
    EXPECT_EQ(CaretOf(list), "") << "a user is no list";
    EXPECT_EQ(notifications.back(), DLN_FAILED);
    Ask("*");
    EXPECT_THAT(Walk(list), Contains("AdminList@Sales@Acme"));
}

INSTANTIATE_TEST_SUITE_P(, ListBoxInMode, testing::Values(DL_MODE_NAMES, DL_MODE_DATA));

TEST_F(ListBox, AStatusThatEndsTheNamesIsNoFailure)
{
    Open(DL_MODE_DATA);
    // This status is kept for DLM_GETSTATUS like a failure, but the parent is not told of one.
    lab.FailNext(kGetData, VEV_NO_SUCH_PROCEDURE);
    Press({VK_END});
    EXPECT_EQ(Send(DLM_GETSTATUS), VEV_NO_SUCH_PROCEDURE);
    EXPECT_THAT(notifications, testing::Not(Contains(DLN_FAILED)));
}

TEST_F(ListBox, TenWholeRowsTakeThreePages)
{
    Open(DL_MODE_DATA);
    RECT client;
    GetClientRect(list, &client);
    EXPECT_EQ(client.bottom, kRows * rowHeight);
    EXPECT_EQ(lab.Requests(kGetData).size(), 3u);
}

TEST_F(ListBox, RecordsFillExactlyTheSizeAnnounced)
{
    // The same query is refused with selector 0 and accepted with VEV_DVDA_ANY_SELECTOR.
    Open(DL_MODE_DATA);
    char value[] = "*user 42";
    VEV_DVDA_ATTR_SEL query{VEV_DVDA_MATCH_PATTERN, 0, "*@Sales", 1};
    query.criteria[0] = {VEV_DVDA_MATCH_PATTERN, 0, 1, {VEV_ATTR_STRING, sizeof value, value}};
    EXPECT_EQ(Send(DLM_SETQUERY, 0, &query), DL_ERROR);
    query.selector = VEV_DVDA_ANY_SELECTOR;
    ASSERT_EQ(Send(DLM_SETQUERY, 0, &query), 0);

    // The 9 is the criterion's text, eight characters and a terminator, stored directly after the
    // first 160 bytes. In the item's size, 18 is the generated description with its terminator.
    ASSERT_EQ(Send(DLM_GETQUERYSIZE), 160 + 9);
    const Fenced<char> queryCopy(160 + 9);
    Send(DLM_GETQUERY, 0, queryCopy.Get());
    EXPECT_STREQ(queryCopy.Get() + 160, "*user 42");

    ASSERT_EQ(Send(DLM_GETITEMSIZE), 107 + 20 + 18);
    const Fenced<char> item(107 + 20 + 18);
    Send(DLM_GETITEM, 0, item.Get());
    const auto& result = *reinterpret_cast<const VEV_DVDA_RESULT*>(item.Get());
    EXPECT_EQ(result.name, User(42));
    EXPECT_STREQ(static_cast<const char*>(result.values[0].value.data), "Generated user 42");

    const Fenced<char> returned(14);
    Send(DLM_GETRETURNED, 0, returned.Get());
    EXPECT_EQ(Send(DLM_SETRETURNED, 0, returned.Get()), 0);
    returned.Get()[10] = 2;
    EXPECT_EQ(Send(DLM_SETRETURNED, 0, returned.Get()), DL_ERROR) << "only the description";

    Send(DLM_SETMODE, DL_MODE_NAMES);
    query.criteria[0].match = VEV_DVDA_MATCH_EXACT;
    EXPECT_EQ(Send(DLM_SETQUERY, 0, &query), DL_ERROR);
    // Taking the session away also empties the mode, after which a query is refused.
    Send(DLM_SETSESSION, 0);
    EXPECT_EQ(Send(DLM_GETMODE), DL_MODE_EMPTY);
    EXPECT_EQ(Ask("*"), DL_ERROR);
}

TEST_F(ListBox, AnAttributeWithoutAnIndexIsReported)
{
    Open(DL_MODE_INDEX);
    EXPECT_EQ(Send(DLM_GETQUERYSIZE), 0);
    const VEV_DVDA_ATTR_LIST profile{5000, 64, 1, {{1, 1}}};
    // The box must be expected before the message is sent, because Send does not return until the
    // box is answered.
    const ExpectedMessageBox box;
    Send(DLM_SETRETURNED, 0, &profile);
    EXPECT_EQ(box.Text(), "1956 ERROR");
    EXPECT_THAT(notifications, ElementsAre(DLN_FAILED));
}

TEST_F(ListBox, TheMouseChoosesAndDragsBeyondTheEdge)
{
    Open(DL_MODE_DATA, "User*", DLS_MULTIPLE);
    // Row 1 shows User 2. The clicks choose 2, 3 and 4, and the second click on row 2 takes 3
    // back, leaving two chosen.
    for (const int row : {1, 2, 3, 2}) {
        Mouse(WM_LBUTTONDOWN, row);
        Mouse(WM_LBUTTONUP, row);
    }
    EXPECT_EQ(std::ranges::count(notifications, DLN_CHOSENCHANGE), 4);
    char name[VEV_NAME_SIZE];
    Send(DLM_GETCHOSEN, 0, name);
    EXPECT_EQ(name, User(4));
    EXPECT_EQ(Send(DLM_GETCHOSENLEN, 2), DL_ERROR);
    // Removal compares case, so the upper-case name finds nothing.
    EXPECT_FALSE(Send(DLM_REMOVECHOSEN, 0, base::ToUpper(User(2)).c_str()));
    EXPECT_TRUE(Send(DLM_REMOVECHOSEN, 0, User(2).c_str()));

    Mouse(WM_LBUTTONDOWN, 0);
    // The pointer stops below the last row, so the caret reaches 10 and the two timer messages
    // carry it to 12. The timer after the button is released moves nothing, and row 0 then shows
    // User 3.
    Mouse(WM_MOUSEMOVE, kRows + 1);
    Send(WM_TIMER);
    Send(WM_TIMER);
    Mouse(WM_LBUTTONUP, kRows + 1);
    Send(WM_TIMER);
    EXPECT_EQ(CaretOf(list), User(kRows + 2));
    Mouse(WM_LBUTTONDBLCLK, 0);
    EXPECT_EQ(CaretOf(list), User(3));
    EXPECT_EQ(notifications.back(), DLN_DBLCLK);
}

} // namespace
} // namespace test

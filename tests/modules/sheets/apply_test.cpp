// What the pages of every sheet believe after an Apply that failed.
#include "orvex/logs.h"
#include "tests/automation/object_test.h"
#include "tests/modules/module_host.h"
#include "tests/support/window_access.h"
#include "tests/support/window_driver.h"

#include <prsht.h>

namespace test {
namespace {

// Walks through a table of property pages, each paired with an edit that can be made or undone,
// and opens each page from its module against a freshly reset lab directory. For a page, Sweep
// first learns what the directory holds with and without the edit and which requests an Apply
// sends. It then replays that Apply once per distinct target and fault, and compares the directory
// again. The edits find controls by their captions or window classes, so the pages need no
// resource ids. Sweep relies on edits being repeatable: asking for a state that already holds must
// leave the page as it is.
constexpr char kSales[] = "Sales@Acme";
constexpr char kManagers[] = "Managers@Sales@Acme";
constexpr uint16_t kTerminalPort = 42;
constexpr char kTerminals[] = "Orders Host@Sales@Acme";
constexpr char kMaster[] = "Assistance@Sales@Acme";
constexpr char kSatellite[] = "Assistance@Support@Acme";

// Searches the current page if the window is a property sheet, otherwise the window's own
// children. The ampersand of a mnemonic is dropped before comparing, so "&Add" is found as "Add".
// The first match wins, and a missing caption throws, which ends the test instead of sending input
// to a wrong control.
HWND Captioned(const Window& window, std::string_view caption)
{
    // A plain dialog does not know this message and answers 0, which selects the window itself
    // below.
    const LRESULT page = SendMessageA(window.Handle(), PSM_GETCURRENTPAGEHWND, 0, 0);
    for (const HWND control : ChildrenOf(page ? reinterpret_cast<HWND>(page) : window.Handle())) {
        std::string text = TextOfWindow(control);
        std::erase(text, '&');
        if (text == caption)
            return control;
    }
    throw std::runtime_error("No control has the caption " + std::string(caption));
}

/// The ids of a button, and of what follows a label or a button.
UINT Button(const Window& window, std::string_view caption)
{
    return GetDlgCtrlID(Captioned(window, caption));
}

// Takes the next sibling in window order, which for a dialog is the order of its template. The
// field therefore has to follow its label directly.
UINT Behind(const Window& window, std::string_view caption)
{
    return GetDlgCtrlID(GetWindow(Captioned(window, caption), GW_HWNDNEXT));
}

// For controls that have no label of their own, this takes the window class instead of a caption.
UINT FirstOf(const Window& window, const char* className)
{
    return GetDlgCtrlID(window.ItemOfClass(className).Handle());
}

/// Makes a change on the current page, or puts the former value back. Does nothing where it is so already.
using Edit = std::function<void(const Window& sheet, bool made)>;

// The lambda copies only the pointers, so the texts must outlive the edit, as string literals do.
Edit Type(const char* label, const char* former, const char* latter)
{
    return [=](const Window& sheet, bool made) { sheet.Type(Behind(sheet, label), made ? latter : former); };
}

Edit Choose(const char* label, const char* former, const char* latter)
{
    return [=](const Window& sheet, bool made) { sheet.Choose(Behind(sheet, label), made ? latter : former); };
}

/// Of two radio buttons.
Edit Click(const char* former, const char* latter)
{
    return [=](const Window& sheet, bool made) { sheet.Check(Button(sheet, made ? latter : former)); };
}

// Unlike the two-valued edits, `made` is itself the state of the box: true ticks it and false
// clears it.
Edit Check(const char* box)
{
    return [=](const Window& sheet, bool made) { sheet.Check(Button(sheet, box), made); };
}

/// `list` finds the list to which `add` adds the row.
Edit AddRow(const std::function<UINT(const Window&)>& list, const char* row,
            const std::function<void(const Window&)>& add)
{
    return [=](const Window& sheet, bool made) {
        // The bool counts as 0 or 1. One matching row with `made` true, or none with `made` false,
        // means there is nothing to do. Without this check a second call would add the row twice
        // or try to remove one that is gone.
        if (std::ranges::count(sheet.Column(list(sheet)), row) == made)
            return;
        if (made)
            return add(sheet);
        sheet.SelectRow(list(sheet), row);
        sheet.Click(Button(sheet, "Remove"));
    };
}

UINT FirstList(const Window& sheet)
{
    return FirstOf(sheet, "SysListView32");
}

// The profile is reached as the first edit control of the page and is replaced as a whole.
void TypeProfile(const Window& sheet, bool made)
{
    sheet.Type(FirstOf(sheet, "Edit"), made ? "SETMSGS ON" : "SETMSGS OFF");
}

// The former state is a list of one site, the latter has S2 as well. Two lines with `made` true
// return at once, and so does one line with `made` false.
void ChangeSites(const Window& sheet, bool made)
{
    const UINT replicas = FirstOf(sheet, "ListBox");
    const Texts lines = sheet.Lines(replicas);
    if ((lines.size() > 1) == made)
        return;
    if (made)
        sheet.Type(Behind(sheet, "Server name:"), "S2");
    else
        sheet.Choose(replicas, lines.back());
    sheet.Click(Button(sheet, made ? "Add" : "Remove"));
}

void AddMember(const Window& sheet)
{
    sheet.Type(Behind(sheet, "New member:"), "Olivia Hart");
    sheet.Click(Button(sheet, "Add"));
}

// The row "Dev" comes from the record that the test adds before it opens the sheet. The edit goes
// through a dialog of its own, and its OK only ends that dialog; Sweep still has to apply the
// sheet.
void DescribeConnection(const Window& sheet, bool made)
{
    sheet.SelectRow(FirstList(sheet), "Dev");
    sheet.Click(Button(sheet, "Modify"));
    const Window connection = Window::Await(" Dev");
    connection.Type(Behind(connection, "Description:"), made ? "Orders" : "Lines");
    connection.CloseWith(IDOK);
}

// The button "New" is looked up only after the exclusions list has been chosen, since the search
// covers the page as it is at that moment.
void AddExclusion(const Window& sheet)
{
    sheet.Click(Button(sheet, "Exclusions list"));
    sheet.Click(Button(sheet, "New"));
    const Window dialog = Window::Await("Add New Exclusions");
    dialog.Click(Button(dialog, "Item names with numbers"));
    dialog.CloseWith(IDOK);
}

void AddServer(const Window& sheet)
{
    sheet.Click(Button(sheet, "Included servers"));
    sheet.DoubleClickRow(Behind(sheet, "Write to File..."), "S2");
}

void AddSource(const Window& sheet)
{
    sheet.Choose(FirstOf(sheet, "ListBox"), "S1");
    sheet.Click(Button(sheet, "Add"));
    const Window dialog = Window::Await("Modify Download Information");
    dialog.Check(Button(dialog, "Dirvale names"));
    dialog.CloseWith(IDOK);
}

// Works the other way round from AddRow, because S2 stands in the available list as long as it has
// not been requested. With `made` true and a count of 0 it has been moved already, so 0 != 1
// returns; with `made` false and a count of 1 it has been put back already.
void RequestEnumeration(const Window& sheet, bool made)
{
    const UINT available = Behind(sheet, "Remove All >>");
    if (std::ranges::count(sheet.Column(available), "S2") != made)
        return;
    if (made)
        sheet.DoubleClickRow(available, "S2");
    else
        sheet.Click(Button(sheet, "Remove All >>"));
}

// The vendor number 7 typed here is also the text by which AddRow recognises the row in the page
// table.
void CollectAttribute(const Window& sheet)
{
    sheet.Type(Behind(sheet, "Vendor:"), "7");
    sheet.Type(Behind(sheet, "Attribute:"), "5");
    sheet.Click(Button(sheet, "Add"));
    Window::Await("Displaying and Indexing").CloseWith(IDOK);
}

// Each row is swept on its own, so a tab may appear twice with different edits, as the Summary of
// a list does. The former value need not be what the lab starts with, since Sweep stores both
// values before it measures.
const struct {
    const char* module;
    const char* object;
    const char* tab;
    Edit edit;
} kPages[] = {
    {"ZelUser", kAnn, "Summary", Type("Description:", "Head", "Director")},
    {"ZelUser", kAnn, "Profile", TypeProfile},
    {"ZelUser", kAnn, "Password", Check("Edit own login profile")},
    {"ZelUser", kAnn, "Login Restrictions", Check("DOS")},
    {"ZelUser", kAnn, "Login Times", Click("Ask user to log out.", "Force user to log out.")},
    {"ZelUser", kAnn, "Mailbox", Check("Permit wildcards on receive")},
    {"ZELGROUP", kSales, "Sites", ChangeSites},
    // A group's two other pages of security are those of a user.
    {"ZELGROUP", kSales, "Password", Check("Edit own login profile")},
    {"ZelList", kManagers, "Summary", Type("Description:", "Heads", "Directors")},
    {"ZelList", kManagers, "Summary", AddRow(FirstList, "Olivia Hart@Sales@Acme", AddMember)},
    {"ZelList", kManagers, "Properties", Check("Templates")},
    {"ZelSvc", kTerminals, "Summary", Type("Description:", "Lines", "Orders")},
    {"ZelSvc", kTerminals, "Configuration", Type("Configuration record:", "x=1", "x=2")},
    {"ZelSvc", kTerminals, "Logs", Choose("Log message level:", "No Logging", "Debug Log Level")},
    {"ZELVT", kTerminals, "VT Configuration", DescribeConnection},
    {"ZELDVDA", kMaster, "Summary", Type("Description:", "Master", "Head office")},
    {"ZELDVDA", kMaster, "Users", Type("Pattern of the users who may connect:", "*@*@Acme", "*@Sales@Acme")},
    {"ZELDVDA", kMaster, "Exclusions", AddRow(FirstList, "USERS", AddExclusion)},
    {"ZELDVDA", kMaster, "Rebuild / Schedule", Type("Prevent rebuilds between", "0", "8")},
    {"ZELDVDA", kMaster, "Server List", AddRow(FirstList, "S2", AddServer)},
    {"ZELDVDA", kMaster, "Attribute Collection",
     AddRow([](const Window& sheet) { return Behind(sheet, "Add"); }, "7", CollectAttribute)},
    {"ZELDVDA", kMaster, "Display", Choose("Location:", "USA", "DEU")},
    {"ZELDVDA", kMaster, "Advanced", Check("Enable fast data transfer")},
    {"ZELDVDA", kMaster, "Download / Enumerate", RequestEnumeration},
    {"ZELDVDA", kSatellite, "Satellite Downloads", AddRow(FirstList, "S1", AddSource)},
};

/// The requests that change something.
constexpr lab::Target kWrites[] = {{15, 1}, {15, 7}, {15, 55}, {9004, 42}, {7, 29}};

// Lets the first `index` requests through and fails those that follow, until the faults are
// cleared. With index 2, requests 0 and 1 still succeed, so an Apply can break off halfway.
void EndService(const lab::Lab& lab, lab::Target, uint32_t index)
{
    lab.FailNext(lab::kEveryProcedure, VEV_DV_UNAVAILABLE, {.skip = index, .times = UINT32_MAX});
}

/// What can happen to the first request to a target, which is the one at `index`.
constexpr std::pair<const char*, void (*)(const lab::Lab& lab, lab::Target target, uint32_t index)> kFaults[] = {
    {"in an outage", EndService},
    {"refused", [](const lab::Lab& lab, lab::Target target, uint32_t) { lab.FailNext(target, VEV_DV_ACCESS_DENIED); }},
    {"lost", [](const lab::Lab& lab, lab::Target target, uint32_t) { lab.IgnoreNext(target); }},
    // Otherwise the library would repeat the request and find that it has been done.
    {"answered too late, before an outage",
     [](const lab::Lab& lab, lab::Target target, uint32_t index) {
         lab.DelayNext(target);
         EndService(lab, target, index);
     }},
};

class Sheets : public ObjectTest {
protected:
    /// All that the pages change.
    std::string Contents() const
    {
        // The log mask is read by a call of its own and appended, so that a change on the Logs
        // page shows in the comparison too.
        VEV_PORT port = lab.PortOf("S1", kTerminalPort);
        uint32_t logMask = 0;
        EXPECT_EQ(VevGetLogMask(&port, kTerminals, &logMask), VEV_OK);
        return lab.Command("directory.contents", kSales) + lab.Command("directory.contents", "Support@Acme") +
               std::to_string(logMask);
    }

    /// Whether the sheet did so without a complaint.
    static bool Apply(const Window& sheet)
    {
        bool silent = true;
        // The button is disabled while the sheet sees nothing to store. That counts as silent, and
        // it is for the caller to compare the contents.
        if (sheet.IsEnabled(kApplyButton))
            sheet.Click(kApplyButton);
        // The last part of the loop runs only after a box has been answered, so one box is enough
        // to make the result false, and several in a row are all dismissed.
        for (; std::ranges::any_of(VisibleTopLevelWindows(), IsMessageBox); silent = false)
            AnswerMessageBox();
        return silent;
    }

    // The page has to show and store the former value at the start of each fault, which is why
    // each round ends with store(false). The contents taken at the beginning are the yardstick for
    // the rest.
    void Sweep(const Window& sheet, const Edit& edit)
    {
        const auto store = [&](bool made) {
            edit(sheet, made);
            EXPECT_TRUE(Apply(sheet));
            return Contents();
        };
        // The first edits may add something for good.
        store(true);
        store(false);
        // The declarations run from left to right, so the page ends with the former value stored.
        const std::string latter = store(true), former = store(false);
        // If both states looked alike, the comparisons below would pass without proving anything.
        ASSERT_NE(latter, former) << "nothing is stored";
        edit(sheet, true);
        // Requests sent by the edit itself, for instance by a dialog it opens, are dropped here,
        // so index 0 is the first request of the Apply.
        lab.ClearRequests();
        Apply(sheet);
        const auto requests = lab.Requests();
        store(false);

        for (size_t i = 0; i < requests.size(); ++i) {
            const lab::Target target = requests[i].target;
            // A fault hits the first request to a target, so later requests to the same target
            // would only repeat the round.
            if (std::ranges::count(requests.begin(), requests.begin() + i, target, &lab::Request::target) > 0)
                continue;
            // Of those that only read, the first in an outage stands for all.
            const size_t faults = std::ranges::count(kWrites, target) ? std::size(kFaults) : i == 0;
            // For a request that only reads, `faults` is 1 at index 0 and 0 elsewhere, so it gets
            // the outage alone or nothing. A write gets the whole list.
            for (const auto& [fault, order] : std::span(kFaults).first(faults)) {
                SCOPED_TRACE(testing::Message()
                             << "request " << i + 1 << " of " << requests.size() << " (interface " << target.interfaceId
                             << ", procedure " << target.procedure << ") " << fault);
                // The fault is ordered after the edit, so that it counts from the same point as
                // the recorded requests. It is cleared before returning, because reading the
                // contents needs a working directory.
                const auto succeeds = [&, order = order] {
                    edit(sheet, true);
                    order(lab, target, i);
                    const bool silent = Apply(sheet);
                    lab.ClearFaults();
                    return silent;
                };
                // Silence is a promise that the change is stored, even if a request failed on the
                // way.
                if (succeeds()) {
                    EXPECT_TRUE(Contents() == latter) << "the change is lost";
                } else {
                    // The directory may hold the change although the page got an error, for
                    // instance when only the answer was late. A page that still took the former
                    // value for stored would then send nothing here.
                    EXPECT_TRUE(store(false) == former) << "the former value does not come back";
                    // Fails once more, this time to retry with the new value instead of the former
                    // one. The result does not matter, only what the page believes afterwards.
                    succeeds();
                    EXPECT_TRUE(store(true) == latter) << "the change cannot be repeated";
                }
                store(false);
            }
        }
    }
};

TEST_F(Sheets, StoreWhatTheyShowAfterAnApplyThatFailed)
{
    for (const auto& [module, object, tab, edit] : kPages) {
        SCOPED_TRACE(std::string(module) + ", " + tab);
        // Gives each page a fresh lab, so that what one sweep has added for good cannot disturb
        // the next.
        lab.Reset();
        lab.LogIn();
        // The length 10 counts the newline but not the terminating zero.
        ASSERT_EQ(VevAddDvAssocRecord(1, kTerminals, VEV_CLASS_SERVICE, "Dev:pty=:\n", 10), VEV_OK);
        // A running service that takes the log level would make up for a server that does not store it.
        lab.ClosePort("S1", kTerminalPort);

        ModuleHost host(module);
        host.Show("ShowProperties", object);
        const Window sheet = Window::Await(std::string("Properties of ") + object);
        sheet.ShowTab(tab);
        Sweep(sheet, edit);
        sheet.CloseWith(IDOK);
    }
}

} // namespace
} // namespace test

/*
 * Drives a dialog as a user would and checks what it stores, refuses and survives. In most cases
 * the fixture runs DoModal on a background thread while the test works on the window from its own.
 * What has to happen inside the dialog is put into start or action beforehand, so that it runs on
 * the dialog's thread. Result() waits for that thread to end, and the values taken over from the
 * controls are read after it.
 */
#include "platform/appfw/dialog.h"
#include "tests/appfw/windows/resource.h"
#include "tests/support/window_driver.h"

#include <gmock/gmock.h>
#include <gtest/gtest-spi.h>

#include <atomic>

namespace appfw {
namespace {

using testing::ElementsAre;

class MemberList : public CListBox {
public:
    MemberList()
    {
        // Keeps the choice in a member, where it can be read after the control has gone with its
        // dialog.
        OnOwnNotice(LBN_SELCHANGE, [this] { chosen = SelectedText(); });
    }

    std::string chosen;
};

class Form : public CDialog {
public:
    Form() : CDialog(IDD_FORM)
    {
        for (const UINT id : {IDC_NAME, IDC_LIMIT, IDC_SERVER})
            OnChange(id, &Form::CountChange);
        OnClick(IDC_NONE, [this] { EnableItem(IDC_LIMIT, false); });
        OnClick(IDC_ACTION, [this] { action(); });
        OnKey(VK_F5, [this] { refreshed = true; });
    }

    std::string name = "Ann";
    short limit = 6;
    bool enabled = true;
    int choice = 1;
    std::string server = "S1";
    MemberList members;

    int changes = 0;
    // Atomic because the dialog's thread sets it while the test polls it.
    std::atomic<bool> refreshed = false;
    std::function<void()> action;
    std::function<void()> start = [] {};

private:
    // One description serves both directions: members to controls, and back again on OK. The
    // choice is an index into the radio list, so 1 checks IDC_MAXIMUM. The name is limited to 8
    // characters, which turns "Bartholomew" into "Bartholo".
    void DoDataExchange(DataExchange& data) override
    {
        data.Text(IDC_NAME, name, 8);
        data.Number(IDC_LIMIT, limit, 1, 9);
        data.Check(IDC_ENABLED, enabled);
        data.Radio({IDC_NONE, IDC_MAXIMUM}, choice);
        data.Text(IDC_SERVER, server);
        data.Control(IDC_MEMBERS, members);
    }

    void OnInitDialog() override
    {
        members.SetLines({"Ann", "Sam"});
        Item<CComboBox>(IDC_SERVER).SetLines({"S1", "S2"});
        start();
    }

    void CountChange() { ++changes; }
};

class Dialog : public testing::Test {
protected:
    test::Window Open()
    {
        m_run.emplace([this] { m_result = form.DoModal(); });
        return test::Window::Await("Form");
    }

    int Result()
    {
        m_run->Join();
        return m_result;
    }

    Form form;

private:
    int m_result = 0;
    // Declared last, so that it is destroyed before the form and the result that its thread uses.
    std::optional<test::Background> m_run;
};

TEST_F(Dialog, ExchangesItsMembersAndReportsOnlyTheUsersChanges)
{
    form.start = [this] { form.Item(IDC_LIMIT).Focus(); };
    form.action = [this] {
        form.name = "Sam";
        form.limit = 7;
        form.WriteControls();
    };
    const auto dialog = Open();
    EXPECT_EQ(dialog.Text(IDC_NAME), "Ann");
    EXPECT_TRUE(dialog.IsChecked(IDC_MAXIMUM));
    EXPECT_TRUE(dialog.HasFocus(IDC_LIMIT));
    dialog.Click(IDC_ACTION);
    EXPECT_EQ(dialog.Text(IDC_LIMIT), "7");
    // The action has written the name and the limit, yet changes made by the program do not count.
    EXPECT_EQ(form.changes, 0);

    dialog.Type(IDC_NAME, "Bartholomew");
    dialog.Type(IDC_SERVER, "S9");
    EXPECT_EQ(form.changes, 2);
    dialog.Check(IDC_ENABLED, false);
    dialog.Choose(IDC_MEMBERS, "Sam");
    EXPECT_THAT(dialog.SelectedLines(IDC_MEMBERS), ElementsAre("Sam"));
    dialog.Press(VK_F5);
    test::Await("F5", [this] { return form.refreshed.load(); });
    dialog.Screenshot("appfw-dialog");
    dialog.Press(VK_RETURN);

    EXPECT_EQ(Result(), IDOK);
    EXPECT_EQ(std::tie(form.name, form.limit, form.enabled, form.server, form.members.chosen),
              std::make_tuple("Bartholo", 7, false, "S9", "Sam"));
}

TEST_F(Dialog, RefusesABadNumberUnlessItsControlIsDisabled)
{
    const auto dialog = Open();
    // 12 and 0 lie outside 1 to 9, and 3x does not end with its digit. 65539 is 65536 + 3 and
    // would pass as 3 if it were cut to 16 bits before the range check.
    for (const char* bad : {"12", "0", "", "3x", "65539"}) {
        dialog.Type(IDC_LIMIT, bad);
        dialog.Click(IDOK);
        EXPECT_EQ(test::AnswerMessageBox(), "Enter a whole number from 1 to 9.") << bad;
        EXPECT_TRUE(dialog.HasFocus(IDC_LIMIT));
    }
    // Disables the limit while its box still holds 65539. OK then skips the box, and the member
    // keeps its 6.
    dialog.Click(IDC_NONE);
    dialog.CloseWith(IDOK);
    EXPECT_EQ(Result(), IDOK);
    EXPECT_EQ(std::tie(form.limit, form.choice), std::make_tuple(6, 0));
}

TEST_F(Dialog, AButtonThatIsDisabledHandsTheFocusToItsListAndNotToTheNextButton)
{
    form.action = [this] { form.EnableItem(IDC_ACTION, false); };
    const auto dialog = Open();
    // With TRUE the first parameter is the control that gets the focus. Sent this way, the dialog
    // also keeps its default button in step.
    dialog.Send(WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(dialog.Item(IDC_ACTION).Handle()), TRUE);
    dialog.Press(VK_SPACE);
    test::Await("the action", [&] { return !dialog.IsEnabled(IDC_ACTION); });
    EXPECT_TRUE(dialog.HasFocus(IDC_MEMBERS));
    dialog.CloseWith(IDCANCEL);
}

TEST_F(Dialog, TheArrowKeysLeadFromAButtonToNoField)
{
    const auto dialog = Open();
    dialog.Send(WM_NEXTDLGCTL, reinterpret_cast<WPARAM>(dialog.Item(IDCANCEL).Handle()), TRUE);
    dialog.Press(VK_RIGHT);
    test::Await("the first button", [&] { return dialog.HasFocus(IDC_ACTION); });
    dialog.CloseWith(IDCANCEL);
}

TEST_F(Dialog, EnterAnswersNoToAQuestion)
{
    form.action = [this] { form.EndDialog(Confirm("Log Ann out?") ? IDYES : IDNO); };
    const auto dialog = Open();
    dialog.Click(IDC_ACTION);
    test::Window(FindModalWindow(dialog.Handle())).Press(VK_RETURN);
    EXPECT_EQ(Result(), IDNO);
}

TEST_F(Dialog, ARadioButtonIsNotChosenByTheFocusAlone)
{
    const auto dialog = Open();
    // Not every system sends this with the focus.
    dialog.Notify(IDC_NONE, BN_CLICKED);
    // The notification came without a check mark on the button, so the handler for that choice
    // must not have run.
    EXPECT_TRUE(dialog.IsEnabled(IDC_LIMIT));
    dialog.Click(IDC_NONE);
    EXPECT_FALSE(dialog.IsEnabled(IDC_LIMIT));
    dialog.CloseWith(IDCANCEL);
}

TEST_F(Dialog, SurvivesAHandlerThatThrows)
{
    form.action = [] { throw std::runtime_error("The server is away."); };
    const auto dialog = Open();
    dialog.Type(IDC_NAME, "Sam");
    dialog.Click(IDC_ACTION);
    EXPECT_TRUE(IsInModalLoop(dialog.Handle()));
    EXPECT_TRUE(test::IsMessageBox(FindModalWindow(dialog.Handle())));
    EXPECT_EQ(test::AnswerMessageBox(), "The server is away.");

    dialog.Close();
    EXPECT_EQ(Result(), IDCANCEL);
    // Closing counts as Cancel, so the "Sam" in the box is not taken over.
    EXPECT_EQ(form.name, "Ann");
}

TEST_F(Dialog, MayEndBeforeItIsShown)
{
    form.start = [this] { form.EndDialog(163); };
    EXPECT_EQ(form.DoModal(), 163);
    EXPECT_EQ(CDialog(IDD_FORM + 99).DoModal(), kNotShown);
}

TEST_F(Dialog, ModelessGoesWithItsWindow)
{
    auto owned = std::make_unique<Form>();
    const auto witness = std::make_shared<int>();
    owned->action = [witness] {};
    const test::Window dialog(CDialog::ShowModeless(std::move(owned)));
    // One count is held here and one by the copy in the form's action. The fall to 1 after closing
    // therefore shows that the form was destroyed along with its window.
    EXPECT_EQ(witness.use_count(), 2);
    dialog.CloseWith(IDCANCEL);
    EXPECT_EQ(witness.use_count(), 1);
}

TEST(WindowDriver, AnUnexpectedMessageBoxFailsTheTestWithItsText)
{
    EXPECT_NONFATAL_FAILURE_ON_ALL_THREADS(EXPECT_FALSE(Confirm("Format the disk?")), "Format the disk?");
}

} // namespace
} // namespace appfw

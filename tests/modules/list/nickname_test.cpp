// The nickname module.
#include "modules/nickname/resource.h"
#include "tests/modules/object_module_test.h"

namespace test {
namespace {

constexpr char kCrew[] = "crew@Sales@Acme";
constexpr char kExport[] = "Export@Sales@Acme";
constexpr char kDirector[] = "Director@Sales@Acme";

class NicknameModule : public ObjectModuleTest {
protected:
    NicknameModule() : ObjectModuleTest("ZELNICK") {}

    Window OpenWizard(const char* container)
    {
        host.Show("ShowWizard", container);
        return Window::Await("New NickName");
    }
};

TEST_F(NicknameModule, TheWizardNamesAListAndTheSheetShowsIt)
{
    const Window wizard = OpenWizard("");
    const std::tuple<std::string, UINT, const char*> steps[] = {
        {"You must enter a nickname", IDC_NEW_NICKNAME, "EXPORT"},
        {"You must enter a user name", IDC_NEW_REAL_NAME, "Nobody"},
        {"The real name does not exist.", IDC_NEW_REAL_NAME, "Export"},
        {"The nickname cannot be the same as the real name.", IDC_NEW_NICKNAME, "Ann"},
        {ErrorText(VEV_DV_EXISTS), IDC_NEW_NICKNAME, "crew"},
    };
    for (const auto& [complaint, id, correction] : steps) {
        EXPECT_EQ(Refusal(wizard, kFinishButton), complaint);
        EXPECT_TRUE(wizard.HasFocus(id));
        EXPECT_EQ(SendMessageA(wizard.Item(id).Handle(), EM_GETSEL, 0, 0), MAKELONG(0, wizard.Text(id).size()));
        wizard.Type(id, correction);
    }
    wizard.Screenshot("nickname wizard");
    wizard.CloseWith(kFinishButton);

    host.Show("ShowProperties", kCrew);
    const Window sheet = Window::Await("Nickname Properties of crew@Sales@Acme");
    EXPECT_EQ(std::pair(sheet.Text(IDC_REAL_NAME), sheet.Text(IDC_REAL_TYPE)),
              std::pair(std::string(kExport), std::string("List")));
    sheet.Screenshot("nickname summary");

    // The second argument is the client of directory assistance.
    host.Show("ShowNicknames", kExport, 0);
    const Window nicknames = Window::Await("Nickname Properties of Export@Sales@Acme");
    EXPECT_THAT(nicknames.Column(IDC_NICKNAMES), ElementsAre(kCrew));
    nicknames.Screenshot("nickname nicknames");
}

TEST_F(NicknameModule, TheWizardSucceedsAtTheSecondTry)
{
    FailEachProcedure([this](const Act& act) {
        const Window wizard = OpenWizard("Sales@Acme");
        wizard.Type(IDC_NEW_REAL_NAME, "Export");
        wizard.Type(IDC_NEW_NICKNAME, "crew");
        act([&] { PressUntilClosed(wizard, kFinishButton); });
        EXPECT_EQ(List(kExport).ReadNextNickName(), kCrew);
    });
}

TEST_F(NicknameModule, TheWizardCompletesWhatAnUnansweredFinishHasCreated)
{
    const Window wizard = OpenWizard("Sales@Acme");
    wizard.Type(IDC_NEW_REAL_NAME, "Export");
    wizard.Type(IDC_NEW_NICKNAME, "crew");
    lab.DelayNext(kAddRecord, kAlways);
    // The first readings say that the name is free.
    lab.IgnoreNext(kReadRecord, {.skip = 7, .times = UINT32_MAX});
    EXPECT_EQ(Refusal(wizard, kFinishButton), ErrorText(VEV_TIMED_OUT));
    lab.ClearFaults();
    EXPECT_TRUE(Nickname(kCrew).ObjectExists());
    wizard.CloseWith(kFinishButton);
}

TEST_F(NicknameModule, DeletingNeedsAnAdministratorAndAYes)
{
    const auto no = [] {
        EXPECT_EQ(AnswerMessageBox(IDNO), "Are you sure you want to delete the nickname Director@Sales@Acme?");
    };
    EXPECT_EQ(Run("DeleteDirvaleItem", kDirector, no), FALSE);
    lab.LogIn(kAnn);
    EXPECT_EQ(Run("DeleteDirvaleItem", kDirector, [] { EXPECT_EQ(AnswerMessageBox(), "Not an Administrator."); }),
              FALSE);

    lab.LogIn();
    FailEachProcedure([this](const Act& act) {
        act([this] { DeleteUntilGone(kDirector); });
        EXPECT_FALSE(Nickname(kDirector).ObjectExists());
        EXPECT_TRUE(User(kAnn).ObjectExists());
    });
}

} // namespace
} // namespace test

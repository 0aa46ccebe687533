// ZelFS's wizard, and with it the pages that both wizards share.
#include "modules/fileservice/resource.h"
#include "modules/wizard/drive_page.h"
#include "platform/base/files.h"
#include "tests/modules/wizard/wizard_test.h"

namespace test {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsSupersetOf;

constexpr char kFiles[] = "Files@Sales@Acme";
constexpr UINT kStatusOnSheet = 1048;
constexpr lab::Target kServerConfiguration{7, 60};
constexpr lab::Target kPrograms{7, 5};

class FileWizard : public WizardTest {
protected:
    FileWizard() : WizardTest("ZelFS") {}

    Wizard AtServerPage()
    {
        const Wizard wizard = Start("New File Service");
        wizard.Type(IDC_NEW_NAME, "Files");
        wizard.Next();
        return wizard;
    }
};

TEST(DriveLine, ShowsHowFullADriveIs)
{
    const std::tuple<uint32_t, uint32_t, uint32_t> cases[] = {
        {1000, 250, 25}, {3, 2, 66}, {0, 0, 100}, {10, 11, 100}, {4'000'000'000, 3'900'000'000, 97}};
    for (const auto& [total, used, perCent] : cases)
        EXPECT_EQ(wizard::PerCentFull({"", total, used}), perCent) << total;
}

TEST_F(FileWizard, CreatesStartsAndOpensAServiceThatCanBeMapped)
{
    const Wizard wizard = Start("New File Service");
    EXPECT_FALSE(wizard.IsEnabled(kNextButton));
    for (const char c : std::string_view("Fi l.e*s"))
        wizard.Item(IDC_NEW_NAME).Send(WM_CHAR, c);
    wizard.Type(IDC_NEW_DESCRIPTION, "Dossiers g\xE9n\xE9raux");
    wizard.Next();
    EXPECT_EQ(wizard.Text(IDC_NEW_SERVER), "S1");
    wizard.Notify(IDC_NEW_SERVER, CBN_DROPDOWN);
    wizard.Notify(IDC_NEW_SERVER, CBN_DROPDOWN);
    EXPECT_THAT(wizard.Lines(IDC_NEW_SERVER), ElementsAre("S1", "S2"));
    wizard.Next();
    EXPECT_FALSE(wizard.IsVisible(IDC_BROWSE_DRIVE));
    wizard.Choose(IDC_NEW_DRIVE, "disk2   (87% full: 262144 free blocks)");
    wizard.Back();
    wizard.Next(3);
    wizard.Check(IDC_START_AFTER);

    lab.FailNext(kAddService, VEV_DV_ACCESS_DENIED);
    wizard.Next();
    EXPECT_THAT(wizard.Lines(IDC_PROGRESS).back(), HasSubstr("not an administrator"));
    EXPECT_FALSE(Exists(kFiles, VEV_CLASS_SERVICE));

    wizard.Next();
    EXPECT_EQ(wizard.Lines(IDC_PROGRESS).back(), "Started Files@Sales@Acme");
    EXPECT_TRUE(wizard.HasFocus(IDC_PROGRESS));
    EXPECT_THAT(FieldsOf(kFiles), ElementsAre("-o", "/disk2"));
    EXPECT_EQ(OpenService(kFiles).GetDescription(), "Dossiers g\xE9n\xE9raux");
    EXPECT_EQ(wizard.Text(IDCANCEL), "Close");
    EXPECT_EQ(wizard.Text(kFinishButton), "Manage");
    wizard.CloseWith(kFinishButton);
    EXPECT_EQ(Window::Await("Properties of Files@Sales@Acme").Text(kStatusOnSheet), "Running");

    constexpr uint32_t kDriveM = 13;
    ASSERT_EQ(VevSetDriveMapping(kDriveM, kFiles, ""), VEV_OK);
    EXPECT_TRUE(base::WriteWholeFile("M:\\first.txt", "text"));
}

TEST_F(FileWizard, RefusesNamesAndServersThatWillNotDo)
{
    ASSERT_EQ(VevAddDvMember(kAnn, "AdminList@Support@Acme"), VEV_OK);
    lab.LogIn(kAnn);
    const Wizard wizard = Start("New File Service", "Acme");
    const std::pair<const char*, const char*> names[] = {
        {"Manuals@Support", "The name already exists"},
        {"Files@Nowhere", "The group does not exist"},
        {"Files@Sales", "You Are Not an Administrator of this Group"},
        {"ThisNameHasOneCharacterTooMany32@Support", "The item name is too long"},
        {"@Support@Acme", "You Must Enter a New Service Name to Continue"},
        {"", "You Must Enter a New Service Name to Continue"},
    };
    for (const auto& [name, message] : names) {
        wizard.Type(IDC_NEW_NAME, name);
        EXPECT_EQ(wizard.Refusal(), message);
    }
    wizard.Type(IDC_NEW_NAME, "Files@Support");
    wizard.Next();
    EXPECT_EQ(wizard.Text(IDC_NEW_SERVER), "S2");
    EXPECT_EQ(wizard.Refusal(), "You Are Not an Administrator of this Server");
    EXPECT_FALSE(wizard.IsEnabled(kNextButton));
    EXPECT_TRUE(wizard.HasFocus(IDC_NEW_SERVER));
    wizard.Type(IDC_NEW_SERVER, "");
    EXPECT_EQ(wizard.Refusal(), "Please Select or Enter a Server Name");
}

TEST_F(FileWizard, CreatesOnTheServerThatItShowsAfterAnotherWasRefused)
{
    ASSERT_EQ(VevDeleteDvMember(lab::kAdministrator, "AdminList@S1@Servers"), VEV_OK);
    const Wizard wizard = AtServerPage();
    wizard.Type(IDC_NEW_SERVER, "S2");
    wizard.Next();
    wizard.Back();
    wizard.Type(IDC_NEW_SERVER, "S1");
    EXPECT_EQ(wizard.Refusal(), "You Are Not an Administrator of this Server");
    wizard.Type(IDC_NEW_SERVER, "S2");
    wizard.Next();

    // The group's server is S1.
    wizard.Back(2);
    wizard.Type(IDC_NEW_NAME, "Papers");
    wizard.Next(4);
    EXPECT_THAT(wizard.Lines(IDC_PROGRESS), Contains("Server Name: S2 on /disk1"));
    wizard.Next();
    EXPECT_EQ(OpenService("Papers@Sales@Acme").GetServerName(), "S2");
}

TEST_F(FileWizard, SaysWhatAServerCannotTellAndAsksAgain)
{
    const Wizard wizard = AtServerPage();
    // A last batch without programs.
    lab.ReplaceNext(kPrograms, "0002 0000 00000000 0000");
    EXPECT_EQ(wizard.Refusal(), "Server \"S1\" does not support file services");
    wizard.Type(IDC_NEW_SERVER, "S1");
    lab.FailNext(kServerConfiguration, VEV_DV_BUSY);
    EXPECT_THAT(wizard.Refusal(), HasSubstr("Unable to access drive list.\nThe directory is busy"));
    Await("Next to be withdrawn", [&] { return !wizard.IsEnabled(kNextButton); });
    wizard.Back();
    wizard.Next();
    EXPECT_EQ(wizard.Lines(IDC_NEW_DRIVE).size(), 2u);
}

TEST_F(FileWizard, TakesAPathAndAShareOnAnNtServer)
{
    lab.Command("agents.nt", "S2");
    const Wizard wizard = AtServerPage();
    wizard.Next(3);
    wizard.Check(IDC_START_AFTER);
    wizard.Back(3);
    wizard.Type(IDC_NEW_SERVER, "S2");
    wizard.Next();
    EXPECT_THAT(wizard.Lines(IDC_NEW_DRIVE), ElementsAre("C:\\"));
    const std::pair<std::string, const char*> paths[] = {{"", "Please Select a Destination Drive"},
                                                         {"Cdata", "Need to enter a drive letter"},
                                                         {"1:\\data", "Need to enter a drive letter"},
                                                         {"C:\\" + std::string(60, 'x'), "The text is too long"}};
    for (const auto& [path, message] : paths) {
        wizard.Type(IDC_NEW_DRIVE, path);
        EXPECT_EQ(wizard.Refusal(), message);
    }
    wizard.Click(IDC_BROWSE_DRIVE);
    const Window browser = Window::Await("Browse Directories");
    browser.Choose(IDC_DRIVES, "C:\\");
    browser.Type(IDC_PATH, browser.Text(IDC_PATH) + "data/sales");
    browser.CloseWith(IDOK);
    wizard.Next();
    wizard.Click(IDC_GROUP_SHARE);
    EXPECT_EQ(wizard.Refusal(), "A group share needs a share name.");
    wizard.Type(IDC_SHARE_NAME, "Offers");
    wizard.Next();

    EXPECT_FALSE(wizard.IsVisible(IDC_START_AFTER));
    EXPECT_THAT(wizard.Lines(IDC_PROGRESS), IsSupersetOf({"   Share Point: Offers", "   Path=C:\\data\\sales\\"}));
    wizard.Next();
    EXPECT_EQ(wizard.Lines(IDC_PROGRESS).back(), "Created Dirvale File Service");
    EXPECT_THAT(FieldsOf(kFiles), ElementsAre("-o", "C:\\data\\sales\\"));
}

TEST_F(FileWizard, OffersOnlyTheDrivesOfTheServerThatItAsked)
{
    constexpr lab::Target kServerAddress{15, 26};
    lab.Command("agents.nt", "S2");
    const Wizard wizard = AtServerPage();
    for (const uint32_t earlier : {0, 1, 2}) {
        wizard.Type(IDC_NEW_SERVER, "S2");
        wizard.Next();
        EXPECT_THAT(wizard.Lines(IDC_NEW_DRIVE), ElementsAre("C:\\"));
        wizard.Back();
        wizard.Type(IDC_NEW_SERVER, "S1");
        lab.FailNext(kServerAddress, VEV_DV_BUSY, {.skip = earlier});
        EXPECT_THAT(wizard.Refusal(), HasSubstr("busy")) << earlier;
        wizard.Type(IDC_NEW_SERVER, "S1");
        wizard.Next();
        EXPECT_THAT(wizard.Lines(IDC_NEW_DRIVE), Contains(HasSubstr("disk1"))) << earlier;
        wizard.Back();
    }
    wizard.CloseWith(IDCANCEL);
}

} // namespace
} // namespace test

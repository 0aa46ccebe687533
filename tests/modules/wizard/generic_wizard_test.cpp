// ZelSvc's wizard, whose pages come and go with the choices.
#include "modules/service/resource.h"
#include "modules/service/wizard/resource.h"
#include "tests/modules/wizard/wizard_test.h"

namespace test {
namespace {

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

constexpr char kNew[] = "New One@Sales@Acme";
constexpr lab::Target kPrograms{7, 5};
constexpr lab::Target kRevision{7, 39};
constexpr lab::Target kListNames{15, 6};

class GenericWizard : public WizardTest {
protected:
    GenericWizard() : WizardTest("ZelSvc") {}

    Wizard AtTypePage(const char* server = "S1")
    {
        const Wizard wizard = Start("New Service");
        wizard.Type(IDC_NEW_NAME, "New One");
        wizard.Next(2);
        wizard.Type(IDC_NEW_SERVER, server);
        wizard.Next();
        return wizard;
    }

    static void ChooseDownloads(const Wizard& wizard, UINT button, bool names, bool inclusions)
    {
        wizard.Click(button);
        const Window dialog = Window::Await("Modify Download Information");
        dialog.Check(IDC_DOWNLOAD_NAMES, names);
        dialog.Check(IDC_DOWNLOAD_INCLUSIONS, inclusions);
        dialog.CloseWith(IDOK);
    }
};

TEST_F(GenericWizard, ProposesTheAdministratorsGroupUnlessAnotherIsSelected)
{
    for (const char* selected : {"Dirvale Patterns", "Dirvale Servers", "Acme"}) {
        const Wizard wizard = Start("New Service", selected);
        wizard.Type(IDC_NEW_NAME, "New One");
        wizard.Next();
        wizard.Back();
        EXPECT_EQ(wizard.Text(IDC_NEW_NAME), kNew) << selected;
        wizard.CloseWith(IDCANCEL);
    }
}

TEST_F(GenericWizard, StoresTheConfigurationAndFinishesThoughTheStartFails)
{
    const Wizard wizard = AtTypePage();
    wizard.Choose(IDC_PROGRAMS, "LDAP service");
    wizard.Next();
    // Going back further removes the pages that followed, and the same choice must bring them again.
    wizard.Back(2);
    wizard.Next(3);
    wizard.Type(IDC_CONFIGURATION, "port=389\r\nlog=1");
    wizard.Next();
    wizard.Check(IDC_START_AFTER);
    lab.FailNext(kAdminCommand, VEV_DV_BUSY);
    wizard.Next();

    EXPECT_THAT(wizard.Lines(IDC_PROGRESS), Contains("Created Service Config"));
    EXPECT_EQ(wizard.Lines(IDC_PROGRESS).back(), ">>> Service failed to start <<<");
    EXPECT_FALSE(wizard.IsVisible(IDCANCEL));
    wizard.CloseWith(kFinishButton);
    EXPECT_EQ(OpenService(kNew).GetServiceConfig(), "port=389\r\nlog=1");
}

TEST_F(GenericWizard, ForgetsWhatWasChosenForAnotherProgram)
{
    const Wizard wizard = AtTypePage();
    wizard.Choose(IDC_PROGRAMS, "LDAP service");
    wizard.Next(2);
    wizard.Type(IDC_CONFIGURATION, "port=389");
    wizard.Next();
    wizard.Back(3);
    wizard.Choose(IDC_PROGRAMS, "Semaphore service");
    wizard.Next();
    EXPECT_THAT(wizard.Lines(IDC_PROGRESS), Contains("Server Name: S1 on "));
    wizard.Next();

    OpenService created(kNew);
    EXPECT_EQ(created.GetProgCat(), 8);
    EXPECT_THAT(created.Stored(700), IsEmpty());
}

TEST_F(GenericWizard, ChangesBetweenServerAndPcBased)
{
    for (const bool endsPcBased : {true, false}) {
        const Wizard wizard = AtTypePage("S2");
        wizard.Choose(IDC_PROGRAMS, "Mail service");
        wizard.Next(2);
        wizard.Back(4);
        wizard.Click(IDC_PC_BASED);
        wizard.Next();
        EXPECT_FALSE(wizard.IsVisible(IDC_START_AFTER));
        EXPECT_EQ(wizard.Lines(IDC_PROGRESS).back(), "PC-based Service");
        if (!endsPcBased) {
            wizard.Back();
            wizard.Click(IDC_SERVER_BASED);
            wizard.Next();
            wizard.Type(IDC_NEW_SERVER, "S2");
            wizard.Next(3);
        }
        wizard.Next();
        wizard.CloseWith(kFinishButton);

        OpenService created(kNew);
        EXPECT_EQ(created.GetProgCat(), endsPcBased ? 13 : 2);
        EXPECT_EQ(created.GetServerName(), endsPcBased ? "<PC-based>" : "S2");
        ASSERT_TRUE(created.RemoveDirvaleService(kNew));
    }
}

TEST_F(GenericWizard, CreatesASatelliteWithItsSources)
{
    const Wizard wizard = AtTypePage("S2");
    wizard.Choose(IDC_PROGRAMS, "Directory assistance");
    wizard.Next(2);
    lab.FailNext(kListNames, VEV_DV_BUSY);
    EXPECT_THAT(wizard.Refusal(), StartsWith("The list of servers could not be read"));
    wizard.Back();
    wizard.Next();
    EXPECT_THAT(wizard.Refusal(), StartsWith("Need to specify download servers"));

    wizard.Choose(IDC_ALL_SERVERS, "S2");
    ChooseDownloads(wizard, IDC_ADD_SOURCE, true, true);
    EXPECT_EQ(AnswerMessageBox(), "A satellite service cannot download Dirvale names from itself");
    wizard.Choose(IDC_ALL_SERVERS, "S2");
    wizard.Click(IDC_ADD_SOURCE);
    EXPECT_EQ(AnswerMessageBox(), "You are not allowed to add the same server more than once");
    wizard.Choose(IDC_ALL_SERVERS, "S1");
    ChooseDownloads(wizard, IDC_ADD_SOURCE, false, true);
    ChooseDownloads(wizard, IDC_MODIFY_SOURCE, true, false);
    wizard.SelectRow(IDC_SOURCES, "S2");
    EXPECT_THAT(wizard.Rows(IDC_SOURCES), ElementsAre(Texts{"S2", "Off", "On"}, Texts{"S1", "On", "Off"}));
    wizard.Screenshot("service_wizard_downloads");
    wizard.Click(IDC_REMOVE_SOURCE);
    // Without the server's revision, the configuration would go where only older servers look.
    lab.FailNext(kRevision, VEV_DV_BUSY, lab::kAlways);
    wizard.Next(2);
    EXPECT_EQ(wizard.Lines(IDC_PROGRESS).back(), "The directory is busy");
    lab.ClearFaults();
    wizard.Next();
    EXPECT_EQ(wizard.Lines(IDC_PROGRESS).back(), "Created Dvda Configuration");

    OpenService created(kNew);
    EXPECT_EQ(created.Stored(750), "M=@@@!");
    ASSERT_EQ(created.ControlArReader(), VEV_OK);
    Texts sources;
    for (size_t index = 0; index < created.GetInfoCount(); ++index) {
        if (const modules::InfoEntry* entry = created.GetInfoEntry(index))
            sources.push_back(entry->name + std::to_string(static_cast<int>(entry->kind)));
    }
    EXPECT_THAT(sources, ElementsAre("S10"));
}

TEST_F(GenericWizard, CreatesAMasterOnAnOldServer)
{
    lab.SetRevision("S1", 50000);
    const Wizard wizard = AtTypePage();
    wizard.Choose(IDC_PROGRAMS, "Directory assistance");
    wizard.Next(2);
    wizard.Click(IDC_MASTER);
    lab.FailNext({15, 1}, VEV_DV_BUSY);
    wizard.Next(2);
    EXPECT_EQ(wizard.Lines(IDC_PROGRESS).back(), "The directory is busy");
    EXPECT_FALSE(wizard.IsEnabled(kBackButton));
    wizard.Next();
    EXPECT_EQ(wizard.Lines(IDC_PROGRESS).back(), "Created Dvda Configuration");
    char text[1024] = {};
    ASSERT_EQ(VevGetDvAssocRecord(701, kNew, VEV_CLASS_SERVICE, nullptr, nullptr, text, sizeof text), VEV_OK);
    EXPECT_THAT(text, StartsWith("M=@@@@\nT0=0100\n"));
}

TEST_F(GenericWizard, SuitsTheDrivePageToAnNtServer)
{
    lab.Command("agents.nt", "S1");
    const Wizard wizard = AtTypePage();
    wizard.Choose(IDC_PROGRAMS, "Print service");
    wizard.Next();
    EXPECT_THAT(wizard.Lines(IDC_PROGRESS), Contains("Server Name: S1 on "));
    wizard.Back();
    wizard.Choose(IDC_PROGRAMS, "File service");
    wizard.Next(2);
    EXPECT_THAT(wizard.Lines(IDC_PROGRESS), Contains("Server Name: S1 on C:\\"));
}

TEST_F(GenericWizard, RefusesAProgramOfTheServersOwn)
{
    // One program "x", described as "y", of category 20.
    lab.ReplaceNext(kPrograms, "0002 0000 00000000 0001 0001 7800 0001 7900 0014 0001 0000");
    const Wizard wizard = AtTypePage();
    EXPECT_EQ(wizard.Refusal(), "Can Not Create a Service of this Type");
}

} // namespace
} // namespace test

// The organization module, whose wizard creates a first group.
#include "modules/organization/resource.h"
#include "tests/modules/object_module_test.h"

namespace test {
namespace {

class OrganizationModule : public ObjectModuleTest {
protected:
    OrganizationModule() : ObjectModuleTest("ZELORG") {}

    Window OpenWizard()
    {
        host.Show("ShowWizard", "");
        return Window::Await("New Organization");
    }
};

TEST_F(OrganizationModule, TheWizardCreatesOnlyAnOrganizationThatIsNew)
{
    const Window wizard = OpenWizard();
    // The rows follow the order in which the wizard makes its checks: each complaint is expected
    // first, and its correction then leads to the next one. The last row replaces Acme, which
    // exists, with NewCo.
    const std::tuple<const char*, UINT, const char*> steps[] = {
        {"You Must Enter an Organization Name", IDC_ORGANIZATION_NAME, "Acme"},
        {"You Must Enter a First Group", IDC_FIRST_GROUP, "HQ"},
        {"You Must Select or Enter a Server Name", IDC_SERVER, "S1"},
        {"Organization Acme already exists.", IDC_ORGANIZATION_NAME, "NewCo"},
    };
    for (const auto& [complaint, id, correction] : steps) {
        EXPECT_EQ(Refusal(wizard, kFinishButton), complaint);
        wizard.Type(id, correction);
    }
    wizard.Screenshot("organization wizard");
    // Success is reported in a message box too, so the same helper reads it before the wizard
    // closes.
    EXPECT_EQ(Refusal(wizard, kFinishButton), "HQ@NewCo has been successfully created.");
    wizard.AwaitClosed();
    // The attempt with Acme had HQ filled in as well, and its refusal must not leave that group
    // behind in the existing organization.
    EXPECT_FALSE(Container("HQ@Acme").ObjectExists());

    EXPECT_EQ(Run("DeleteDirvaleItem", "NewCo", [] { EXPECT_EQ(AnswerMessageBox(), "Not an administrator."); }), FALSE);
}

TEST_F(OrganizationModule, TheWizardSucceedsAtTheSecondTry)
{
    FailEachProcedure([this](const Act& act) {
        const Window wizard = OpenWizard();
        wizard.Type(IDC_ORGANIZATION_NAME, "NewCo");
        wizard.Type(IDC_FIRST_GROUP, "HQ");
        wizard.Type(IDC_SERVER, "S1");
        // Only the pressing of Finish runs inside act; the wizard is opened and filled in
        // beforehand.
        act([&] { PressUntilClosed(wizard, kFinishButton); });
        EXPECT_TRUE(List("AdminList@HQ@NewCo").IsAMember(lab::kAdministrator, false));
    });
}

} // namespace
} // namespace test

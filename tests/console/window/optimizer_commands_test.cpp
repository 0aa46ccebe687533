// Audit and Optimize, from the console's tree to the directory.
#include "console/optimizer/resource.h"
#include "orvex/directory.h"
#include "tests/console/running_console.h"

namespace console {
namespace {

class OptimizerCommands : public RunningConsole {
protected:
    /// Returns the number of orphaned nicknames that the run found.
    std::string Process(const Texts& path, UINT command, const std::string& target)
    {
        frame.SelectNode(IDC_TREE_PANE, path);
        frame.Focus(IDC_TREE_PANE);
        frame.Command(command);
        const auto dialog = test::Window::Await("Processing " + target);
        test::Await("the workers", [&] { return dialog.IsEnabled(IDC_REPORT); });
        EXPECT_FALSE(IsWindowEnabled(frame.Handle()));
        const std::string orphans = dialog.Text(IDC_ORPHANED_NICKNAMES);
        dialog.CloseWith(IDCANCEL);
        return orphans;
    }
};

TEST_F(OptimizerCommands, OnlyOptimizeRepairs)
{
    ASSERT_EQ(VevDeleteDvUser("Olivia Hart@Sales@Acme"), VEV_OK);
    Start();
    frame.ExpandNode(IDC_TREE_PANE, kAcme);
    EXPECT_EQ(Process(kSales, ID_AUDIT, "*@Sales@Acme"), "1");
    EXPECT_EQ(Process(kAcme, ID_OPTIMIZE, "*@*@Acme"), "1");
    EXPECT_EQ(Process(kSales, ID_AUDIT, "*@Sales@Acme"), "0");
}

} // namespace
} // namespace console

#include "console/browse/resource.h"
#include "console/plugin/settings.h"
#include "modules/framework/dirvale_browser.h"
#include "tests/support/lab_test.h"
#include "tests/support/staged_files.h"
#include "tests/support/window_driver.h"

namespace test {
namespace {

using DirvaleBrowser = AdminTest;

constexpr char kLibrary[] = "C:\\Orvex\\DVBROWSE.dll";

struct Browsing {
    explicit Browsing(const char* title)
        : run([this, title] {
              browser.SetTitle(title);
              result = browser.BrowseSingle();
          })
    {
    }

    modules::CDirvaleBrowser browser;
    int result = 0;
    Background run;
};

TEST_F(DirvaleBrowser, ServesSeveralSheetsFromTheInstalledLibraryOnly)
{
    const auto settings = base::RegistryKey::Create(HKEY_LOCAL_MACHINE, console::kBrowserKey);
    settings.DeleteValue("Path");
    PlaceCopy(kLibrary, "C:\\Planted\\DvBrowse.Dll");
    ASSERT_TRUE(SetCurrentDirectoryA("C:\\Planted"));
    EXPECT_EQ(modules::CDirvaleBrowser().BrowseSingle(), modules::kBrowserUnavailable);

    settings.WriteString("Path", kLibrary);
    Browsing first("First choice");
    const Window dialog = Window::Await("First choice");
    Browsing second("Second choice");
    Window::Await("Second choice").CloseWith(IDCANCEL);
    second.run.Join();
    EXPECT_EQ(second.result, IDCANCEL);

    Await("the names", [&] { return !dialog.Lines(IDC_RESULTS).empty(); });
    dialog.Choose(IDC_RESULTS, "Ann@Sales@Acme");
    dialog.CloseWith(IDOK);
    first.run.Join();
    EXPECT_EQ(first.result, IDOK);
    EXPECT_EQ(first.browser.SelectedName(), "Ann@Sales@Acme");
}

} // namespace
} // namespace test

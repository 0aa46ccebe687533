// The Windows 95 client shares binaries with that of Windows NT, which were linked against other builds of its
// libraries. Here they meet the ones that they are delivered with. This program links none of them.
#include "lab/hosts/shell/shell_host.h"
#include "platform/base/library.h"
#include "platform/base/registry.h"
#include "platform/base/strings.h"
#include "tests/support/lab_test.h"
#include "tests/support/program_output.h"
#include "tests/support/window_driver.h"

#include <winnetwk.h>

#include <filesystem>

namespace test {
namespace {

constexpr char kHome[] = "C:\\Orvex95";

class Client95 : public AdminTest {
protected:
    Client95()
    {
        // The other client is on the path.
        SetDllDirectoryA(kHome);
        base::RegistryKey::Create(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar").WriteString("Home", kHome);
    }

    const appfw::OleApartment apartment;
};

/// Wine starts a program whose imports are missing, where Windows refuses.
void ExpectImportsToBeDelivered(const std::string& path)
{
    const base::Library binary(LoadLibraryExA(path.c_str(), nullptr, DONT_RESOLVE_DLL_REFERENCES));
    ASSERT_TRUE(binary);
    const auto image = reinterpret_cast<const char*>(binary.Get());
    const auto headers =
        reinterpret_cast<const IMAGE_NT_HEADERS*>(image + reinterpret_cast<const IMAGE_DOS_HEADER*>(image)->e_lfanew);
    const DWORD imports = headers->OptionalHeader.DataDirectory[IMAGE_DIRECTORY_ENTRY_IMPORT].VirtualAddress;
    for (auto from = reinterpret_cast<const IMAGE_IMPORT_DESCRIPTOR*>(image + imports); imports && from->Name; ++from) {
        const char* file = image + from->Name;
        if (!base::FileExists(base::JoinPath("C:\\Orvex", file)))
            continue;
        const base::Library library(LoadLibraryA(base::JoinPath(kHome, file).c_str()));
        ASSERT_TRUE(library) << file;
        for (auto entry = reinterpret_cast<const DWORD*>(image + from->OriginalFirstThunk); *entry; ++entry) {
            const bool isNumber = IMAGE_SNAP_BY_ORDINAL32(*entry);
            const char* name = isNumber ? MAKEINTRESOURCEA(*entry) : image + *entry + sizeof(WORD);
            EXPECT_TRUE(GetProcAddress(library.Get(), name)) << file << ' ' << (isNumber ? "by number" : name);
        }
    }
}

TEST_F(Client95, HoldsAllThatItsBinariesImport)
{
    for (const auto& entry : std::filesystem::recursive_directory_iterator(kHome)) {
        if (entry.path().extension() == ".dll" || entry.path().extension() == ".exe") {
            SCOPED_TRACE(entry.path().string());
            ExpectImportsToBeDelivered(entry.path().string());
        }
    }
}

TEST_F(Client95, ExtendsTheShell)
{
    const auto queue = lab::NetResourceBytes(RESOURCEDISPLAYTYPE_SHARE, "\\\\Dirvale\\Laser@Sales@Acme");
    {
        const Background shell([&] { lab::ShowPages("Queue", lab::CollectPages(lab::SelectNetResource(queue))); });
        const auto sheet = Window::Await("Queue Properties");
        EXPECT_EQ(base::FolderOf(base::ModulePath(GetModuleHandleA("ORXPSH.dll"))), kHome);
        sheet.CloseWith(IDOK);
    }
    const Background shell([] {
        CMINVOKECOMMANDINFO command{.cbSize = sizeof command};
        lab::MenuHandlerFor({})->InvokeCommand(&command);
    });
    Window::Await("Search Patterns").Close();
}

TEST_F(Client95, ServesAScript)
{
    ASSERT_EQ(RunningProgram("C:\\windows\\system32\\regsvr32.exe", "regsvr32 /s C:\\Orvex95\\ORXOLE.dll").ExitCode(),
              0u);
    EXPECT_THAT(OutputOf("cscript //nologo C:\\Lab\\users.vbs"),
                testing::EndsWith("Erased Robin Example@Sales@Acme\n"));
}

} // namespace
} // namespace test

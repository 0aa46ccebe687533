// Printing, on a PostScript printer whose port is a file.
#include "platform/base/registry.h"
#include "tests/attredit/window/running_editor.h"

#include <winspool.h>

namespace attredit {
namespace {

// The printable area is 576 by 720 points, so at 300 dots per inch a page takes 2,400 by 3,000
// dots. This height decides how many rows of a dump fit, and with it the page counts below.
constexpr char kPrinterDescription[] = R"(
*NickName: "Paper"
*DefaultResolution: 300dpi
*DefaultPageSize: Letter
*PageSize Letter: ""
*ImageableArea Letter: "18 36 594 756"
*PaperDimension Letter: "612 792"
*Font Courier: Standard "1" Standard ROM
)";

// Takes the port by value, since the Windows structure wants a writable string. A failed assertion
// leaves just this function, so the caller has to check for it.
void AddDefaultPrinter(std::string port)
{
    // The lab's print router knows only the network's queues.
    base::RegistryKey::Create(HKEY_CURRENT_USER, "Software\\Wine\\DllOverrides").WriteString("localspl", "builtin");

    char name[] = "Paper", driver[] = "wineps.drv", processor[] = "WinPrint", raw[] = "RAW";
    std::string description = base::JoinPath(base::TempFolder(), "paper.ppd");
    base::WriteWholeFile(description, kPrinterDescription);
    DRIVER_INFO_2A files{
        .cVersion = 3, .pName = name, .pDriverPath = driver, .pDataFile = description.data(), .pConfigFile = driver};
    ASSERT_TRUE(
        AddPrinterDriverExA(nullptr, 2, reinterpret_cast<BYTE*>(&files), APD_COPY_NEW_FILES | APD_COPY_FROM_DIRECTORY))
        << GetLastError();
    PRINTER_INFO_2A printer{.pPrinterName = name,
                            .pPortName = port.data(),
                            .pDriverName = name,
                            .pPrintProcessor = processor,
                            .pDatatype = raw};
    // AddPrinter returns a null handle on failure, and ClosePrinter then fails as well, so one
    // assertion covers both calls.
    ASSERT_TRUE(ClosePrinter(AddPrinterA(nullptr, 2, reinterpret_cast<BYTE*>(&printer)))) << GetLastError();
    ASSERT_TRUE(SetDefaultPrinterA(name));
}

TEST_F(Editor, ADumpIsPrintedOnAsManyPagesAsItFills)
{
    const std::string output = PathOf("dump.ps");
    ASSERT_NO_FATAL_FAILURE(AddDefaultPrinter(output));
    // 1,600 bytes give a dump that is too long for one page and ends on the second.
    Store({kRaw, std::string(100 * 16, 'x')});
    Start("");
    frame.Command(ID_PRINT);
    Window::Await("Print").CloseWith(IDOK);
    // A missing file reads as empty text, so it fails the match instead of throwing.
    EXPECT_THAT(base::ReadWholeFile(output).value_or(""), HasSubstr("%%Pages: 2"));

    constexpr UINT kPrintToFile = 0x410;
    constexpr UINT kFileName = 1148;
    const std::string file = PathOf("other.prn");
    frame.Command(ID_PRINT);
    const auto dialog = Window::Await("Print");
    // The chosen file takes the place of the printer's port for this job, and the result must have
    // as many pages as before.
    dialog.Check(kPrintToFile);
    dialog.CloseWith(IDOK);
    const auto chooser = Window::Await("Print to File");
    chooser.Focus(kFileName);
    SendMessageA(chooser.Item(kFileName).Handle(), WM_SETTEXT, 0, reinterpret_cast<LPARAM>(file.c_str()));
    chooser.CloseWith(IDOK);
    EXPECT_THAT(base::ReadWholeFile(file).value_or(""), HasSubstr("%%Pages: 2"));
}

} // namespace
} // namespace attredit

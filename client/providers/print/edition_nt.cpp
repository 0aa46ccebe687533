#include "client/printcapture/document_name.h"
#include "client/providers/names/unc_name.h"
#include "client/providers/print/browsing_nt.h"
#include "client/providers/print/edition.h"
#include "client/providers/print/job_settings.h"
#include "client/providers/print/printer.h"
#include "client/providers/print/resources/resource_ids.h"
#include "orvex/client_common.h"
#include "platform/base/profile_file.h"

#include <algorithm>

namespace spooler {
namespace {

// Each section has an entry for each queue.
constexpr char kSettingsFile[] = "ORVEX.INI";
constexpr char kCopiesSection[] = "JobCopies";
constexpr char kFormatSection[] = "JobFormat";
constexpr char kBannerSection[] = "JobBanner";

constexpr char kStandardFormat[] = "Standard";

HANDLE WINAPI RefuseNewPrinter(wchar_t*, DWORD, BYTE*)
{
    SetLastError(ERROR_INVALID_NAME);
    return nullptr;
}

/// A queue is not Windows' to delete, and the spooler goes on to close the handle.
BOOL WINAPI ForgetPrinter(HANDLE handle)
{
    return PrinterEntry(handle, [](Printer&) { return ERROR_SUCCESS; });
}

/// The service announces no changes; the pause keeps the spooler from asking without end.
DWORD WINAPI AwaitChange(HANDLE handle, DWORD)
{
    constexpr DWORD kPause = 1000;
    if (PrinterEntry(handle, [](Printer&) { return ERROR_SUCCESS; }))
        Sleep(kPause);
    return 0;
}

} // namespace

const Edition kEdition{.isWide = true,
                       .tableSize = 220,
                       .printerSize = {400, 1752},
                       .jobSize = {0, 0},
                       .addJobSize = 528,
                       .writesOnePiece = false,
                       .hasDeviceMode = true,
                       .sweepMilliseconds = 600'000};

HMODULE LoadResources()
{
    return LoadResourceLibrary(kResourceLibrary);
}

void AddOwnEntries(PRINTPROVIDOR& table)
{
    table.fpAddPrinter = RefuseNewPrinter;
    table.fpDeletePrinter = ForgetPrinter;
    table.fpEnumPrinters = BrowsePrinters;
    table.fpWaitForPrinterChange = AwaitChange;
    table.fpEnumPorts = ListPorts;
}

std::optional<PrinterName> ParsePrinterName(const std::string& name)
{
    return PrinterName{std::string(provider::WithoutUncKey(name)), name};
}

std::string PrinterComment()
{
    return "Tolmar Printer";
}

VEV_PRINT_JOB_INFO JobSettings(const std::string&, const std::string& queue, std::string_view document)
{
    if (document.starts_with(capture::kSettingsPrefix)) {
        document.remove_prefix(capture::kSettingsPrefix.size());
        // The last one, because a banner is often a file's path.
        const size_t split = document.rfind('\\');
        return PlainJob(document.substr(0, split),
                        split == document.npos ? kStandardFormat : document.substr(split + 1));
    }
    const base::ProfileFile file(kSettingsFile);
    VEV_PRINT_JOB_INFO job = PlainJob(file.Text(kBannerSection, queue, Text(IDS_DEFAULT_BANNER).c_str()),
                                      file.Text(kFormatSection, queue, kStandardFormat));
    job.copies = std::clamp(file.Number(kCopiesSection, queue, 1), 1, UINT16_MAX);
    return job;
}

void OnSessionStarted(const std::string& queue)
{
    const base::ProfileFile file(kSettingsFile);
    if (file.Number(kCopiesSection, queue, 0) != 0)
        return;
    file.Write(kCopiesSection, queue, "1");
    // What an administrator has entered beforehand stays.
    file.Write(kFormatSection, queue, file.Text(kFormatSection, queue, kStandardFormat));
    file.Write(kBannerSection, queue, file.Text(kBannerSection, queue, Text(IDS_DEFAULT_BANNER).c_str()));
}

void OnSessionsEnded() {}

} // namespace spooler

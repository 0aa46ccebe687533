#include "client/providers/names/unc_name.h"
#include "client/providers/print/edition.h"
#include "client/providers/print/job_settings.h"
#include "client/providers/print/library.h"
#include "client/providers/print/resources/resource_ids.h"
#include "orvex/client_common.h"
#include "orvex/mappings.h"
#include "platform/base/files.h"
#include "platform/base/late_call.h"
#include "platform/base/registry.h"

#include <cstdlib>
#include <ctime>

namespace spooler {
namespace {

BOOL WINAPI BrowseNothing(DWORD flags, wchar_t* name, DWORD, BYTE*, DWORD, DWORD* needed, DWORD* returned)
{
    *needed = *returned = 0;
    if (!name || flags & (PRINTER_ENUM_DEFAULT | PRINTER_ENUM_REMOTE | PRINTER_ENUM_NETWORK))
        SetLastError(ERROR_INVALID_NAME);
    return FALSE;
}

/// What the printer's property sheet has stored for the Windows printer on a port.
base::RegistryKey StoredSettings(const std::string& port)
{
    const auto printers =
        base::RegistryKey::Open(HKEY_LOCAL_MACHINE, "System\\CurrentControlSet\\control\\Print\\Printers");
    for (const std::string& name : printers.SubkeyNames()) {
        const auto printer = base::RegistryKey::Open(printers.Get(), name);
        const auto location = printer.ReadString("Location");
        if (location && (*location == kNetworkName || printer.ReadString("Description")) &&
            base::EqualsNoCase(printer.ReadString("Port").value_or(""), port))
            return base::RegistryKey::Open(printer.Get(), "Tolmar");
    }
    return {};
}

/// When the clock next shows "HOURS:MINUTES"; 0, which is at once, for any other text.
VEV_TIME_T NextOccurrence(const std::string& clock)
{
    constexpr int kMinutesPerDay = 24 * 60;
    const size_t colon = clock.find(':');
    if (colon == clock.npos)
        return 0;
    SYSTEMTIME now;
    GetLocalTime(&now);
    const int64_t ahead =
        (int64_t{std::atoi(clock.c_str())} - now.wHour) * 60 + std::atoi(clock.c_str() + colon + 1) - now.wMinute;
    return std::time(nullptr) + (ahead % kMinutesPerDay + kMinutesPerDay) % kMinutesPerDay * 60;
}

} // namespace

const Edition kEdition{.isWide = false,
                       .tableSize = 200,
                       .printerSize = {208, 964},
                       .jobSize = {156, 196},
                       .addJobSize = 268,
                       .writesOnePiece = true,
                       .hasDeviceMode = false,
                       .sweepMilliseconds = 0};

HMODULE LoadResources()
{
    const base::LateCall<decltype(GetOrvexResourcePath)> getFolder(VEV_COMMON_LIBRARY, "GetOrvexResourcePath");
    char folder[MAX_PATH];
    DWORD size = sizeof folder;
    if (!getFolder || !getFolder(folder, &size))
        return nullptr;
    return LoadLibraryA(base::JoinPath(folder, kResourceLibrary).c_str());
}

void AddOwnEntries(PRINTPROVIDOR& table)
{
    table.fpEnumPrinters = BrowseNothing;
}

std::optional<PrinterName> ParsePrinterName(const std::string& name)
{
    std::string queue = name;
    if (name.starts_with(provider::kUncPrefix)) {
        queue = provider::WithoutUncKey(name);
    } else if (name.find(':') != name.npos || base::StartsWithNoCase(name, "LPT")) {
        char captured[VEV_NAME_SIZE];
        if (VevGetPrinterMapping(name.c_str(), captured) != VEV_OK)
            return std::nullopt;
        queue = captured;
    }
    return PrinterName{queue, queue};
}

std::string PrinterComment()
{
    return Text(IDS_PRINTER_COMMENT);
}

VEV_PRINT_JOB_INFO JobSettings(const std::string& printer, const std::string&, std::string_view)
{
    const base::RegistryKey stored = StoredSettings(printer);
    VEV_PRINT_JOB_INFO job = PlainJob(stored.ReadString("BannerTitle").value_or(Text(IDS_DEFAULT_BANNER)),
                                      stored.ReadString("PaperFormat").value_or(Text(IDS_DEFAULT_FORMAT)));
    job.banner = stored.ReadDword("PrintBanner").value_or(TRUE) != 0;
    if (const auto recipient = stored.ReadString("AltRecipient"); recipient && !recipient->empty())
        base::CopyText(job.userName, *recipient);
    if (!stored.ReadDword("PrintImmediate").value_or(TRUE))
        job.startTime = NextOccurrence(stored.ReadString("PrintTime").value_or(""));
    job.deleteSeconds = stored.ReadDword("DelQTime").value_or(job.deleteSeconds);
    job.statusMessages = stored.ReadDword("StatusMsg").value_or(FALSE) != 0;
    return job;
}

void OnSessionStarted(const std::string&) {}

void OnSessionsEnded()
{
    VevPrintDone();
}

} // namespace spooler

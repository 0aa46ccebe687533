// Opening, describing and controlling a queue.
#include "client/providers/print/edition.h"
#include "client/providers/print/entries.h"
#include "client/providers/print/printer.h"
#include "client/providers/print/records.h"
#include "client/providers/print/resources/resource_ids.h"
#include "client/providers/print/service_calls.h"
#include "lib/wire/outcome.h"
#include "orvex/print_queues.h"

namespace spooler {
namespace {

// The defaults are ignored. The handle is stored before it is tested, so a caller whose name
// OpenHandle refuses finds null there, along with ERROR_INVALID_NAME, by which a print provider
// tells that a name is not its own.
BOOL WINAPI Open(wchar_t* name, HANDLE* handle, PRINTER_DEFAULTSW*)
{
    return Entry([&] {
        *handle = OpenHandle(ReadText(name));
        return *handle ? ERROR_SUCCESS : ERROR_INVALID_NAME;
    });
}

/// Lists them all first: a cursor may be a position, which each deletion would shift.
VEV_STATUS Purge(const Queue& queue)
{
    std::vector<ListedJob> jobs;
    // Nothing has been cancelled at this point, so a failed listing leaves the queue as it was.
    if (const VEV_STATUS status = ListJobs(queue, jobs))
        return status;
    // Keeps the latest real failure while the loop goes on: if the second of three jobs is denied,
    // the other two are still cancelled and the denial is returned. A success does not reset it,
    // so two outages end the loop even with a success between them.
    VEV_STATUS failure = VEV_OK;
    for (const ListedJob& job : jobs) {
        const VEV_STATUS status = ControlJob(queue, job.number, JOB_CONTROL_CANCEL);
        // One request may get lost, but a silent service would be silent for minutes about each of them.
        if (wire::IsOutage(status) && wire::IsOutage(failure))
            return status;
        // One that has been printed meanwhile is gone too.
        if (status != VEV_OK && status != VEV_PRINT_NO_SUCH_JOB)
            failure = status;
    }
    return failure;
}

VEV_STATUS ControlQueue(Queue& queue, DWORD command)
{
    // Control lets 0 through for level 0 alone. It succeeds without starting a session.
    if (command == 0)
        return VEV_OK;
    // Listing, cancelling, pausing and resuming all work on the open session, so this must come
    // first.
    if (const VEV_STATUS status = queue.Use())
        return status;
    if (command == PRINTER_CONTROL_PURGE)
        return Purge(queue);
    // Control has refused all commands above PRINTER_CONTROL_PURGE, so what is left here is pause
    // or resume. Another caller would have to keep to that range, since whatever is not a pause
    // enables printing.
    return command == PRINTER_CONTROL_PAUSE ? VevDisablePrinting(&queue.session) : VevEnablePrinting(&queue.session);
}

/// Without a command, every level but 0 asks for other settings of the printer, and a queue has none.
BOOL WINAPI Control(HANDLE handle, DWORD level, BYTE*, DWORD command)
{
    return PrinterEntry(handle, [&](Printer& printer) -> DWORD {
        // The commands are 1 to pause, 2 to resume and 3 to purge, so 4, which sets a status, is
        // refused. With a command the level does not matter: level 2 with command 1 still pauses.
        if (command > PRINTER_CONTROL_PURGE || (command == 0 && level != 0))
            return ERROR_CALL_NOT_IMPLEMENTED;
        return ErrorFor(ControlQueue(printer.queue, command));
    });
}

DEVMODEW DeviceMode()
{
    DEVMODEW mode{.dmDeviceName = L"OPS:",
                  .dmSize = sizeof mode,
                  .dmColor = DMCOLOR_MONOCHROME,
                  .dmTTOption = DMTT_BITMAP,
                  .dmCollate = DMCOLLATE_TRUE,
                  .dmFormName = L"Standard"};
    // These two lie in an unnamed struct inside DEVMODEW, which the designated initializers above
    // cannot reach.
    mode.dmCopies = 1;
    mode.dmPrintQuality = DMRES_HIGH;
    return mode;
}

void AddPrinterDetails(Records& records, const std::string& queue)
{
    using Info = PRINTER_INFO_2A;
    // Unused texts are given as "" and not left out, so that their pointers lead to an empty text;
    // a field that is not named here stays zero. Add encodes its own copy of each text, so
    // temporaries will do.
    records.Add(Info{}, {{&Info::pServerName, "ORVEX"},
                         {&Info::pPrinterName, queue},
                         {&Info::pShareName, queue},
                         {&Info::pPortName, queue},
                         {&Info::pComment, Text(IDS_PRINTER_COMMENT)},
                         {&Info::pLocation, kNetworkName},
                         {&Info::pSepFile, ""},
                         {&Info::pPrintProcessor, ""},
                         {&Info::pDatatype, ""},
                         {&Info::pParameters, ""}});
    // This must follow Add, because Attach finds the pointer by counting back from the end of the
    // records.
    if (kEdition.hasDeviceMode)
        records.Attach(&Info::pDevMode, DeviceMode());
}

BOOL WINAPI Describe(HANDLE handle, DWORD level, BYTE* buffer, DWORD size, DWORD* needed)
{
    // Answers from the name and fixed texts alone, so describing a queue needs no session and no
    // call to its service.
    const auto describe = [&](Printer& printer) -> DWORD {
        Records records;
        if (level == 1)
            AddPrinterSummary(records, PRINTER_ENUM_ICON8, printer.queue.name, PrinterComment());
        else if (level == 2)
            AddPrinterDetails(records, printer.queue.name);
        else
            return ERROR_BAD_NETPATH;
        // The level is 1 or 2 here, so the index is 0 or 1.
        return records.Deliver(buffer, size, kEdition.printerSize[level - 1], needed);
    };
    return PrinterEntry(handle, describe, ERROR_BAD_NETPATH);
}

} // namespace

void AddPrinterEntries(PRINTPROVIDOR& table)
{
    // MakeTable puts no declining stub into these three slots, so they depend on being set here.
    table.fpOpenPrinter = Open;
    table.fpSetPrinter = Control;
    table.fpGetPrinter = Describe;
}

} // namespace spooler

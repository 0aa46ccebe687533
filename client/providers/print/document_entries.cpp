// Printing a document, from its start to the closing of its handle.
#include "client/providers/print/edition.h"
#include "client/providers/print/entries.h"
#include "client/providers/print/printer.h"
#include "client/providers/print/records.h"
#include "client/providers/print/resources/resource_ids.h"
#include "orvex/messages.h"
#include "platform/base/strings.h"

namespace spooler {
namespace {

VEV_STATUS StartJob(Printer& printer, std::string_view documentName)
{
    return printer.document.Start(JobSettings(printer.name, printer.queue.name, documentName));
}

DWORD WINAPI StartDocument(HANDLE handle, DWORD, BYTE* information)
{
    DWORD number = 0;
    PrinterEntry(handle, [&](Printer& printer) -> DWORD {
        if (printer.document.IsOpen())
            return ERROR_INVALID_PRINTER_STATE;
        // The name comes first at every level.
        const auto* document = reinterpret_cast<const DOC_INFO_1A*>(information);
        const VEV_STATUS status = StartJob(printer, ReadText(document ? document->pDocName : nullptr));
        number = printer.document.Number();
        return status == VEV_PRINT_ACCESS_DENIED ? ERROR_ACCESS_DENIED : ErrorFor(status);
    });
    return number;
}

BOOL WINAPI StartPage(HANDLE handle)
{
    return PrinterEntry(
        handle, [](Printer& printer) { return ErrorFor(printer.document.IsOpen() ? VEV_OK : StartJob(printer, "")); });
}

BOOL WINAPI Write(HANDLE handle, void* data, DWORD length, DWORD* written)
{
    *written = 0;
    return PrinterEntry(handle, [&](Printer& printer) {
        return ErrorFor(printer.document.Write({static_cast<const uint8_t*>(data), length}, *written));
    });
}

/// Ends the job in progress, if there is one. `notice` receives what to tell the user.
DWORD EndJob(Printer& printer, std::string& notice)
{
    if (!printer.document.IsOpen())
        return ERROR_SUCCESS;
    uint32_t number = 0;
    const VEV_STATUS status = printer.document.End(number);
    const char* queue = printer.queue.name.c_str();
    notice = status == VEV_OK
                 ? base::Format(Text(IDS_DOCUMENT_QUEUED).c_str(), number, queue)
                 : base::Format(Text(number ? IDS_DOCUMENT_UNKNOWN : IDS_DOCUMENT_FAILED).c_str(), queue, status);
    return ErrorFor(status);
}

/// Not under the lock, since a receiver may take its time.
void Tell(const std::string& notice)
{
    const DWORD error = GetLastError();
    if (!notice.empty())
        VevSendLocalMsg(notice.c_str());
    SetLastError(error);
}

BOOL WINAPI EndDocument(HANDLE handle)
{
    std::string notice;
    const BOOL queued = PrinterEntry(handle, [&](Printer& printer) { return EndJob(printer, notice); });
    Tell(notice);
    return queued;
}

BOOL WINAPI Close(HANDLE handle)
{
    std::string notice;
    const BOOL nothingLost = PrinterEntry(handle, [&](Printer& printer) {
        const DWORD error = EndJob(printer, notice);
        ForgetHandle(handle);
        return error;
    });
    if (!nothingLost)
        Tell(notice);
    return nothingLost;
}

/// There is no spool file to write: the data goes straight to the service.
BOOL WINAPI DescribeSpoolFile(HANDLE handle, DWORD, BYTE* buffer, DWORD size, DWORD* needed)
{
    return PrinterEntry(handle, [&](Printer& printer) {
        Records records;
        records.Add(ADDJOB_INFO_1A{.JobId = printer.document.Number()}, {{&ADDJOB_INFO_1A::Path, ""}});
        return records.Deliver(buffer, size, kEdition.addJobSize, needed);
    });
}

BOOL WINAPI Schedule(HANDLE handle, DWORD)
{
    return PrinterEntry(handle, [](Printer&) { return ERROR_SUCCESS; });
}

} // namespace

void AddDocumentEntries(PRINTPROVIDOR& table)
{
    table.fpStartDocPrinter = StartDocument;
    table.fpStartPagePrinter = StartPage;
    table.fpWritePrinter = Write;
    table.fpEndDocPrinter = EndDocument;
    table.fpClosePrinter = Close;
    table.fpAddJob = DescribeSpoolFile;
    table.fpScheduleJob = Schedule;
}

} // namespace spooler

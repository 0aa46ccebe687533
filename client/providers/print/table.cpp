/*
 * Builds the table of functions through which the spooler calls this provider. MakeTable starts
 * from zeros, gives unsupported operations stubs that fail, and then has the four Add functions
 * enter the real ones; InitializePrintProvidor copies the result into the spooler's table.
 */
#include "client/providers/print/edition.h"
#include "client/providers/print/entries.h"

#include <algorithm>
#include <cstring>

namespace spooler {
namespace {

/// An entry takes its arguments off the stack, so even one that does nothing must have the right ones.
template <DWORD kAnswer, typename Result, typename... Argument>
void Decline(Result(WINAPI*& entry)(Argument...))
{
    // A plain function pointer cannot carry an answer with it, so the template makes a separate
    // static function for each signature and answer.
    struct Declined {
        static Result WINAPI Call(Argument...)
        {
            SetLastError(ERROR_CALL_NOT_IMPLEMENTED);
            return Result(kAnswer);
        }
    };
    entry = Declined::Call;
}

template <DWORD kAnswer = 0>
void DeclineAll(auto&... entries)
{
    (Decline<kAnswer>(entries), ...);
}

PRINTPROVIDOR MakeTable()
{
    // A slot that neither the lists below nor an Add function sets stays null.
    PRINTPROVIDOR t{};
    DeclineAll(t.fpAddPrinter, t.fpDeletePrinter, t.fpAddPrinterDriver, t.fpEnumPrinterDrivers, t.fpGetPrinterDriver,
               t.fpGetPrinterDriverDirectory, t.fpDeletePrinterDriver, t.fpAddPrintProcessor, t.fpEnumPrintProcessors,
               t.fpGetPrintProcessorDirectory, t.fpDeletePrintProcessor, t.fpEnumPrintProcessorDatatypes,
               t.fpEndPagePrinter, t.fpAbortPrinter, t.fpReadPrinter, t.fpWaitForPrinterChange, t.fpAddForm,
               t.fpDeleteForm, t.fpGetForm, t.fpSetForm, t.fpEnumForms, t.fpEnumMonitors, t.fpEnumPorts, t.fpAddPort,
               t.fpConfigurePort, t.fpDeletePort, t.fpCreatePrinterIC, t.fpPlayGdiScriptOnPrinterIC,
               t.fpDeletePrinterIC, t.fpAddPrinterConnection, t.fpDeletePrinterConnection, t.fpPrinterMessageBox,
               t.fpAddMonitor, t.fpDeleteMonitor);
    // These return an error number, and 0 for success.
    DeclineAll<ERROR_CALL_NOT_IMPLEMENTED>(t.fpGetPrinterData, t.fpSetPrinterData);
    AddPrinterEntries(t);
    AddDocumentEntries(t);
    AddJobEntries(t);
    AddOwnEntries(t);
    return t;
}

} // namespace
} // namespace spooler

BOOL WINAPI InitializePrintProvidor(PRINTPROVIDOR* table, DWORD size, wchar_t*)
{
    const PRINTPROVIDOR own = spooler::MakeTable();
    // The smaller size counts, so a caller with a shorter table gets just the entries it has room
    // for: 200 bytes offered for a table of 300 receive the first 200.
    std::memcpy(table, &own, std::min(size, spooler::kEdition.tableSize));
    return TRUE;
}

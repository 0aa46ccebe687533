// Where the providers of Windows NT and Windows 95 differ.
#pragma once

#include "client/providers/print/interface.h"
#include "orvex/print.h"

#include <optional>
#include <string>

namespace spooler {

struct Edition {
    /// The spooler's texts are UTF-16.
    bool isWide;
    DWORD tableSize;
    /// The least that the spooler is asked to provide, for levels 1 and 2.
    DWORD printerSize[2];
    DWORD jobSize[2];
    DWORD addJobSize;
    /// To an older service one write sends a single piece, and the spooler comes back with the rest.
    bool writesOnePiece;
    bool hasDeviceMode;
    /// A session that lies unused from one sweep to the next is ended; 0 for no sweeps.
    UINT sweepMilliseconds;
};
extern const Edition kEdition;

HMODULE LoadResources();
/// Fills the entries that only this build has, or has in its own way.
void AddOwnEntries(PRINTPROVIDOR& table);

struct PrinterName {
    /// As the directory is to complete it.
    std::string queue;
    /// As the port list is to show it beside the full name.
    std::string port;
};
/// Nothing when the name cannot be that of a queue.
std::optional<PrinterName> ParsePrinterName(const std::string& name);

std::string PrinterComment();
/// For a new job. `printer` is the name under which the queue was opened.
VEV_PRINT_JOB_INFO JobSettings(const std::string& printer, const std::string& queue, std::string_view document);

/// A handle has opened the session of a queue.
void OnSessionStarted(const std::string& queue);
/// The user has gone, and all sessions are ended.
void OnSessionsEnded();

} // namespace spooler

// The entries of the spooler's table that both builds have.
#pragma once

#include "client/providers/print/interface.h"

namespace spooler {

void AddPrinterEntries(PRINTPROVIDOR& table);
void AddDocumentEntries(PRINTPROVIDOR& table);
void AddJobEntries(PRINTPROVIDOR& table);

} // namespace spooler

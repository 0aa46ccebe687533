#include "client/providers/print/printer.h"

#include "client/providers/print/edition.h"
#include "orvex/directory.h"
#include "platform/base/fixed_string.h"
#include "platform/base/immortal.h"

#include <map>

namespace spooler {
namespace {

/// A handle is looked up and never followed, so a stale or foreign one does no harm.
base::Immortal<std::map<HANDLE, std::shared_ptr<Printer>>> g_printers;

std::optional<std::string> FullNameOf(const std::string& queue)
{
    const auto lock = LockPrintApi();
    base::FixedString<VEV_NAME_SIZE> name;
    if (queue.empty() || !base::CopyText(name.Buffer(), queue) || VevFormatDvName(name.data()) != VEV_OK)
        return std::nullopt;
    return name.c_str();
}

} // namespace

HANDLE OpenHandle(const std::string& name)
{
    const auto parsed = ParsePrinterName(name);
    const auto fullName = parsed ? FullNameOf(parsed->queue) : std::nullopt;
    Queue* queue = fullName ? AttachQueue(*fullName, parsed->port) : nullptr;
    if (!queue)
        return nullptr;
    const auto lock = LockPrintApi();
    const auto printer = std::make_shared<Printer>(name, *queue);
    return g_printers->emplace(printer.get(), printer).first->first;
}

std::shared_ptr<Printer> FindPrinter(HANDLE handle)
{
    const auto lock = LockPrintApi();
    const auto found = g_printers->find(handle);
    return found == g_printers->end() ? nullptr : found->second;
}

void ForgetHandle(HANDLE handle)
{
    const auto lock = LockPrintApi();
    if (const auto entry = g_printers->extract(handle))
        ReleaseQueue(entry.mapped()->queue);
}

} // namespace spooler

/*
 * Builds the answers to the spooler's queries and lays them into its buffer: the fixed records go
 * to the front, the bytes they point to are packed downwards from the end, and each pointer is
 * filled in once its target has an address. Texts are converted in both directions as
 * kEdition.isWide demands.
 */
#include "client/providers/print/records.h"

#include "client/providers/print/edition.h"
#include "platform/base/wide_strings.h"

#include <algorithm>
#include <cstring>

namespace spooler {

std::string ReadText(const void* text)
{
    if (!text)
        return "";
    return kEdition.isWide ? base::Narrow(static_cast<const wchar_t*>(text)) : static_cast<const char*>(text);
}

std::string Records::Encode(std::string_view text)
{
    if (!kEdition.isWide)
        return std::string(text) + '\0';
    const std::wstring wide = base::Widen(text);
    return {reinterpret_cast<const char*>(wide.c_str()), (wide.size() + 1) * sizeof(wchar_t)};
}

DWORD Records::Deliver(BYTE* buffer, DWORD size, DWORD least, DWORD* needed, DWORD* returned) const
{
    DWORD total = m_records.size();
    for (const Attachment& attachment : m_attached)
        total += attachment.bytes.size();
    total = std::max(total, least);
    if (needed)
        *needed = total;
    // A null buffer counts as size 0, so a query for the size fails here, after `needed` has been
    // set.
    if (total > (buffer ? size : 0))
        return ERROR_INSUFFICIENT_BUFFER;

    std::ranges::copy(m_records, buffer);
    // Wide texts must start at even offsets: with a size of 101, filling starts from 100. The
    // first attachment ends up last in the buffer.
    BYTE* end = buffer + size - (kEdition.isWide ? size % sizeof(wchar_t) : 0);
    for (const auto& [pointerOffset, bytes] : m_attached) {
        end -= bytes.size();
        std::ranges::copy(bytes, end);
        std::memcpy(buffer + pointerOffset, &end, sizeof end);
    }
    if (returned)
        *returned = m_count;
    return ERROR_SUCCESS;
}

void AddPrinterSummary(Records& records, DWORD flags, std::string_view name, std::string_view comment,
                       std::string_view description)
{
    using Info = PRINTER_INFO_1A;
    records.Add(Info{.Flags = flags}, {{&Info::pDescription, description.empty() ? name : description},
                                       {&Info::pName, name},
                                       {&Info::pComment, comment}});
}

} // namespace spooler

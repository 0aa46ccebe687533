// The two ways of listing a folder's messages.

#include "lib/mail/messages/listing_lines.h"

#include <utility>

namespace mail {
namespace {

uint16_t KnownOption(uint16_t option)
{
    constexpr uint16_t kOptionCount = 18;
    return option < kOptionCount ? option : 0;
}

VEV_MAIL_MSG_SUMMARY Summarize(const VEV_MAIL_MSG_ENTRY& entry)
{
    // The line is laid out in columns: 0 to 5, 8 to 28 and 31 to 57.
    VEV_MAIL_MSG_SUMMARY summary{};
    base::CopyText(summary.id, entry.id);
    std::ranges::copy(entry.status, summary.status);
    base::CopyText(summary.thirdText, entry.Columns(0, 6));
    base::CopyText(summary.firstText, ToCaller(entry.Columns(8, 21)));
    base::CopyText(summary.secondText, ToCaller(entry.Columns(31, 27)));
    return summary;
}

struct VEV_MAIL_MASK_ENTRY {
    MessageId id;
    /// A terminated text for each bit of the mask, the lowest first.
    Counted<> items;
};

void Fields(auto& io, wire::Record<VEV_MAIL_MASK_ENTRY> auto& entry)
{
    io(entry.id, entry.items);
}

VEV_MAIL_MASKED_MSG Unmask(const VEV_MAIL_MASK_ENTRY& entry, uint32_t mask)
{
    VEV_MAIL_MASKED_MSG message{};
    base::CopyText(message.id, entry.id);
    base::CopyText(message.status, "     ");

    // Each call stands for the next bit of the mask, and yields its item or nothing.
    const std::vector<std::string_view> items = base::Split(entry.items.bytes, '\0');
    auto next = [&, item = items.begin()]() mutable -> std::string_view {
        const bool chosen = std::exchange(mask, mask >> 1) & 1;
        return chosen && item != items.end() ? *item++ : "";
    };
    for (const size_t position : {0, 1, 3, 4})
        next().copy(&message.status[position], 1);
    base::CopyText(message.textA, ToCaller(next()));
    base::CopyText(message.textB, ToCaller(next()));
    base::CopyText(message.textC, ToCaller(next()));
    base::CopyText(message.textD, next());
    base::CopyText(message.textE, ToCaller(next()));
    for (uint32_t& number : message.numbers)
        number = std::strtoul(std::string(next()).c_str(), nullptr, 10);
    next().copy(&message.status[2], 1);
    return message;
}

Status ListMasked(const Folder& folder, uint32_t& mask, uint16_t option, const Paging& paging,
                  VEV_MAIL_MASKED_MSG* messages, uint16_t* total)
{
    std::optional<uint16_t> knownTotal;
    const auto fetch = [&](uint16_t position, std::vector<VEV_MAIL_MASK_ENTRY>& page) {
        page.clear();
        if (knownTotal && position >= *knownTotal)
            return VEV_OK;
        uint32_t applied = 0;
        uint16_t reported = 0;
        if (const Status status =
                folder.Ask(kMaskList, rpc::In(mask, position, option), rpc::Out(applied, wire::List(page), reported)))
            return status;
        mask = applied;
        knownTotal = reported;
        Give(total, reported);
        return VEV_OK;
    };
    return ReadPages<VEV_MAIL_MASK_ENTRY>(paging, messages, fetch,
                                          [&](const VEV_MAIL_MASK_ENTRY& entry) { return Unmask(entry, mask); });
}

} // namespace
} // namespace mail

using namespace mail;

VEV_STATUS WINAPI VevListMailMsgs(VEV_MAIL_SESSION* session, const char* mailbox, const char* folderName,
                                  VEV_MAIL_MSG_SUMMARY* messages, uint16_t start, uint16_t maximum, int16_t* count,
                                  int16_t* total, uint16_t option)
{
    Give(count, 0);
    Give(total, 0);
    const auto list = [&](const Folder& folder) {
        return ListLines(folder, KnownOption(option), {start, maximum, count}, messages, total, Summarize);
    };
    return InFolder(session, mailbox, folderName, list, Reach::AnyWithAdminAccess);
}

VEV_STATUS WINAPI VevMaskListMailMsgs(VEV_MAIL_SESSION* session, const char* mailbox, const char* folderName,
                                      VEV_MAIL_MASKED_MSG* messages, uint32_t* mask, uint16_t start, uint16_t maximum,
                                      int16_t* count, uint16_t* total, uint16_t option)
{
    // The service puts into a page as many entries as fit, so only an empty page is not full.
    constexpr size_t kLeastFullPage = 1;
    Give(count, 0);
    Give(total, 0);
    const auto list = [&](const Folder& folder) {
        if (session->revision < since::kMaskedLists)
            return VEV_MAIL_OLD_SERVICE;
        if (!mask)
            return VEV_MAIL_BAD_ARGUMENT;
        return ListMasked(folder, *mask, KnownOption(option), {start, maximum, count, kLeastFullPage}, messages, total);
    };
    return InFolder(session, mailbox, folderName, list, Reach::AnyWithAdminAccess);
}

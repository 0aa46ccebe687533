// Listings of a folder's messages, and of folders as lines of text.
#include "lab/server/mail/mail_call.h"
#include "platform/base/strings.h"

namespace lab::mail {
namespace {

std::string StatusOf(const Message& message)
{
    return {message.unread ? 'U' : 'R', message.parts.contains('0') ? 'A' : '-', message.returned ? 'N' : '-'};
}

void ListLines(MailCall& call)
{
    Mailbox& mailbox = call.TakeMailbox();
    const std::string folderName = call.in.Text();
    const uint16_t start = call.in.U16();
    call.in.U16();
    if (folderName.empty()) {
        call.PutPage(mailbox.folders, start, kPageSize, [&](const Folder& folder) {
            call.out.Text("").Raw("   ").Text(
                base::Format("%-13s  %5zu messages", folder.name.c_str(), folder.messages.size()));
        });
        call.out.U16(mailbox.folders.size());
        return;
    }
    const std::list<Message>& messages = mailbox.FolderNamed(folderName).messages;
    call.PutPage(messages, start, kPageSize, [&](const Message& message) {
        call.out.Text(message.id).Raw(StatusOf(message));
        call.out.Text(base::Format("%6u  %-21.21s  %.27s", message.Size(), message.Text(kFromField).c_str(),
                                   message.Text(kSubjectField).c_str()));
    });
    call.out.U16(messages.size());
}

constexpr uint32_t kKnownMaskBits = 0x7FFF;

std::string MaskedItems(const Message& message, uint32_t mask)
{
    const std::string status = StatusOf(message);
    const auto count = [](size_t number) { return std::to_string(number); };
    const std::string byBit[] = {
        {status[0]},
        {status[1]},
        message.Value(kCertifyField),
        message.Value(kPriorityField),
        message.Text(kSubjectField),
        message.Text(kFromField),
        message.Text(kOriginatorField),
        message.Text(kDateField),
        base::Join(message.Recipients(kTo), ",").substr(0, 79),
        count(message.Size()),
        count(message.parts.size()),
        count(message.Recipients(kTo).size()),
        count(message.Recipients(kCc).size()),
        count(message.Recipients(kBcc).size()),
        {status[2]},
    };
    std::string items;
    for (size_t bit = 0; bit < std::size(byBit); ++bit) {
        if (mask >> bit & 1)
            items += byBit[bit] + '\0';
    }
    return items;
}

void ListMasked(MailCall& call)
{
    const std::list<Message>& messages = call.TakeFolder().messages;
    const uint32_t mask = call.in.U32() & kKnownMaskBits;
    const uint16_t start = call.in.U16();
    call.in.U16();
    call.out.U32(mask);
    call.PutPage(messages, start, kPageSize, [&](const Message& message) {
        call.out.Text(message.id);
        call.PutCounted(MaskedItems(message, mask));
    });
    call.out.U16(messages.size());
}

} // namespace

void ServeListings(Procedures procedures)
{
    procedures.Serve(kMailInterface, 21, kEver, ListLines);
    procedures.Serve(kMailInterface, 47, 6, ListMasked);
}

} // namespace lab::mail

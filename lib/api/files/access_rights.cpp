// Access rights lists, in the full format and in that of older drives.
#include "lib/api/files/rights_message.h"
#include "lib/api/transport/redirector.h"
#include "orvex/convert.h"
#include "orvex/files.h"
#include "platform/base/files.h"

#include <windows.h>

#include <algorithm>
#include <bit>
#include <cstring>

namespace api {
namespace {

using RightsList = VEV_ACCESS_RIGHTS_LIST;

constexpr uint16_t kFullFormatLevel = 50;
// A view indexes this table, and the code found goes out as the request's only word. The exported
// functions refuse views above VEV_VIEW_UNIX, so that the index stays within it.
constexpr uint16_t kViewCodes[] = {1, 3, 2};
/// For each view, the flag that says that the list was saved in it.
constexpr uint16_t kSavedViewFlags[] = {0x2, 0x4, 0x8};
constexpr uint16_t kHighestFurtherFlags = 7;
constexpr uint16_t kHighestEntryType = 8;

// A list block is this part of the record, a byte that counts the entries, and the entries.
constexpr size_t kFixedPartAt = offsetof(RightsList, owner);
// These bytes are copied raw in both directions, so the record's layout from `owner` up to
// `entryCount` is also the layout of the block.
constexpr size_t kFixedPartSize = offsetof(RightsList, entryCount) - kFixedPartAt;
constexpr size_t kLongestListReply = 538;

/// The words that answer a list.
struct Verdict {
    static constexpr size_t kWords = 3;

    // The high byte of word 1 decides first, and word 0 counts only when that byte is VEV_OK.
    // Words {5, 0x0300, 2} give error 3, while {5, 0, 2} give error 5; the item is 2 in both. The
    // reply must have kWords words, which SubmitList demands of it.
    explicit Verdict(const RightsReply& reply) : error(reply.words[1] >> 8), item(reply.words[2])
    {
        if (error == VEV_OK)
            error = reply.words[0];
    }

    Status error;
    uint16_t item;
};

struct OldEntry {
    char name[VEV_NAME_SIZE];
    uint16_t bits;
};

/// One bit of the old format. The two directions are not each other's inverse, and file services rely on both.
struct OldRight {
    uint16_t bit;
    uint32_t grants;
    uint32_t followsFrom;
};

// Reading adds up `grants`, and writing sets each bit whose `followsFrom` shares a right with the
// entry. Old bit 0x2 is read as 0x1F, which meets 0x11 and 0x02 but not 0x20, so it is written
// back as 0x3.
constexpr OldRight kOldRights[] = {{0x1, 0x15, 0x11}, {0x2, 0x1F, 0x02}, {0x4, 0x3F, 0x20}};

struct Target {
    uint8_t drive = 0;
    std::string path; ///< from the drive's root, in the OEM code page
    bool isDirectory = false;
    bool fullFormat = false;
};

/// False when that code page lacks a character. What takes its place could make the path another file's.
bool ToOem(char (&path)[MAX_PATH])
{
    // A character without an equivalent is replaced silently, and only the way back shows it.
    // `path` has been overwritten even when the answer is false.
    const std::string ansi = path;
    CharToOemA(path, path);
    std::string back = path;
    OemToCharA(back.data(), back.data());
    return back == ansi;
}

/// Finds out all but the drive's format.
Status Locate(const char* path, Target& target)
{
    char full[MAX_PATH] = {};
    const DWORD length = path ? GetFullPathNameA(path, sizeof full, full, nullptr) : 0;
    // A null path has length 0, and so does a failed call. A result that too small a buffer causes
    // is the size needed, which the second test catches.
    if (length < 2 || length >= sizeof full)
        return VEV_RIGHTS_BAD_ARGUMENT;
    // Taken for a file, a directory would lose the rights that it gives to new files.
    const DWORD attributes = GetFileAttributesA(full);
    if (attributes == INVALID_FILE_ATTRIBUTES)
        return GetLastError();

    // Drives count from 1, so "C:" gives 3.
    target.drive = base::ToUpper(full[0]) - 'A' + 1;
    target.isDirectory = attributes & FILE_ATTRIBUTE_DIRECTORY;
    char oem[MAX_PATH] = {};
    base::CopyText(oem, full);
    // A failed conversion has spoilt `oem`, so the short name is made from `full`. It has to
    // survive the conversion as well.
    if (!ToOem(oem)) {
        const DWORD shortLength = GetShortPathNameA(full, oem, sizeof oem);
        if (shortLength == 0 || shortLength >= sizeof oem || !ToOem(oem))
            return VEV_RIGHTS_BAD_ARGUMENT;
    }
    // Drops the letter and the colon: "C:\DATA\X" becomes "\DATA\X".
    target.path = oem + 2;
    return VEV_OK;
}

/// A drive that does not answer is not an old one.
Status AskFormat(Target& target)
{
    VEV_RDR_REQUEST request{};
    request.TolCmd = VEV_RDR_DRIVE_LEVEL;
    request.level.drive = target.drive;
    const Status status = CallRedirector(request);
    // This is set even when the call failed, so the status has to be looked at before
    // `fullFormat`.
    target.fullFormat = request.level.level >= kFullFormatLevel;
    return status;
}

std::span<VEV_RIGHTS_ENTRY> EntriesOf(RightsList& list)
{
    // `entryCount` must not exceed VEV_MAX_RIGHTS_ENTRIES. DecodeList and VevSetAccessRightsList
    // check it before they pass a list on.
    return {list.entries, list.entryCount};
}

/// In the order in which the service counts them from 1: owner, group, world, entries.
std::vector<VEV_RIGHTS*> ItemsOf(RightsList& list)
{
    // The pointers lead into `list` and must not outlive it. As three items come first, the
    // service's item 4 is the first entry, at index 3 here.
    std::vector<VEV_RIGHTS*> items{&list.ownerRights, &list.groupRights, &list.worldRights};
    for (VEV_RIGHTS_ENTRY& entry : EntriesOf(list))
        items.push_back(&entry.rights);
    return items;
}

void ChangeAllRights(RightsList& list, VEV_RIGHTS (*change)(VEV_RIGHTS))
{
    for (VEV_RIGHTS* rights : ItemsOf(list))
        *rights = change(*rights);
    // `largestRights` is no item that the service counts, so ItemsOf leaves it out and it is
    // changed separately.
    list.largestRights = change(list.largestRights);
}

void ConvertNames(RightsList& list, decltype(VevConvPcmToLatin1)* convert)
{
    const auto convertName = [&](char(&name)[VEV_NAME_SIZE]) {
        // A name from a caller or from a reply may fill its whole field, and the conversion is not
        // told the size, so the last byte is made the end.
        name[VEV_NAME_SIZE - 1] = '\0';
        convert(name);
    };
    convertName(list.owner);
    convertName(list.group);
    for (VEV_RIGHTS_ENTRY& entry : EntriesOf(list))
        convertName(entry.name);
}

// Takes the list by value because the names are converted in place; the caller's record keeps its
// own.
wire::Bytes EncodeList(RightsList list)
{
    ConvertNames(list, VevConvPcmToLatin1);
    wire::Writer block;
    block.PutBytes(reinterpret_cast<const uint8_t*>(&list) + kFixedPartAt, kFixedPartSize);
    block(static_cast<uint8_t>(list.entryCount));
    block.PutBytes(list.entries, EntriesOf(list).size_bytes());
    return std::move(block.Written());
}

bool DecodeList(wire::ByteView block, RightsList& list)
{
    wire::Reader reader(block);
    const wire::ByteView fixedPart = reader.TakeBytes(kFixedPartSize);
    const size_t count = reader.Read<uint8_t>();
    // The length must match the count exactly. Nothing has been written yet, so a refused block
    // leaves `list` as it was.
    if (!reader.Ok() || count > VEV_MAX_RIGHTS_ENTRIES || reader.Remaining() != count * sizeof(VEV_RIGHTS_ENTRY))
        return false;
    std::ranges::copy(fixedPart, reinterpret_cast<uint8_t*>(&list) + kFixedPartAt);
    list.entryCount = count;
    std::ranges::copy(reader.TakeBytes(reader.Remaining()), reinterpret_cast<uint8_t*>(list.entries));
    ConvertNames(list, VevConvLatin1ToPcm);
    return true;
}

// Flags 0x4 give view 1. With none of the three flags, or with several, nothing in the table
// matches and the result is 3, one past the last view.
uint16_t SavedView(uint16_t flags)
{
    const uint16_t saved = flags & (kSavedViewFlags[0] | kSavedViewFlags[1] | kSavedViewFlags[2]);
    return std::ranges::find(kSavedViewFlags, saved) - std::begin(kSavedViewFlags);
}

/// The list as the service keeps it, where a file's rights are the second values.
Status FetchList(const Target& target, uint16_t view, RightsList& list)
{
    // Cleared first, so that a failed read leaves an empty list with both views unknown instead of
    // the caller's old content.
    list = {};
    list.view = list.savedView = VEV_VIEW_UNKNOWN;
    RightsReply reply;
    if (const Status status = RightsMessage(RightsOperation::ReadList, {kViewCodes[view]})
                                  .AddText(target.path)
                                  .Send(target.drive, 0, kLongestListReply, reply))
        return status;
    if (const auto block = reply.Block(); !block || !DecodeList(*block, list))
        return VEV_RIGHTS_BAD_LIST;
    list.view = view;
    list.savedView = SavedView(list.flags);
    return VEV_OK;
}

/// Sends a list along with a text, which is a path or a user.
Status SubmitList(RightsOperation operation, uint8_t drive, std::string_view text, const RightsList& list,
                  RightsReply& reply)
{
    // `list.view` must be a real view by now: FetchList has set it, or VevSetAccessRightsList has
    // checked it.
    return RightsMessage(operation, {kViewCodes[list.view]})
        .AddText(text)
        .AddBlock(EncodeList(list))
        .Send(drive, Verdict::kWords, 0, reply);
}

Status ReadList(const Target& target, uint16_t view, RightsList& list)
{
    const Status status = FetchList(target, view, list);
    // Callers find a file's rights in the first values, as they do a directory's. A stored {0,
    // 0x1F} is handed out as {0x1F, 0}, and WriteList turns that into {0x1F, 0x1F}.
    if (status == VEV_OK && !target.isDirectory)
        ChangeAllRights(list, [](VEV_RIGHTS rights) { return VEV_RIGHTS{rights.second, 0}; });
    return status;
}

Status WriteList(const Target& target, RightsList& list)
{
    // Exactly one bit, up to 8: types 1, 2, 4 and 8 pass, while 0, 3 and 16 are refused before
    // anything is sent.
    const auto hasKnownType = [](const VEV_RIGHTS_ENTRY& entry) {
        return std::has_single_bit(entry.type) && entry.type <= kHighestEntryType;
    };
    if (list.furtherFlags > kHighestFurtherFlags || !std::ranges::all_of(EntriesOf(list), hasKnownType))
        return VEV_RIGHTS_BAD_ARGUMENT;
    // This changes the caller's record too, whose second values equal the first ones afterwards.
    if (!target.isDirectory)
        ChangeAllRights(list, [](VEV_RIGHTS rights) { return VEV_RIGHTS{rights.first, rights.first}; });

    RightsReply reply;
    if (const Status status = SubmitList(RightsOperation::WriteList, target.drive, target.path, list, reply))
        return status;
    // Send's status covers only the exchange. The service can answer properly and still refuse the
    // list, which the words tell; the list counts as saved in its view only if it was accepted.
    const Verdict verdict(reply);
    if (verdict.error != VEV_OK)
        list.refusedEntry = verdict.item + 1;
    else
        list.savedView = list.view;
    return verdict.error;
}

/// A file has the list of its directory.
Status ReadOldList(const Target& target, RightsList& list)
{
    // "\DATA\X.TXT" gives "\DATA". For "\X.TXT" the last backslash is at 0, and the minimum of 1
    // keeps the root "\" from becoming an empty path.
    const std::string directory =
        target.isDirectory ? target.path : target.path.substr(0, std::max<size_t>(target.path.rfind('\\'), 1));
    RightsReply reply;
    if (const Status status = RightsMessage(RightsOperation::ReadOldList)
                                  .AddText(directory)
                                  .Send(target.drive, 0, VEV_MAX_RIGHTS_ENTRIES * sizeof(OldEntry), reply))
        return status;

    list = {};
    list.largestRights = {VEV_ALL_RIGHTS, VEV_ALL_RIGHTS};
    // Send cuts the reply to the size asked for, so there are at most VEV_MAX_RIGHTS_ENTRIES
    // rounds and the entries cannot overflow. An incomplete entry at the end is ignored.
    for (size_t at = 0; at + sizeof(OldEntry) <= reply.bytes.size(); at += sizeof(OldEntry)) {
        OldEntry old{};
        std::memcpy(&old, &reply.bytes[at], sizeof old);
        VEV_RIGHTS_ENTRY& entry = list.entries[list.entryCount++];
        base::CopyText(entry.name, base::TextIn(old.name));
        for (const OldRight& right : kOldRights)
            entry.rights.first |= old.bits & right.bit ? right.grants : 0;
        entry.rights.second = entry.rights.first;
    }
    return VEV_OK;
}

Status WriteOldList(const Target& target, RightsList& list)
{
    if (!target.isDirectory)
        return VEV_RIGHTS_NOT_A_DIRECTORY;
    RightsMessage message(RightsOperation::WriteOldList);
    message.AddText(target.path);
    for (const VEV_RIGHTS_ENTRY& entry : EntriesOf(list)) {
        // A right in either half counts, as the old format has one set for both: {0x20, 0x11}
        // makes 0x31 and so bits 0x5. Owner, group and world are not sent.
        uint16_t bits = 0;
        for (const OldRight& right : kOldRights)
            bits |= (entry.rights.first | entry.rights.second) & right.followsFrom ? right.bit : 0;
        message.AddText(base::TextIn(entry.name)).AddNumber(bits);
    }
    return message.Send(target.drive);
}

Status ReadUserRights(const Target& target, std::string user, uint16_t view, uint32_t& rights)
{
    // Uses FetchList and not ReadList, because the service gets the list back to match the user
    // against and needs it as it keeps it. That is also why a file's rights are taken from the
    // second values below.
    RightsList list{};
    if (const Status status = FetchList(target, view, list))
        return status;
    VevConvPcmToLatin1(user.data());
    RightsReply reply;
    if (const Status status = SubmitList(RightsOperation::MatchUser, target.drive, user, list, reply))
        return status;

    const Verdict verdict(reply);
    const auto items = ItemsOf(list);
    // The item is the service's count from 1. Any other verdict leaves `rights` at the zero that
    // VevGetUserAccessRights has put there.
    if (verdict.error == VEV_OK && verdict.item >= 1 && verdict.item <= items.size())
        rights = target.isDirectory ? items[verdict.item - 1]->first : items[verdict.item - 1]->second;
    return VEV_OK;
}

// Runs `body` only after the path was located and the drive told its format, so `body` may rely on
// every field of the target. All of it happens inside Guarded, because the strings and lists on
// the way allocate memory.
template <typename Body>
Status AtPath(const char* path, const Body& body)
{
    const auto located = [&] {
        Target target;
        Status status = Locate(path, target);
        if (status == VEV_OK)
            status = AskFormat(target);
        return status == VEV_OK ? body(target) : status;
    };
    return Guarded(located, VEV_RIGHTS_NO_MEMORY);
}

Status Duplicate(const char* sourcePath, const char* targetPath)
{
    Target source, target;
    if (const Status status = Locate(sourcePath, source))
        return status;
    if (const Status status = Locate(targetPath, target))
        return status;
    // A file's list says nothing about the new files of a directory.
    if (source.drive != target.drive || (!source.isDirectory && target.isDirectory))
        return VEV_RIGHTS_CANNOT_COPY;
    if (const Status status = AskFormat(source))
        return status;
    // Here the list passes through this process, which lets a directory's list go to a file:
    // WriteList then makes {0x1F, 0x01} into {0x1F, 0x1F}.
    if (source.fullFormat) {
        RightsList list{};
        if (const Status status = ReadList(source, VEV_VIEW_NATIVE, list))
            return status;
        // SavedView may have answered 3, which VevSetAccessRightsList would refuse.
        list.savedView = list.view;
        return VevSetAccessRightsList(targetPath, &list);
    }
    // In the old format the service copies by itself, which takes a single message since both
    // paths are on one drive.
    return RightsMessage(RightsOperation::CopyList).AddText(source.path).AddText(target.path).Send(source.drive);
}

} // namespace
} // namespace api

using api::Target;

VEV_STATUS WINAPI VevGetAccessRightsList(const char* path, uint16_t view, VEV_ACCESS_RIGHTS_LIST* list)
{
    if (!list)
        return VEV_RIGHTS_BAD_ARGUMENT;
    list->refusedEntry = 0;
    if (view > VEV_VIEW_UNIX)
        return VEV_RIGHTS_BAD_ARGUMENT;
    return api::AtPath(path, [&](const Target& target) {
        // An old drive has no views, so `view` is checked but has no effect there.
        return target.fullFormat ? api::ReadList(target, view, *list) : api::ReadOldList(target, *list);
    });
}

VEV_STATUS WINAPI VevSetAccessRightsList(const char* path, VEV_ACCESS_RIGHTS_LIST* list)
{
    if (!list)
        return VEV_RIGHTS_BAD_ARGUMENT;
    list->refusedEntry = 0;
    // The count is checked before anything walks the entries. `savedView` has to be a real view as
    // well, so a list that was read with an unknown one needs one set before it is written.
    if (list->entryCount > VEV_MAX_RIGHTS_ENTRIES || list->view > VEV_VIEW_UNIX || list->savedView > VEV_VIEW_UNIX)
        return VEV_RIGHTS_BAD_ARGUMENT;
    return api::AtPath(path, [&](const Target& target) {
        return target.fullFormat ? api::WriteList(target, *list) : api::WriteOldList(target, *list);
    });
}

VEV_STATUS WINAPI VevDuplicateAccessRightsList(const char* source, const char* target)
{
    return Guarded([&] { return api::Duplicate(source, target); }, VEV_RIGHTS_NO_MEMORY);
}

// `rights` is zeroed before the other arguments are checked, so every later failure leaves no
// rights behind. Drives of the old format are not asked at all.
VEV_STATUS WINAPI VevGetUserAccessRights(const char* user, const char* path, uint16_t view, uint32_t* rights)
{
    if (!rights)
        return VEV_RIGHTS_BAD_ARGUMENT;
    *rights = 0;
    if (!user || view > VEV_VIEW_UNIX)
        return VEV_RIGHTS_BAD_ARGUMENT;
    return api::AtPath(path, [&](const Target& target) {
        return target.fullFormat ? api::ReadUserRights(target, user, view, *rights) : VEV_RIGHTS_OLD_DRIVE;
    });
}

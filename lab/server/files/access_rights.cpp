// The access rights lists of the file services. A path without a list of its own has that of the folder above it.
#include "lab/server/directory/directory.h"
#include "lab/server/faults.h"
#include "lab/shared/drives.h"
#include "lab/shared/hex.h"
#include "orvex/devices.h"
#include "orvex/files.h"
#include "orvex/workstation.h"

#include <algorithm>
#include <stdexcept>

namespace lab {
namespace {

using RightsList = VEV_ACCESS_RIGHTS_LIST;

constexpr uint8_t kUsualLevel = 50;

// Operations
constexpr uint8_t kReadOldList = 1;
constexpr uint8_t kWriteOldList = 2;
constexpr uint8_t kReadList = 3;
constexpr uint8_t kWriteList = 4;
constexpr uint8_t kMatchUser = 6;
constexpr uint8_t kCopyList = 7;

constexpr uint8_t kBlockItem = 1;
constexpr uint8_t kTextItem = 4;
constexpr size_t kHeaderSize = 32;
// The first four bytes of VEV_ACCESS_RIGHTS_LIST stay out of messages; the 164 from here on are
// sent as they lie in memory, followed by the entry count and the entries.
constexpr size_t kFixedPartAt = 4;
constexpr size_t kFixedPartSize = 164;

/// By view code: native, UNIX-style, Macintosh.
constexpr uint16_t kSavedViewFlags[] = {0, 0x2, 0x8, 0x4};

// The items of a list, as a match counts them
constexpr uint16_t kOwner = 1;
constexpr uint16_t kGroup = 2;
constexpr uint16_t kWorld = 3;
constexpr uint16_t kFirstEntry = 4;

uint16_t Swapped(uint16_t word)
{
    // 0x1234 becomes 0x123400 | 0x12 = 0x123412 as an int, and the return type cuts that to
    // 0x3412.
    return word << 8 | word >> 8;
}

std::span<const uint8_t> BytesAt(const void* start, size_t size)
{
    return {static_cast<const uint8_t*>(start), size};
}

/// These messages are little-endian.
struct Request {
    explicit Request(const Bytes& message) : items(message)
    {
        operation = items.Raw(kHeaderSize)[6];
        // Each word overwrites the one before it, so the last parameter word is the view code;
        // with a count of zero it stays 0.
        for (uint8_t count = items.U8(); count > 0; --count)
            viewCode = Word();
        // WriteList uses the view code as an index into kSavedViewFlags, so 4 and above must be
        // refused here.
        if (Word() != items.Remaining() || viewCode >= std::size(kSavedViewFlags))
            Fail(ERROR_INVALID_DATA);
    }

    uint16_t Word() { return Swapped(items.U16()); }

    std::string Text()
    {
        if (items.U8() != kTextItem)
            Fail(ERROR_INVALID_DATA);
        std::string text;
        while (const char character = items.U8())
            text += character;
        return text;
    }

    RightsList List()
    {
        RightsList list{};
        if (items.U8() != kBlockItem || Word() != items.Remaining())
            Fail(ERROR_INVALID_DATA);
        std::ranges::copy(items.Raw(kFixedPartSize), reinterpret_cast<uint8_t*>(&list) + kFixedPartAt);
        // A larger count is cut to the most entries a list holds, which bounds the copy below;
        // entries beyond it stay unread.
        list.entryCount = std::min<uint8_t>(items.U8(), VEV_MAX_RIGHTS_ENTRIES);
        std::ranges::copy(items.Raw(list.entryCount * sizeof list.entries[0]),
                          reinterpret_cast<uint8_t*>(list.entries));
        return list;
    }

    Decoder items;
    uint8_t operation = 0;
    uint16_t viewCode = 0;
};

struct Reply {
    std::vector<uint16_t> words;
    Bytes bytes;
    uint16_t error = 0;

    Bytes Encode() const
    {
        Encoder out;
        // The header takes 5 + 2 + 2 + 23 = 32 bytes, with the error at bytes 7 and 8; the word
        // count, the words, the byte count and the bytes follow.
        out.Raw("\xFFSMB\xFF").Zeros(2).U16(Swapped(error)).Zeros(23).U8(words.size());
        for (const uint16_t word : words)
            out.U16(Swapped(word));
        return out.U16(Swapped(bytes.size())).Raw(bytes).Written();
    }
};

// Plays the redirector for the level and message commands: Pass puts each request through the
// ordered faults, Answer decodes and carries out a message, and the lists it changes are kept by
// local path for later requests.
class AccessRights {
public:
    explicit AccessRights(Network& network) : m_network(network), m_directory(network.Service<Directory>())
    {
        // The redirector's: the service, the drive's root, and a message.
        network.OnCommand("rights.level", [this](const Network::Words&) {
            return Pass(VEV_RDR_DRIVE_LEVEL, {}, [this] { return Bytes{m_level}; });
        });
        network.OnCommand("rights.message", [this](const Network::Words& words) {
            const Bytes message = FromHex(words.at(2));
            return Pass(VEV_RDR_ACCESS_RIGHTS, message, [&] { return Answer({words[0], words[1]}, message).Encode(); });
        });

        network.OnCommand("rights.set-level", [this](const Network::Words& words) {
            m_level = ToNumber(words.at(0));
            return "";
        });
        // How many questions for a level to let through first.
        network.OnCommand("rights.fail-level", [&network](const Network::Words& words) {
            // The order skips the given number of level requests and hits one: with 2, the third
            // gets no answer, since Pass gives up at once on Fail.
            return network.RunCommand({"faults.order", std::to_string(kRedirectorInterface),
                                       std::to_string(VEV_RDR_DRIVE_LEVEL), words.at(0), "1", "fail", "0"});
        });
    }

private:
    struct Drive {
        std::string service;
        std::string root;
    };

    /// Notes a request of the redirector like a call, and lets the faults for it happen. One that goes unanswered is
    /// repeated once, and fails then.
    std::string Pass(uint16_t request, const Bytes& message, const std::function<Bytes()>& answer)
    {
        Faults& faults = m_network.Service<Faults>();
        for (int tries = 0; tries < 2; ++tries) {
            // Each try is noted as a call of its own, so an order that applies once spoils the
            // first try and leaves the repeat alone.
            const Fault fault = faults.Receive(
                {m_network.Servers().front(), 0, {}, kRedirectorInterface, 0, request, Decoder(message)});
            if (fault.kind == FaultKind::Fail)
                break;
            if (fault.kind == FaultKind::Ignore || fault.kind == FaultKind::Transport)
                continue;
            // A late reply is made and then dropped here, so the repeat runs the answer again: a
            // write can be carried out twice for one command.
            Bytes reply = answer();
            faults.Answer(fault, reply);
            if (fault.kind != FaultKind::Late)
                return ToHex(reply);
        }
        throw std::runtime_error("the file service does not answer");
    }

    Reply Answer(const Drive& drive, const Bytes& message)
    {
        try {
            Request request(message);
            // A text comes first for each known operation: the user's name for kMatchUser, a path
            // for the others.
            const std::string text = request.Text();
            switch (request.operation) {
            case kReadOldList:
                return {{}, m_oldLists[Locate(drive, text)]};
            case kWriteOldList:
                return WriteOldList(Locate(drive, text), request);
            case kReadList:
                return ReadList(ListOf(drive, Locate(drive, text)));
            case kWriteList:
                return WriteList(drive, Locate(drive, text), request.List(), request.viewCode);
            case kMatchUser:
                return m_directory.Resolve(text) ? Reply{{0, 0, MatchingItem(text, request.List())}}
                                                 : Reply{{m_directory.WhyMissing(text), 0, 0}};
            case kCopyList:
                // The first text is the source, the second the target. A source without an old
                // list leaves the target with an empty one.
                m_oldLists[Locate(drive, request.Text())] = m_oldLists[Locate(drive, text)];
                return {};
            default:
                Fail(ERROR_INVALID_FUNCTION);
            }
        } catch (const Refusal& refusal) {
            return {.error = refusal.status};
        }
    }

    /// The path on the lab's own disk.
    static std::string Locate(const Drive& drive, std::string path)
    {
        OemToCharA(path.data(), path.data());
        std::string local = VolumePath(drive.service, base::JoinPath(drive.root, path));
        // Both maps are keyed by this string, so the spellings with and without a closing
        // backslash must come to one key.
        while (local.ends_with('\\'))
            local.pop_back();
        if (!base::FileExists(local) && !base::FolderExists(local))
            Fail(ERROR_FILE_NOT_FOUND);
        return local;
    }

    /// At first a volume belongs to its group's administrators, and the group may read it.
    RightsList ListOf(const Drive& drive, std::string path) const
    {
        // Starts at the path itself and climbs, so the nearest list wins: one saved for A\B
        // decides for A\B\C before one for A does.
        for (; !path.empty(); path = base::FolderOf(path)) {
            if (const auto own = m_lists.find(path); own != m_lists.end())
                return own->second;
        }
        constexpr uint32_t kReadOnly = 0x15;
        const std::string group = ParentOf(VolumeService(drive.service));
        // Rights that are not set below stay zero, so whoever is neither the owner nor in the
        // group gets none.
        RightsList list{};
        base::CopyText(list.owner, "AdminList@" + group);
        base::CopyText(list.group, "*@" + group);
        list.ownerRights = list.largestRights = {VEV_ALL_RIGHTS, VEV_ALL_RIGHTS};
        list.groupRights = {kReadOnly, kReadOnly};
        list.flags = kSavedViewFlags[1];
        return list;
    }

    static Reply ReadList(const RightsList& list)
    {
        Encoder block;
        block.Raw(BytesAt(&list, sizeof list).subspan(kFixedPartAt, kFixedPartSize)).U8(list.entryCount);
        block.Raw(BytesAt(list.entries, list.entryCount * sizeof list.entries[0]));
        // The length word counts the fixed part, the count byte and the entries: 164 + 1 = 165 for
        // a list without entries.
        return {{}, Encoder().U8(kBlockItem).U16(Swapped(block.Written().size())).Raw(block.Written()).Written()};
    }

    Reply WriteList(const Drive& drive, const std::string& path, RightsList list, uint16_t viewCode)
    {
        // Judged by the list in force until now, not by the new one, whose sender could otherwise
        // grant themselves control.
        if (!MayControl(drive, path))
            Fail(ERROR_ACCESS_DENIED);
        for (uint16_t index = 0; index < list.entryCount; ++index) {
            const std::string_view name = base::TextIn(list.entries[index].name);
            // Names are checked before anything is stored, so one unknown name leaves the old list
            // untouched; the reply's third word is its index. Patterns are taken without a lookup.
            if (!IsPattern(name) && !m_directory.Find(name))
                return {{m_directory.WhyMissing(name), 0, index}};
        }
        // The flags follow the request's view code and replace those that came with the list: code
        // 2 stores 0x8.
        list.flags = kSavedViewFlags[viewCode];
        m_lists[path] = list;
        return {{0, 0, 0}};
    }

    Reply WriteOldList(const std::string& path, Request& request)
    {
        Encoder entries;
        while (request.items.Remaining() > 0) {
            // The cut leaves room for at least one zero, so an entry always takes VEV_NAME_SIZE +
            // 2 bytes: the padded name and two bytes taken over as they are.
            const std::string name = request.Text().substr(0, VEV_NAME_SIZE - 1);
            entries.Raw(name).Zeros(VEV_NAME_SIZE - name.size()).Raw(request.items.Raw(2));
        }
        m_oldLists[path] = entries.Written();
        return {};
    }

    bool MayControl(const Drive& drive, const std::string& path)
    {
        char user[VEV_NAME_SIZE] = {};
        FindWorkstation()->variables[VEV_VAR_USER_NAME].Read(user, sizeof user - 1);
        const RightsList list = ListOf(drive, path);
        const uint16_t item = MatchingItem(user, list);
        const VEV_RIGHTS fixedItems[] = {list.ownerRights, list.groupRights, list.worldRights};
        // Items 1 to 3 index the fixed ones from zero, and the entries start at 4: item 6 takes
        // entries[2].
        const VEV_RIGHTS rights =
            item < kFirstEntry ? fixedItems[item - kOwner] : list.entries[item - kFirstEntry].rights;
        // The first member of the rights holds for folders, the second for files. An administrator
        // of the volume passes even without the control right.
        return ((base::FolderExists(path) ? rights.first : rights.second) & VEV_RIGHT_CONTROL) ||
               m_directory.IsAdministrator(user, VolumeService(drive.service));
    }

    /// The owner comes first, then the entries, then the group.
    uint16_t MatchingItem(const std::string& user, const RightsList& list)
    {
        const auto names = [&](std::span<const char> field) {
            const std::string_view name = base::TextIn(field);
            return MatchesPattern(name, user) || m_directory.IsMember(user, name);
        };
        if (names(list.owner))
            return kOwner;
        // The first entry that fits decides, even if a later one gives more rights.
        for (uint16_t index = 0; index < list.entryCount; ++index) {
            if (names(list.entries[index].name))
                return kFirstEntry + index;
        }
        return names(list.group) ? kGroup : kWorld;
    }

    Network& m_network;
    Directory& m_directory;
    uint8_t m_level = kUsualLevel;
    std::map<std::string, RightsList> m_lists;
    std::map<std::string, Bytes> m_oldLists;
};

const ServiceRegistration<AccessRights> kRegistration;

} // namespace
} // namespace lab

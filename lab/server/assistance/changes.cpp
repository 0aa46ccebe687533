// The change service of directory assistance. All servers share its state, as if it were replicated at once.
#include "lab/server/assistance/index.h"
#include "lab/server/credentials.h"
#include "orvex/dvda_changes.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace lab {
namespace {

constexpr uint16_t kChangePort = 23;
constexpr uint16_t kChangeInterface = 23;

constexpr uint16_t kRebuild = 2;
constexpr uint16_t kPutInclusions = 3;
constexpr uint16_t kGetInclusions = 4;
constexpr uint16_t kGetChanges = 5;
constexpr uint16_t kStartDownload = 10;
constexpr uint16_t kGetChangeList = 11;
constexpr uint16_t kPutPiece = 12;
constexpr uint16_t kGetImagePiece = 15;

constexpr size_t kTextPieceSize = 1024;
// Must stay a multiple of the word size, because GetImagePiece reports its pieces in words.
constexpr size_t kImagePieceSize = 4096;
constexpr size_t kChangesPerBatch = 4;
constexpr uint32_t kEndOfChanges = 16;
constexpr size_t kWordSize = 4;

// Both maps hold the same ids. GetChangeList relies on that when it looks up the operation of each
// attribute.
struct Change {
    IndexEntry entry;
    uint32_t flags = 0;
    std::map<AttributeId, uint32_t> operations;
};

std::string Describe(const Change& change)
{
    std::string text = base::Format("%s flags %u", change.entry.name.c_str(), change.flags);
    for (const auto& [id, value] : change.entry.attributes)
        text += base::Format(" %u:%u=%s", id.first, id.second, value.Text().c_str());
    return text;
}

/// Between a change file's little-endian words and the network's.
Bytes SwapWords(Bytes bytes)
{
    // Swapping twice restores the input, so one function serves both directions. Bytes 12 34 56 78
    // become 78 56 34 12, and a tail shorter than a word stays as it is.
    for (size_t at = 0; at + kWordSize <= bytes.size(); at += kWordSize)
        std::reverse(&bytes[at], &bytes[at] + kWordSize);
    return bytes;
}

/// Reads an uploaded change file; one that is damaged fails the call.
class ChangeFileReader {
public:
    // Keeps a reference, so the file must outlive the reader.
    explicit ChangeFileReader(const Bytes& file) : m_file(file) {}

    std::vector<Change> Changes() const
    {
        constexpr size_t kFirstEntryAt = 36;
        std::vector<Change> changes;
        // Entries form a chain: the word at 36 gives the offset of the first, and the second word
        // of each entry gives the next.
        for (uint32_t at = Word(kFirstEntryAt); at != VEV_DA_NO_BLOCK; at = Word(at + 4)) {
            // An entry takes many bytes, so more entries than the file has bytes means that the
            // chain runs in a circle.
            if (changes.size() > m_file.size())
                Fail(VEV_DA_DAMAGED);
            Change& change = changes.emplace_back();
            change.flags = Word(at);
            const uint32_t block = Word(at + 12);
            // The word read at + 12 has shown that the file reaches at + 16, so the subtraction
            // cannot wrap.
            change.entry.name = Attribute{VEV_ATTR_STRING, Part(at + 16, m_file.size() - at - 16)}.Text();
            // The block's first word is the number of attributes, and their records start 8 bytes
            // in. An entry without a block has none.
            for (uint32_t index = 0; block != VEV_DA_NO_BLOCK && index < Word(block); ++index)
                ReadValue(block + 8, index, change);
        }
        return changes;
    }

private:
    void ReadValue(uint32_t entries, uint32_t index, Change& change) const
    {
        // A record takes 20 bytes: two words of id, then type and element count, operation, and
        // the data's offset from the first record. Index 2 thus starts 40 bytes after it.
        const uint32_t at = entries + 20 * index;
        const AttributeId id{Word(at), Word(at + 4)};
        Attribute value{static_cast<uint16_t>(Word(at + 8))};
        // The low half of this word is the type and the high half the number of elements, which
        // ElementSize turns into bytes.
        if (value.type != VEV_ATTR_NONE)
            value.data = Part(entries + Word(at + 16), (Word(at + 8) >> 16) * value.ElementSize());
        // Integers are words in the file's byte order and must be turned to the network's, while
        // the data of other types stays as it is.
        if (value.type == VEV_ATTR_INTEGER)
            value.data = SwapWords(value.data);
        change.entry.attributes[id] = value;
        change.operations[id] = Word(at + 12);
    }

    Bytes Part(size_t offset, size_t size) const
    {
        // Compared in two steps because offset + size could wrap round and pass.
        if (offset > m_file.size() || size > m_file.size() - offset)
            Fail(VEV_DA_DAMAGED);
        return {m_file.begin() + offset, m_file.begin() + offset + size};
    }

    uint32_t Word(size_t offset) const { return Decoder(SwapWords(Part(offset, kWordSize))).U32(); }

    const Bytes& m_file;
};

std::span<const uint8_t> PieceOf(std::span<const uint8_t> whole, size_t offset, size_t size)
{
    // An offset beyond the end gives an empty piece. Of 2500 bytes, pieces of 1024 at 0, 1024 and
    // 2048 hold 1024, 1024 and 452. The result is a view, so the whole must outlive it.
    whole = whole.subspan(std::min(offset, whole.size()));
    return whole.first(std::min(size, whole.size()));
}

// Uploads arrive in pieces that Collect joins. Apply then updates the shared index, extends the
// list of changes and replaces the image, and downloads read the last two through handles.
class ChangeService {
public:
    explicit ChangeService(Network& network)
        : m_index(network.Service<AssistanceIndex>()), m_directory(network.Service<Directory>()),
          m_credentials(network.Service<Credentials>())
    {
        const std::pair<uint16_t, void (ChangeService::*)(Call&)> procedures[] = {
            {kRebuild, &ChangeService::Rebuild},
            {kPutInclusions, &ChangeService::PutInclusions},
            {kGetInclusions, &ChangeService::GetInclusions},
            {kGetChanges, &ChangeService::GetChanges},
            {kStartDownload, &ChangeService::StartDownload},
            {kGetChangeList, &ChangeService::GetChangeList},
            {kPutPiece, &ChangeService::PutPiece},
            {kGetImagePiece, &ChangeService::GetImagePiece},
        };
        for (const auto& [number, procedure] : procedures)
            network.Serve(kChangePort, kChangeInterface, number, std::bind_front(procedure, this));
        network.OnCommand("assistance.last-upload", [this](const Network::Words&) { return m_lastUpload; });
    }

private:
    void CheckAdministrator(Call& call) const
    {
        // The nonce leads the request, so a procedure must make this check before it reads its own
        // fields. The user must administer the assistance service of the server that was called.
        const std::string* user = m_credentials.UserOf(call.in.Nonce());
        const DirectoryObject* service = m_index.ServiceOn(call.server);
        if (!user || !service || !m_directory.IsAdministrator(*user, service->name))
            Fail(VEV_DV_ACCESS_DENIED);
    }

    /// Adds a piece to the upload of a transfer word, which is 0 for the first. Returns the whole after the last.
    std::optional<Bytes> Collect(uint32_t& transfer, uint32_t number, const Bytes& piece)
    {
        // Counting up first keeps 0 free to mean a new upload. Downloads draw on the same counter.
        if (transfer == 0)
            transfer = ++m_lastHandle;
        auto& pieces = m_uploads[transfer];
        // By number, because a piece whose reply was lost comes again.
        pieces[number == 0 ? UINT32_MAX : number] = piece;
        // Number 0 marks the last piece, and the highest key puts it at the end of the map: pieces
        // 1, 2 and 0 join in that order.
        if (number != 0)
            return std::nullopt;
        Encoder whole;
        for (const auto& [key, part] : pieces)
            whole.Raw(part);
        return whole.Written();
    }

    /// Until the next upload, downloads then get the list of changes in place of an image.
    void Rebuild(Call& call)
    {
        CheckAdministrator(call);
        call.in.U16();
        m_image.clear();
    }

    void PutInclusions(Call& call)
    {
        CheckAdministrator(call);
        const Bytes piece = call.in.Raw(call.in.U16());
        uint32_t transfer = call.in.U16();
        if (const auto whole = Collect(transfer, call.in.U16(), piece))
            m_inclusionText = *whole;
        // The caller needs the transfer word to send its next piece to the same upload.
        call.out.U16(transfer);
    }

    void GetInclusions(Call& call)
    {
        const uint16_t position = call.in.U16();
        const uint16_t cursor = call.in.U16();
        const auto piece = PieceOf(m_inclusionText, position * kTextPieceSize, kTextPieceSize);
        // A short piece ends the text, with 0 as the next position. A text of exactly 1024 bytes
        // takes a second call, which returns an empty piece.
        call.out.U16(piece.size()).Raw(piece).U16(piece.size() < kTextPieceSize ? 0 : position + 1).U16(cursor);
    }

    /// The cursor counts the changes that the caller has been told of.
    void GetChanges(Call& call)
    {
        call.in.U16();
        size_t cursor = call.in.U16();
        const uint16_t position = call.in.U16();
        // With 6 changes, the first call reports 4 and returns cursor 4, the second reports 2 and
        // returns 6, and the third fails here.
        if (cursor >= m_changes.size())
            Fail(VEV_DVDA_NO_MORE_DATA);
        std::string report;
        for (const size_t end = std::min(cursor + kChangesPerBatch, m_changes.size()); cursor < end; ++cursor) {
            const Change& change = m_changes[cursor];
            report += (change.flags & VEV_DA_ENTRY_DELETED ? "Deleted " : "Included ") + change.entry.name + "\r\n";
        }
        call.out.U16(cursor).U16(position + 1).U16(report.size()).Raw(report);
    }

    void PutPiece(Call& call)
    {
        CheckAdministrator(call);
        // The request gives the size in words, not bytes.
        const Bytes piece = call.in.Raw(call.in.U16() * kWordSize);
        uint32_t transfer = call.in.U32();
        const auto whole = Collect(transfer, call.in.U32(), piece);
        // Each piece carries a mode, but only that of the last piece reaches Apply.
        const uint32_t mode = call.in.U32();
        if (whole)
            Apply(*whole, mode);
        call.out.U32(transfer).U32(mode).U32(0);
    }

    void Apply(const Bytes& words, uint32_t mode)
    {
        m_lastUpload = "mode " + std::to_string(mode);
        const Bytes file = SwapWords(words);
        // Changes() reads the whole file before the loop starts, so a damaged one fails before the
        // index or the list of changes is touched.
        for (const Change& change : ChangeFileReader(file).Changes()) {
            if (change.flags & VEV_DA_ENTRY_DELETED)
                m_index.Exclude(change.entry.name);
            else
                m_index.Include(change.entry);
            m_changes.push_back(change);
            m_lastUpload += "; " + Describe(change);
        }
        // Kept in the network's byte order, so GetImagePiece can send it without another swap.
        m_image = words;
    }

    /// Value 5 comes back as it was, and value 4 as the number of changes.
    void StartDownload(Call& call)
    {
        call.in.Raw(28);
        call.out.U32(call.in.U32()).U32(m_changes.size()).U32(++m_lastHandle);
        m_downloads[m_lastHandle] = 0;
        constexpr uint32_t kHeader[] = {0x12345678, 14, 1001, 127, 1002, 0, 1, 0, 0x4000000B, VEV_DA_NO_BLOCK};
        for (const uint32_t word : kHeader)
            call.out.U32(word);
        call.out.U32(0);
    }

    size_t& ProgressOf(uint32_t handle)
    {
        // Checked first because operator[] would create an entry for an unknown handle. The
        // reference returned lets callers advance the progress in place.
        if (!m_downloads.contains(handle))
            Fail(VEV_DA_BAD_HANDLE);
        return m_downloads[handle];
    }

    void GetImagePiece(Call& call)
    {
        call.in.U32();
        size_t& sent = ProgressOf(call.in.U32());
        if (m_image.empty())
            Fail(VEV_DVDA_NO_IMAGE);
        // An image of 5000 bytes goes out as 4096 and 904 bytes, reported as 1024 and 226 words.
        // After that the pieces are empty.
        const auto piece = PieceOf(m_image, sent, kImagePieceSize);
        sent += piece.size();
        call.out.U16(piece.size() / kWordSize).Raw(piece).U32(0);
    }

    void GetChangeList(Call& call)
    {
        size_t& sent = ProgressOf(call.in.U32());
        const auto rest = std::span(m_changes).subspan(std::min(sent, m_changes.size()));
        const auto batch = rest.first(std::min(kChangesPerBatch, rest.size()));
        sent += batch.size();
        call.out.U16(batch.size());
        for (const auto& [entry, flags, operations] : batch) {
            call.out.U16(entry.name.size()).Raw(entry.name).U32(flags).U16(entry.attributes.size());
            for (const auto& [id, value] : entry.attributes)
                WriteValue(call.out.U32(operations.at(id)).U32(id.first).U32(id.second), value);
        }
        // The end mark comes with the last batch: 6 changes go as 4 and then 2 with the mark,
        // while exactly 4 carry it at once.
        call.out.U32(batch.size() == rest.size() ? kEndOfChanges : 0);
    }

    AssistanceIndex& m_index;
    Directory& m_directory;
    Credentials& m_credentials;

    // Grows with every upload that is applied, whereas the image is replaced.
    std::vector<Change> m_changes;
    Bytes m_image; ///< the latest upload, as it travelled
    std::string m_lastUpload;
    Bytes m_inclusionText;
    uint32_t m_lastHandle = 0;
    // By transfer word, then by piece number.
    std::map<uint32_t, std::map<uint32_t, Bytes>> m_uploads;
    // By handle, how much was sent: bytes for an image, entries for a list of changes. One handle
    // must therefore serve only one of the two.
    std::map<uint32_t, size_t> m_downloads;
};

const ServiceRegistration<ChangeService> kRegistration;

} // namespace
} // namespace lab

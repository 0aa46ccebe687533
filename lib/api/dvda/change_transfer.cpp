// Change files on their way to and from the change service. They travel as 32-bit words, names included.
#include "lib/api/directory/attribute_fields.h"
#include "lib/api/dvda/change_file.h"
#include "lib/api/dvda/change_service.h"
#include "lib/api/dvda/disk_storage.h"
#include "platform/base/files.h"

namespace api {
namespace {

constexpr rpc::Procedure kStartDownload = ChangeProcedure(10);
constexpr rpc::Procedure kGetChangeList = ChangeProcedure(11);
constexpr rpc::Procedure kPutPiece = ChangeProcedure(12);
constexpr rpc::Procedure kGetImagePiece = ChangeProcedure(15);

constexpr int kTries = 3;
constexpr size_t kWordsPerPiece = 1024;
constexpr wire::Unused kUnusedWord{4};

// The mode word of an upload
constexpr uint32_t kModify = 0x1;
constexpr uint32_t kMerge = 0x2;
constexpr int kMergeOptionShift = 8;

// What the service expects in a download's requests
constexpr uint32_t kImageForm = 4;
constexpr uint32_t kChangeListForm = 1;
constexpr uint32_t kChangeBatchSize = 4352;
/// Marks the last batch of changes; as a status it says that there are none.
constexpr uint32_t kEndOfChanges = 16;
constexpr Status kDownloadRefused = 64;

constexpr size_t kWorkingBlockSize = 10240;

struct ChangedValue {
    uint32_t operation = 0;
    VEV_ATTR_ID id{};
    TypedValue value;

    void ReadFrom(wire::Reader& reader) { reader(operation, id, value); }
};

struct Change {
    std::vector<char> name;
    uint32_t flags = 0;
    std::vector<ChangedValue> values;

    void ReadFrom(wire::Reader& reader) { reader(wire::List(name), flags, wire::List(values)); }
};

Status Upload(const DvdaSession& session, const wire::Bytes& content, uint32_t mode)
{
    std::vector<uint32_t> words(PadToWord(content.size()) / sizeof(uint32_t));
    std::ranges::copy(content, reinterpret_cast<uint8_t*>(words.data()));

    uint32_t transfer = 0;
    return SendInPieces(words, kWordsPerPiece, [&](std::span<const uint32_t> piece, uint32_t number) {
        // Every try sends the same words, whatever a garbled reply has left in the variables.
        const auto send = [&, sentTransfer = transfer, sentMode = mode] {
            return rpc::Call(session.changePort, kPutPiece,
                             rpc::In(session.nonce, wire::List(piece), sentTransfer, number, sentMode),
                             rpc::Out(transfer, mode, kUnusedWord));
        };
        return TryUpTo(kTries, send) == VEV_OK ? VEV_OK : VEV_DA_UPLOAD_FAILED;
    });
}

/// Values that the entry already has keep their data.
Status Merge(ChangeFile& file, const Change& change)
{
    ChangeEntry entry;
    entry.name = base::TextIn(change.name);
    entry.links.flags = change.flags & ~VEV_DA_ENTRY_LONG_FORM;

    wire::Bytes buffer(kWorkingBlockSize);
    AttributeBlock block = AttributeBlock::Initialize(buffer.data(), buffer.size());
    if (ChangeEntry old; file.Find(entry.name, 0, old) == VEV_OK) {
        entry.links.value = old.links.value;
        if (const Status status = file.LoadBlock(old.links.block, block))
            return status;
    }
    for (const auto& [operation, id, value] : change.values) {
        if (block.Holds(id.vendor, id.attribute))
            continue;
        const auto count = static_cast<uint16_t>(value.Count());
        if (const Status status = block.Add({id.vendor, id.attribute, value.type, count, operation, 0}, value.data))
            return status;
    }
    return file.Put(entry, &block);
}

/// Builds the file in memory, so that a failure leaves nothing behind.
class Download {
public:
    explicit Download(const VEV_PORT& port) : m_port(port) {}

    Status Start(const std::array<uint32_t, 3>& leadingValues, uint32_t& value4, uint32_t& value5)
    {
        uint32_t new4 = 0;
        uint32_t new5 = 0;
        const auto header =
            rpc::Out(kUnusedWord, kUnusedWord, m_header.serviceValueA, kUnusedWord, m_header.serviceValueB,
                     m_header.defaultThird, m_header.defaultSecond, m_header.defaultFirst, kUnusedWord, kUnusedWord);
        const auto start = [&] {
            return rpc::Call(m_port, kStartDownload, rpc::In(wire::Unused{16}, leadingValues, value5, value4),
                             rpc::Out(new5, new4, m_handle, header, kUnusedWord));
        };
        if (const Status status = TryUpTo(kTries, start))
            return status;
        value4 = new4;
        value5 = new5;
        return VEV_OK;
    }

    Status Fetch()
    {
        const Status status = FetchImage();
        return status == VEV_DVDA_NO_IMAGE ? RebuildFromChanges() : status;
    }

    const std::string& Content() const { return m_storage.Content(); }

private:
    Status FetchImage()
    {
        std::vector<uint32_t> words;
        do {
            if (const Status status = rpc::Call(m_port, kGetImagePiece, rpc::In(kImageForm, m_handle, kImageForm),
                                                rpc::Out(wire::List(words, kWordsPerPiece), kUnusedWord)))
                return status;
            m_storage.Write(m_storage.Size(),
                            {reinterpret_cast<const uint8_t*>(words.data()), words.size() * sizeof(uint32_t)});
        } while (!words.empty());
        return VEV_OK;
    }

    Status RebuildFromChanges()
    {
        m_storage = {};
        ChangeFile file(m_storage, m_header);
        file.WriteHeader();
        constexpr wire::Unused kNoStartingPoint{10};
        for (uint32_t marker = 0; marker != kEndOfChanges;) {
            std::vector<Change> changes;
            if (const Status status = rpc::Call(m_port, kGetChangeList,
                                                rpc::In(m_handle, kChangeListForm, kNoStartingPoint, kChangeBatchSize),
                                                rpc::Out(wire::List(changes), marker)))
                return status;
            for (const Change& change : changes) {
                if (const Status status = Merge(file, change))
                    return status;
            }
        }
        return VEV_OK;
    }

    VEV_PORT m_port;
    uint32_t m_handle = 0;
    ChangeHeader m_header{.origin = ChangeHeader::Origin::ChangeList};
    MemoryStorage m_storage;
};

Status DownloadOutcome(Status status)
{
    switch (status) {
    case VEV_OK:
        return VEV_OK;
    case kEndOfChanges:
    case VEV_DVDA_NO_MORE_DATA:
        return VEV_DA_NO_CHANGES;
    case kDownloadRefused:
        return VEV_DA_REFUSED;
    case VEV_UNREACHABLE:
    case VEV_NO_SUCH_PORT:
    case VEV_NO_BUFFERS:
    case VEV_TIMED_OUT:
        return VEV_DA_UNREACHABLE;
    default:
        return VEV_DA_FAILED;
    }
}

} // namespace
} // namespace api

VEV_STATUS WINAPI VevPutDaCngFile(VEV_DVDA_SESSION session, const char* path, uint32_t first, uint32_t second,
                                  uint16_t mergeOption, int modify)
{
    api::DvdaSession checked{};
    if (api::ReadDvdaSession(session, checked) != VEV_OK)
        return VEV_DA_BAD_HANDLE;
    if (!api::AreUsualValues(first, second))
        return VEV_DA_BAD_ARGUMENT;
    const base::FileHandle file = api::OpenShared(path, GENERIC_READ, OPEN_EXISTING);
    if (!file)
        return VEV_DA_CANNOT_OPEN;

    const uint32_t merge = mergeOption != 0 ? api::kMerge | mergeOption << api::kMergeOptionShift : 0;
    return Guarded([&] {
        const auto content = api::DiskStorage(file.Get()).ReadAll();
        return content ? api::Upload(checked, *content, merge | (modify ? api::kModify : 0)) : VEV_DA_FAILED;
    });
}

VEV_STATUS WINAPI VevGetDaCngFile(VEV_DVDA_SESSION session, const char* path, uint32_t value1, uint32_t value2,
                                  uint32_t value3, uint32_t* value4, uint32_t* value5)
{
    api::DvdaSession checked{};
    if (api::ReadDvdaSession(session, checked) != VEV_OK)
        return VEV_DA_BAD_HANDLE;
    if (!path || !value4 || !value5)
        return VEV_DA_BAD_ARGUMENT;
    return api::DownloadOutcome(Guarded([&] {
        api::Download download(checked.changePort);
        // They say how far the caller has come, so they must not move on without the file.
        uint32_t next4 = *value4;
        uint32_t next5 = *value5;
        if (const Status status = download.Start({value1, value2, value3}, next4, next5))
            return status;
        if (const Status status = download.Fetch())
            return status;
        if (!base::WriteWholeFile(path, download.Content()))
            return VEV_DA_CANNOT_OPEN;
        *value4 = next4;
        *value5 = next5;
        return VEV_OK;
    }));
}

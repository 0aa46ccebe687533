// The change service's texts, which are its change report and its inclusion list, and its rebuild.
#include "lib/api/dvda/change_service.h"
#include "lib/api/dvda/disk_storage.h"
#include "lib/api/dvda/inclusion_file.h"
#include "lib/wire/port.h"
#include "platform/base/files.h"

namespace api {
namespace {

constexpr rpc::Procedure kRebuild = ChangeProcedure(2);
constexpr rpc::Procedure kPutInclusions = ChangeProcedure(3);
constexpr rpc::Procedure kGetInclusions = ChangeProcedure(4);
constexpr rpc::Procedure kGetChanges = ChangeProcedure(5);

constexpr int kTries = 2;
constexpr size_t kPieceSize = 1024;

/// A text that is being fetched.
struct Text {
    wire::Bytes content;
    uint16_t cursor = 0;
    uint16_t position = 0;

    void Append(const Text& piece)
    {
        content.insert(content.end(), piece.content.begin(), piece.content.end());
        cursor = piece.cursor;
        position = piece.position;
    }
};

Status FetchChanges(const VEV_PORT& port, uint16_t kind, Text& text)
{
    for (bool first = true;; first = false) {
        Text piece;
        if (const Status status =
                rpc::Call(port, kGetChanges, rpc::In(kind, text.cursor, text.position),
                          rpc::Out(piece.cursor, piece.position, wire::List(piece.content, kPieceSize))))
            return status == VEV_DVDA_NO_MORE_DATA && !first ? VEV_OK : status;
        text.Append(piece);
    }
}

Status FetchInclusions(const VEV_PORT& port, uint16_t kind, Text& text)
{
    do {
        Text piece;
        const auto fetch = [&] {
            return rpc::Call(port, kGetInclusions, rpc::In(text.position, text.cursor, kind),
                             rpc::Out(wire::List(piece.content, kPieceSize), piece.position, piece.cursor));
        };
        if (const Status status = TryUpTo(kTries, fetch))
            return status;
        text.Append(piece);
    } while (text.position != 0);
    return VEV_OK;
}

/// Takes the blanks off the end of each line, in place. False when the name is empty or still holds one.
bool TrimFileName(char* name)
{
    std::vector<std::string> lines;
    for (const std::string_view line : base::Split(name, '\n'))
        lines.emplace_back(line.substr(0, line.find_last_not_of(' ') + 1));
    const std::string trimmed = base::Join(lines, "\n");
    base::CopyText({name, trimmed.size() + 1}, trimmed);
    return !trimmed.empty() && trimmed.find(' ') == trimmed.npos;
}

/// The file and the cursor change only once the whole text has arrived.
Status FetchIntoFile(decltype(FetchChanges)* fetch, VEV_DVDA_SESSION handle, char* fileName, uint16_t* cursor,
                     uint16_t kind, Status notWritten)
{
    DvdaSession session{};
    if (const Status status = ReadDvdaSession(handle, session))
        return status;
    if (!cursor)
        return VEV_BAD_ARGUMENT;
    if (!fileName || !TrimFileName(fileName))
        return VEV_DVDA_BAD_FILE_NAME;
    const bool existed = base::FileExists(fileName);
    base::FileHandle file = OpenShared(fileName, GENERIC_WRITE, OPEN_ALWAYS);
    if (!file)
        return existed ? VEV_DVDA_CANNOT_CREATE : VEV_DVDA_BAD_FILE_NAME;

    Text text{.content = {}, .cursor = *cursor};
    const Status status = fetch(session.changePort, kind, text);
    if (status != VEV_OK && status != VEV_DVDA_NO_MORE_DATA) {
        file.Reset();
        if (!existed)
            DeleteFileA(fileName);
        return status;
    }
    if (!DiskStorage(file.Get()).ReplaceAll(text.content))
        return notWritten;
    *cursor = text.cursor;
    return status;
}

Status SendInclusions(const DvdaSession& session, const wire::Bytes& content)
{
    uint16_t transfer = 0;
    return SendInPieces(content, kPieceSize, [&](wire::ByteView piece, uint16_t number) {
        return TryUpTo(kTries, [&, sentTransfer = transfer] {
            return rpc::Call(session.changePort, kPutInclusions,
                             rpc::In(session.nonce, wire::List(piece), sentTransfer, number), rpc::Out(transfer));
        });
    });
}

} // namespace
} // namespace api

VEV_STATUS WINAPI VevGetDvdaChanges(VEV_DVDA_SESSION session, char* fileName, uint16_t* cursor, uint8_t kind)
{
    return Guarded([&] {
        return api::FetchIntoFile(api::FetchChanges, session, fileName, cursor, kind, VEV_DVDA_REPORT_NOT_WRITTEN);
    });
}

VEV_STATUS WINAPI VevGetDvdaInclusion(VEV_DVDA_SESSION session, char* fileName, uint16_t* cursor, uint16_t kind)
{
    return Guarded([&] {
        return api::FetchIntoFile(api::FetchInclusions, session, fileName, cursor, kind,
                                  VEV_DVDA_INCLUSIONS_NOT_WRITTEN);
    });
}

VEV_STATUS WINAPI VevSetDvdaInclusion(VEV_DVDA_SESSION session, const char* path, uint32_t* lines)
{
    api::DvdaSession checked{};
    if (const Status status = api::ReadDvdaSession(session, checked))
        return status;
    if (api::Name user; const Status status = api::ReadUserName(user))
        return status;
    const base::FileHandle file = api::OpenShared(path, GENERIC_READ, OPEN_EXISTING);
    if (!file)
        return VEV_DVDA_BAD_FILE_NAME;

    return Guarded([&] {
        const auto content = api::DiskStorage(file.Get()).ReadAll();
        if (!content)
            return VEV_DVDA_INCLUSIONS_NOT_READ;
        uint32_t linesRead = 0;
        const Status status =
            api::CheckInclusions({reinterpret_cast<const char*>(content->data()), content->size()}, linesRead);
        api::GiveValue(linesRead, lines);
        return status ? status : api::SendInclusions(checked, *content);
    });
}

VEV_STATUS WINAPI VevRebuildDvda(const VEV_PORT* service, uint16_t kind)
{
    if (!service)
        return VEV_BAD_ARGUMENT;
    VEV_NONCE nonce{};
    if (const Status status = VevGetNonce(&nonce))
        return status;
    const wire::Address address = wire::AddressOf(*service);
    const bool native = address.family == VEV_FAMILY_NATIVE;
    return rpc::Call(native ? wire::ServerPort(address.network, api::kDvdaChangePort) : *service, api::kRebuild,
                     rpc::In(nonce, kind));
}

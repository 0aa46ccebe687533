// The attributes that a file service keeps beyond those that Windows sees.
#include "lib/api/directory/caller_text.h"
#include "lib/wire/port.h"
#include "lib/wire/rpc.h"
#include "orvex/convert.h"
#include "orvex/files.h"
#include "orvex/mappings.h"
#include "orvex/workstation.h"
#include "platform/base/files.h"

namespace wire {

// The order of the fields here is their order in the message, so it must not be rearranged.
void Fields(auto& io, Record<VEV_FILE_ATTRS> auto& record)
{
    io(record.name, record.secondText, record.thirdText, record.leadingValues, record.attributes,
       record.trailingValues);
}

} // namespace wire

namespace api {
namespace {

constexpr rpc::Interface kFileAttributes{469, 2};
constexpr rpc::Procedure kReadAttributes{kFileAttributes, 4, 75_ticks};
constexpr rpc::Procedure kWriteAttributes{kFileAttributes, 5, 75_ticks};

// Includes room for a terminator: Resolve accepts directories of up to 127 characters.
constexpr size_t kDirectorySize = 128;
/// Both the name space and the number of files, in every request.
constexpr uint32_t kOne = 1;

/// A file as its service knows it.
struct RemoteFile {
    VEV_PORT port{};
    VEV_NONCE nonce{};
    std::string directory; ///< between backslashes
    std::string name;

    void WriteTo(wire::Writer& writer) const
    {
        // A length byte, the name and a zero: "A.TXT" becomes 05, the five characters, 00. The
        // single byte is the reason why Resolve refuses names longer than UINT8_MAX.
        const std::string counted = static_cast<char>(name.size()) + name + '\0';
        writer(nonce, kOne, wire::Text(directory, kDirectorySize), wire::List(counted), kOne);
    }
};

// For drive Z the port comes from a call of its own; `given` is not looked at, and `root` stays as
// the caller initialised it. For other drives the mapping is needed even with a given port,
// because it supplies the root.
Status FindService(VEV_DV_SESS* session, const VEV_PORT* given, uint32_t drive, char* root, VEV_PORT& port)
{
    if (drive == VEV_DRIVE_Z)
        return VevGetDriveZPort(&port);
    char service[VEV_NAME_SIZE] = {};
    if (const Status status = VevGetDriveMapping(drive, service, root))
        return status;
    Convert(session, Conversion::FromPc, service);
    // A null pointer and a null port mean the same: look the port up by the service's name.
    port = given ? *given : wire::kNullPort;
    return port == wire::kNullPort ? VevGetSRpcPort(session, service, &port, nullptr, nullptr) : VEV_OK;
}

Status Resolve(VEV_DV_SESS* session, const VEV_PORT* service, std::string_view path, RemoteFile& file)
{
    const char letter = path.empty() ? '\0' : base::ToUpper(path.front());
    // Only paths with a drive letter pass, since the letter leads to the service. An empty path
    // has letter '\0' and fails the first test, before substr(1) could throw.
    if (letter < 'A' || letter > 'Z' || !path.substr(1).starts_with(':'))
        return VEV_FILE_BAD_PATH;
    char root[VEV_DRIVE_ROOT_SIZE] = {};
    if (const Status status = FindService(session, service, letter - 'A' + 1, root, file.port))
        return status;

    std::string full = base::JoinPath(base::JoinPath("\\", base::TextIn(root)), path.substr(2));
    VevConvLatin1ToPcm(full.data());
    full = base::ToUpper(full);
    // "\DATA\DOCS\A.TXT" splits into "\DATA\DOCS\" and "A.TXT". A path that ends in a backslash
    // leaves no name, and "." stands for the directory itself.
    const size_t nameAt = full.rfind('\\') + 1;
    file.directory = full.substr(0, nameAt);
    file.name = nameAt < full.size() ? full.substr(nameAt) : ".";
    // Cut short, either would name another file.
    if (file.directory.size() >= kDirectorySize || file.name.size() > UINT8_MAX)
        return VEV_FILE_BAD_PATH;
    // Without a credential it is for the service to refuse.
    VevGetNonce(&file.nonce);
    return VEV_OK;
}

// Sends the file's description followed by `in`, and reads `out` followed by the service's result
// and four bytes that are skipped. The result counts only if the call itself succeeded. Resolve
// runs inside Guarded too, as it builds strings.
Status CallFileService(VEV_DV_SESS* session, const VEV_PORT* service, const char* path, const rpc::Procedure& procedure,
                       const auto& in, const auto& out)
{
    return Guarded([&] {
        RemoteFile file;
        if (const Status status = Resolve(session, service, base::OrEmpty(path), file))
            return status;
        uint32_t result = 0;
        const Status status =
            rpc::Call(file.port, procedure, rpc::In(file, in), rpc::Out(out, result, wire::Unused{4}));
        return status ? status : static_cast<Status>(result);
    });
}

} // namespace
} // namespace api

VEV_STATUS WINAPI VevGetFileAttributes(VEV_DV_SESS* session, const VEV_PORT* service, const char* path,
                                       VEV_FILE_ATTRS* record)
{
    if (!record)
        return VEV_BAD_ARGUMENT;
    // `record` is written only when a list with at least one record was read; otherwise it keeps
    // what the caller had in it. Further records are ignored.
    const auto takeFirst = [&](wire::Reader& reader) {
        std::vector<VEV_FILE_ATTRS> records;
        if (reader(wire::List(records)) && !records.empty())
            *record = records.front();
    };
    return api::CallFileService(session, service, path, api::kReadAttributes, rpc::In(), takeFirst);
}

VEV_STATUS WINAPI VevSetFileAttributes(VEV_DV_SESS* session, const VEV_PORT* service, const char* path,
                                       uint32_t attributes)
{
    // The procedure takes the attributes as a list, here with a single element.
    const std::array values{attributes};
    return api::CallFileService(session, service, path, api::kWriteAttributes, rpc::In(wire::List(values)), rpc::Out());
}

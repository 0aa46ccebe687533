// The attribute words that the file services keep for the files of their volumes.
#include "lab/server/credentials.h"
#include "lab/server/directory/names.h"
#include "lab/server/server_service/hosted_services.h"
#include "lab/shared/drives.h"

namespace lab {
namespace {

constexpr uint16_t kFileAttributes = 469;
constexpr uint16_t kRead = 4;
constexpr uint16_t kWrite = 5;

class FileAttributes {
public:
    explicit FileAttributes(Network& network)
        : m_services(network.Service<HostedServices>()), m_credentials(network.Service<Credentials>())
    {
        network.Serve(kAnyPort, kFileAttributes, kRead, [this](Call& call) { Read(call); });
        network.Serve(kAnyPort, kFileAttributes, kWrite, [this](Call& call) { Write(call); });
    }

private:
    struct File {
        std::string name;
        std::string path; ///< on the lab's own disk
        uint32_t status = ERROR_SUCCESS;
    };

    // Reads the part that both calls share. A missing file or an unknown nonce is kept as a status
    // instead of failing the call, because both replies carry the status themselves.
    File ReadFile(Call& call) const
    {
        const HostedService* service = m_services.At(call.server, call.port);
        if (!service)
            Reject(VEV_NO_SUCH_PROCEDURE);
        const bool known = m_credentials.UserOf(call.in.Nonce());
        call.in.U32();
        const std::string folder = call.in.Text();
        const Bytes counted = call.in.Raw(call.in.U16());
        call.in.U32();
        // The field is a length byte, the name and one closing byte: "AB" takes 4 bytes, with 2 in
        // front. The test for empty must come first, as front() needs an element.
        if (counted.empty() || counted.size() != counted.front() + 2u)
            Reject(VEV_BAD_MESSAGE);

        File file{{counted.begin() + 1, counted.end() - 1}};
        file.path = VolumePath(service->name, PcToLatin1(folder + file.name));
        if (!known)
            file.status = ERROR_ACCESS_DENIED;
        else if (GetFileAttributesA(file.path.c_str()) == INVALID_FILE_ATTRIBUTES)
            file.status = ERROR_FILE_NOT_FOUND;
        return file;
    }

    void Read(Call& call)
    {
        const File file = ReadFile(call);
        call.out.U16(file.status == ERROR_SUCCESS);
        if (file.status == ERROR_SUCCESS) {
            // The first read takes the word from the disk and keeps it; emplace leaves a word that
            // is already there alone, so later reads return what was kept or written.
            const uint32_t word = m_words.emplace(file.path, GetFileAttributesA(file.path.c_str())).first->second;
            call.out.Text(file.name).Text(file.name).Text(file.name).Zeros(12).U32(word).Zeros(12);
        }
        call.out.U32(file.status).U32(0);
    }

    void Write(Call& call)
    {
        const File file = ReadFile(call);
        call.in.U16();
        // The word is taken from the call whatever the status. It is stored only here; the
        // attributes on the disk do not change.
        if (const uint32_t word = call.in.U32(); file.status == ERROR_SUCCESS)
            m_words[file.path] = word;
        call.out.U32(file.status).U32(0);
    }

    HostedServices& m_services;
    Credentials& m_credentials;
    std::map<std::string, uint32_t> m_words;
};

const ServiceRegistration<FileAttributes> kRegistration;

} // namespace
} // namespace lab

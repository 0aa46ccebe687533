// Damages a sound archive of three volumes and reads it as the installer does. Runs on the host, under sanitizers.
#include "installer/archive/checksum.h"
#include "installer/archive/multi_file.h"
#include "lab/addon/packer/packer.h"

#include <fuzzer/FuzzedDataProvider.h>
#include <unistd.h>

#include <cstdio>
#include <cstdlib>
#include <fstream>
#include <sstream>

namespace {

using namespace installer;

void Require(bool condition, const char* what)
{
    if (condition)
        return;
    std::fprintf(stderr, "%s\n", what);
    std::abort();
}

std::string Words(int count)
{
    std::string text;
    for (int i = 0; i < count; ++i)
        text += std::to_string(i * count % 97) + ' ';
    return text;
}

const std::vector<lab::PackedFile> kMembers{
    {"skipped.txt", Words(40), kNoDestination, kMethodDeflated},
    {"docs\\deflated.txt", Words(3000), 0, kMethodDeflated, 2},
    {"empty.txt", ""},
    {"stored.txt", Words(100), 0, kMethodStored, 2},
};

struct TemporaryFile {
    ~TemporaryFile() { std::remove(path.c_str()); }

    std::string Content() const { return (std::ostringstream() << std::ifstream(path).rdbuf()).str(); }

    const std::string path = "extracted." + std::to_string(getpid());
};

class MemoryArchive : public CMultiFile {
public:
    explicit MemoryArchive(std::vector<std::string> volumes) : m_volumes(std::move(volumes)) {}

    /// False when there is none.
    bool OpenNextVolume()
    {
        if (m_next == m_volumes.size())
            return false;
        m_unread = m_volumes[m_next++];
        ReadFileHeader();
        return true;
    }

private:
    size_t RawRead(std::span<uint8_t> buffer) override
    {
        const size_t count = m_unread.copy(reinterpret_cast<char*>(buffer.data()), buffer.size());
        m_unread.remove_prefix(count);
        return count;
    }

    bool OnLimit() override { return !IsContinued() || !OpenNextVolume(); }

    const std::vector<std::string> m_volumes;
    size_t m_next = 0;
    std::string_view m_unread;
};

std::vector<std::string> DamagedVolumes(FuzzedDataProvider& input)
{
    static const std::vector<std::string> sound = lab::PackArchive(kMembers);
    std::vector<std::string> volumes = sound;
    while (input.remaining_bytes() > 0) {
        std::string& volume = volumes[input.ConsumeIntegralInRange<size_t>(0, volumes.size() - 1)];
        const size_t place = input.ConsumeIntegralInRange<size_t>(0, volume.size());
        const std::string bytes = input.ConsumeRandomLengthString(sizeof(EntryHeader));
        // As many bytes give way as come, or any number.
        volume.replace(place, input.ConsumeBool() ? input.ConsumeIntegral<uint16_t>() : bytes.size(), bytes);
    }
    return volumes;
}

void CheckExtracted(const CMultiFileEntry& entry, const std::string& content)
{
    for (const lab::PackedFile& member : kMembers) {
        const uint32_t checksum =
            AddToChecksum(0, {reinterpret_cast<const uint8_t*>(member.content.data()), member.content.size()});
        if (checksum != 0 && checksum == entry.header.checksum)
            Require(content == member.content, "a damaged file passed for good");
    }
    if (entry.header.method == kMethodDeflated)
        Require(content.size() == entry.header.fileSize, "a file of the wrong size passed for good");
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* data, size_t size)
{
    static const TemporaryFile output;
    FuzzedDataProvider input(data, size);
    MemoryArchive archive(DamagedVolumes(input));
    try {
        archive.OpenNextVolume();
        for (CMultiFileEntry entry; archive.NextEntry(entry);) {
            const std::string name = entry.FileName();
            Require(name.find_first_of("\\/:\r\n") == name.npos && name.find_first_not_of(". ") != name.npos,
                    "a name leads out of its destination");
            if (entry.header.destination == kNoDestination)
                continue;
            entry.SetOutputPath(output.path);
            archive.Extract(entry);
            CheckExtracted(entry, output.Content());
        }
    } catch (const CXException&) {
    }
    return 0;
}

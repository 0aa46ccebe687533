#include "lab/addon/packer/packer.h"

#include "installer/archive/multi_file.h"

#include <ctime>
#include <filesystem>

namespace lab {
namespace {

using namespace installer;

std::span<const uint8_t> BytesOf(const std::string& text)
{
    return {reinterpret_cast<const uint8_t*>(text.data()), text.size()};
}

template <typename Header>
std::string TextOf(const Header& header)
{
    return {reinterpret_cast<const char*>(&header), sizeof header};
}

class MemoryFile : public CVolumeFile {
public:
    size_t RawRead(std::span<uint8_t> buffer) override
    {
        return content.copy(reinterpret_cast<char*>(buffer.data()), buffer.size(), ReadCount());
    }
    void RawWrite(std::span<const uint8_t> bytes) override
    {
        content.append(reinterpret_cast<const char*>(bytes.data()), bytes.size());
    }

    std::string content;
};

void WriteOnDiskette(const std::string& folder, size_t diskette, const PackedFile& file)
{
    const std::string directory = folder + (diskette < 10 ? "/DISK0" : "/DISK") + std::to_string(diskette);
    const std::string path = directory + '/' + file.name;
    std::filesystem::create_directories(directory);
    CInstallFile output;
    output.OpenForWrite(path);
    output.Write(BytesOf(file.content));
    output.Close();
    WriteFileStatus(path, {.modifyTime = file.modifyTime, .attributes = static_cast<uint8_t>(file.attributes)});
}

std::string EntryLine(const std::string& name, size_t size, bool isArchive, size_t files, int destination)
{
    return name + '=' + std::to_string(size) + (isArchive ? "|1|" : "|0|") + std::to_string(files) + "|1|" +
           std::to_string(destination) + "|\r\n";
}

} // namespace

std::vector<std::string> PackArchive(const std::vector<PackedFile>& members)
{
    std::vector<std::string> volumes{TextOf(FileHeader())};
    for (const PackedFile& member : members) {
        MemoryFile unpacked;
        MemoryFile stored;
        unpacked.content = member.content;
        CMultiFile::CreateCodec(member.method)->Compress(unpacked, stored);
        const std::string& data = stored.content;

        EntryHeader header{.modifyTime = member.modifyTime,
                           .fileSize = static_cast<uint32_t>(member.content.size()),
                           .storedSize = static_cast<uint32_t>(data.size()),
                           .checksum = unpacked.Checksum(),
                           .method = member.method,
                           .destination = member.destination,
                           .attributes = member.attributes,
                           .continued = member.volumes > 1};
        member.name.copy(header.name, sizeof header.name);
        volumes.back() += TextOf(header);

        const size_t share = data.size() / member.volumes;
        for (int piece = 0; piece < member.volumes; ++piece) {
            if (piece > 0)
                volumes.push_back(TextOf(FileHeader()));
            volumes.back() += data.substr(piece * share, piece + 1 < member.volumes ? share : data.npos);
        }
    }
    return volumes;
}

void WriteDiskettes(const std::string& folder, const std::string& profile, const std::vector<PackedFile>& plainFiles,
                    const std::vector<PackedFile>& members)
{
    std::string section = "\r\n[Program]\r\n";
    for (const PackedFile& file : plainFiles) {
        WriteOnDiskette(folder, 1, file);
        section += EntryLine(file.name, file.content.size(), false, 1, file.destination);
    }

    size_t diskette = 0;
    std::string name = kArchiveName;
    for (const std::string& volume : PackArchive(members)) {
        WriteOnDiskette(folder, ++diskette, {name, volume});
        name = CMultiFile::IncrementName(name);
    }
    size_t size = 0;
    for (const PackedFile& member : members)
        size += member.content.size();
    section += EntryLine(kArchiveName, size, true, members.size(), 0);

    // The profile functions keep what they read of a file for as long as its time stays the same.
    const auto now = static_cast<uint32_t>(std::time(nullptr));
    WriteOnDiskette(folder, 1, {.name = "install.ini", .content = profile + section, .modifyTime = now});
}

} // namespace lab

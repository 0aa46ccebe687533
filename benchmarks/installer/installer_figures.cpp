#include "benchmarks/support/figures.h"

#include "installer/archive/multi_file.h"
#include "lab/addon/packer/packer.h"
#include "platform/base/files.h"

#include <zlib.h>

#include <algorithm>

namespace {

using namespace installer;

constexpr size_t kMegabyte = 1 << 20;
constexpr char kOutput[] = "C:\\unpacked";

/// An archive of one deflated member, which is made of a real program.
std::string WriteArchive(size_t megabytes)
{
    const std::string program = base::ReadWholeFile("C:\\Lab\\labserver.exe").value();
    std::string content;
    while (content.size() < megabytes * kMegabyte)
        content += program;
    content.resize(megabytes * kMegabyte);

    const std::string path = "C:\\archive" + std::to_string(megabytes);
    const std::string volume = lab::PackArchive({{"member", content, 0, kMethodDeflated}}).front();
    bench::Check(!base::WriteWholeFile(path, volume), "writing the archive");
    return path;
}

void Unpack(CMultiFile& archive, const std::string& path)
{
    CMultiFileEntry entry;
    archive.OpenArchive(path);
    bench::Check(!archive.NextEntry(entry), "reading the header");
    entry.SetOutputPath(kOutput);
    archive.Extract(entry);
}

/// With buffers of the codec's size.
void InflateWithBareZlib(const std::string& path)
{
    uint8_t input[4096];
    uint8_t output[4096];
    NativeFile source;
    NativeFile sink;
    source.Open(path);
    sink.Create(kOutput);
    source.Read({input, sizeof(FileHeader) + sizeof(EntryHeader)});

    z_stream stream{};
    int status = inflateInit(&stream);
    while (status == Z_OK) {
        stream.next_out = output;
        stream.avail_out = sizeof output;
        while (status == Z_OK && stream.avail_out > 0) {
            if (stream.avail_in == 0) {
                stream.next_in = input;
                stream.avail_in = source.Read(input);
            }
            status = inflate(&stream, Z_NO_FLUSH);
        }
        sink.Write({output, stream.next_out});
    }
    inflateEnd(&stream);
    bench::Check(status != Z_STREAM_END, "inflating");
}

class HeapWatchingArchive : public CMultiFile {
public:
    size_t peak = 0;

private:
    static constexpr int kBlocksPerLook = 16;

    void OnBlock() override
    {
        if (++m_blocks % kBlocksPerLook == 0)
            peak = std::max(peak, bench::HeapBytes());
    }

    int m_blocks = 0;
};

/// Beyond what the process held before.
double PeakHeap(const std::string& path)
{
    const size_t before = bench::HeapBytes();
    HeapWatchingArchive archive;
    Unpack(archive, path);
    return archive.peak - before;
}

} // namespace

void bench::Measure(const lab::Lab&)
{
    const std::string large = WriteArchive(32);
    const auto unpack = [&] {
        CMultiFile archive;
        Unpack(archive, large);
    };
    Report("unpack_vs_zlib", Ratio(
                                 unpack, [&] { InflateWithBareZlib(large); }, 7));
    Report("unpack_memory_32m_vs_1m", PeakHeap(large) / PeakHeap(WriteArchive(1)));
}

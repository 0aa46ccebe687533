#include "attredit/documents/file_transfer.h"

#include "attredit/resources/resource.h"

#include <fstream>

namespace attredit {
namespace {

constexpr size_t kPieceSize = 4096;

void Check(const std::ios& file, UINT complaint, const std::string& path)
{
    if (!file)
        throw std::runtime_error(appfw::SubstituteText(complaint, path));
}

} // namespace

std::optional<std::string> ReadInPieces(const std::string& path, CProgressDlg& progress)
{
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    const uint64_t length = file.tellg();
    Check(file.seekg(0), IDS_FILE_NOT_READ, path);

    std::string content;
    while (progress.Advance(content.size(), length)) {
        char piece[kPieceSize];
        const size_t size = std::min<uint64_t>(kPieceSize, length - content.size());
        if (size == 0)
            return content;
        Check(file.read(piece, size), IDS_FILE_NOT_READ, path);
        content.append(piece, size);
    }
    return std::nullopt;
}

void WriteInPieces(const std::string& path, std::string_view content, CProgressDlg& progress)
{
    std::ofstream file(path, std::ios::binary);
    for (size_t done = 0; file && progress.Advance(done, content.size()) && done < content.size();) {
        const std::string_view piece = content.substr(done, kPieceSize);
        file << piece << std::flush;
        done += piece.size();
    }
    file.close();
    Check(file, IDS_FILE_NOT_WRITTEN, path);
}

} // namespace attredit

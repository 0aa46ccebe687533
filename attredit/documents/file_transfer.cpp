/*
 * Reads a file whole, asking the progress dialog before each piece whether to go on.
 */
#include "attredit/documents/file_transfer.h"

#include "attredit/resources/resource.h"

#include <fstream>

namespace attredit {
namespace {

constexpr size_t kPieceSize = 4096;

void Check(const std::ios& file, const std::string& path)
{
    if (!file)
        throw std::runtime_error(appfw::SubstituteText(IDS_FILE_NOT_READ, path));
}

} // namespace

std::optional<std::string> ReadInPieces(const std::string& path, CProgressDlg& progress)
{
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    const uint64_t length = file.tellg();
    // A file that did not open fails here too, before its meaningless length is used.
    Check(file.seekg(0), path);

    std::string content;
    while (progress.Advance(content.size(), length)) {
        char piece[kPieceSize];
        // A file of 10000 bytes comes in pieces of 4096, 4096 and 1808. The next size is 0, which
        // ends the loop.
        const size_t size = std::min<uint64_t>(kPieceSize, length - content.size());
        if (size == 0)
            return content;
        Check(file.read(piece, size), path);
        content.append(piece, size);
    }
    return std::nullopt;
}

} // namespace attredit

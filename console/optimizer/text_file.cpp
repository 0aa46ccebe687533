#include "console/optimizer/text_file.h"

#include <share.h>

namespace optimizer {

bool TextFile::Append(const std::string& path)
{
    constexpr size_t kPieceSize = 8192;
    const decltype(m_file) source(_fsopen(path.c_str(), "rt", _SH_DENYWR));
    if (!source)
        return false;
    char piece[kPieceSize];
    while (const size_t size = std::fread(piece, 1, sizeof piece, source.Get()))
        Write({piece, size});
    return !std::ferror(source.Get());
}

} // namespace optimizer

#include "client/shell/common/selection.h"

#include "platform/base/scope_exit.h"
#include "platform/base/wide_strings.h"

#include <shellapi.h>

#include <cstring>

namespace shell {
namespace {

/// The data in one format, as global memory.
class Medium {
public:
    Medium(IDataObject& data, UINT format)
    {
        FORMATETC wanted{static_cast<CLIPFORMAT>(format), nullptr, DVASPECT_CONTENT, -1, TYMED_HGLOBAL};
        if (FAILED(data.GetData(&wanted, &m_medium)))
            m_medium = {};
    }
    Medium(const Medium&) = delete;
    Medium& operator=(const Medium&) = delete;
    ~Medium() { ReleaseStgMedium(&m_medium); }

    /// Null when the data object has none.
    HGLOBAL Block() const { return m_medium.tymed == TYMED_HGLOBAL ? m_medium.hGlobal : nullptr; }

private:
    STGMEDIUM m_medium{};
};

std::optional<std::string> TextAt(std::string_view block, DWORD offset)
{
    if (offset == 0)
        return "";
    const size_t end = block.find('\0', offset);
    return end == block.npos ? std::nullopt : std::optional(std::string(block.substr(offset, end - offset)));
}

} // namespace

std::optional<NetResource> SelectedNetResource(IDataObject& data)
{
    const Medium medium(data, RegisterClipboardFormatA(kNetResourceFormat));
    const void* start = medium.Block() ? GlobalLock(medium.Block()) : nullptr;
    if (!start)
        return std::nullopt;
    const base::ScopeExit unlock([&] { GlobalUnlock(medium.Block()); });
    const std::string_view block(static_cast<const char*>(start), GlobalSize(medium.Block()));

    NetResourceBlock first;
    if (block.size() < sizeof first)
        return std::nullopt;
    std::memcpy(&first, start, sizeof first);
    const auto remoteName = TextAt(block, first.remoteName);
    const auto provider = TextAt(block, first.provider);
    if (first.count == 0 || !remoteName || !provider)
        return std::nullopt;
    return NetResource{first.displayType, *remoteName, *provider};
}

std::string SelectedFile(IDataObject& data)
{
    constexpr UINT kCountOfFiles = 0xFFFFFFFF;
    const Medium medium(data, CF_HDROP);
    const auto files = static_cast<HDROP>(medium.Block());
    wchar_t path[MAX_PATH];
    if (!files || DragQueryFileW(files, kCountOfFiles, nullptr, 0) != 1 ||
        DragQueryFileW(files, 0, nullptr, 0) >= MAX_PATH || !DragQueryFileW(files, 0, path, MAX_PATH))
        return {};
    // A name that has lost characters may be another file's.
    const std::string narrow = base::Narrow(path);
    return base::Widen(narrow) == path ? narrow : "";
}

} // namespace shell

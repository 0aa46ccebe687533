#include "lib/api/dvda/disk_storage.h"

namespace api {

base::FileHandle OpenShared(const char* path, DWORD access, DWORD disposition)
{
    if (!path)
        return {};
    return base::FileHandle(CreateFileA(path, access, FILE_SHARE_READ | FILE_SHARE_WRITE | FILE_SHARE_DELETE, nullptr,
                                        disposition, FILE_ATTRIBUTE_NORMAL, nullptr));
}

uint32_t DiskStorage::Size() const
{
    const DWORD size = GetFileSize(m_file, nullptr);
    return size == INVALID_FILE_SIZE ? 0 : size;
}

std::optional<size_t> DiskStorage::Read(uint32_t offset, std::span<uint8_t> buffer) const
{
    DWORD count = 0;
    if (!Seek(offset) || !ReadFile(m_file, buffer.data(), buffer.size(), &count, nullptr))
        return std::nullopt;
    return count;
}

bool DiskStorage::Write(uint32_t offset, wire::ByteView bytes)
{
    DWORD count = 0;
    return Seek(offset) && (bytes.empty() || WriteFile(m_file, bytes.data(), bytes.size(), &count, nullptr)) &&
           count == bytes.size();
}

std::optional<wire::Bytes> DiskStorage::ReadAll() const
{
    wire::Bytes content(Size());
    if (!content.empty() && Read(0, content) != content.size())
        return std::nullopt;
    return content;
}

bool DiskStorage::ReplaceAll(wire::ByteView bytes)
{
    return Write(0, bytes) && SetEndOfFile(m_file);
}

bool DiskStorage::Seek(uint32_t offset) const
{
    return SetFilePointerEx(m_file, LARGE_INTEGER{.QuadPart = offset}, nullptr, FILE_BEGIN);
}

} // namespace api

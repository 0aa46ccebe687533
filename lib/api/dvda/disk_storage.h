// A file as Storage.
#pragma once

#include "lib/api/dvda/storage.h"
#include "platform/base/handle.h"

namespace api {

/// Shared with everybody, because callers send a change file by its path while they still have it open.
base::FileHandle OpenShared(const char* path, DWORD access, DWORD disposition);

/// Unbuffered. The handle stays the caller's.
class DiskStorage final : public Storage {
public:
    explicit DiskStorage(HANDLE file) : m_file(file) {}

    uint32_t Size() const override;
    std::optional<size_t> Read(uint32_t offset, std::span<uint8_t> buffer) const override;
    bool Write(uint32_t offset, wire::ByteView bytes) override;

    std::optional<wire::Bytes> ReadAll() const;
    bool ReplaceAll(wire::ByteView bytes);

private:
    bool Seek(uint32_t offset) const;

    HANDLE m_file;
};

} // namespace api

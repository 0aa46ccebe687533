// Bytes that can be read and written at any offset: a file, or its image in memory. Free of windows.h.
#pragma once

#include "lib/wire/codec.h"

#include <algorithm>
#include <optional>
#include <string>

namespace api {

class Storage {
public:
    virtual ~Storage() = default;

    virtual uint32_t Size() const = 0;
    /// The number of bytes read, which is smaller only at the end; nothing after an error.
    virtual std::optional<size_t> Read(uint32_t offset, std::span<uint8_t> buffer) const = 0;
    virtual bool Write(uint32_t offset, wire::ByteView bytes) = 0;
};

class MemoryStorage final : public Storage {
public:
    uint32_t Size() const override { return m_content.size(); }

    std::optional<size_t> Read(uint32_t offset, std::span<uint8_t> buffer) const override
    {
        return m_content.copy(reinterpret_cast<char*>(buffer.data()), buffer.size(), std::min(offset, Size()));
    }

    bool Write(uint32_t offset, wire::ByteView bytes) override
    {
        m_content.resize(std::max<size_t>(Size(), offset + bytes.size()));
        std::ranges::copy(bytes, m_content.begin() + offset);
        return true;
    }

    const std::string& Content() const { return m_content; }

private:
    std::string m_content;
};

/// Rounds up to whole 32-bit words.
constexpr uint32_t PadToWord(uint32_t size)
{
    return (size + 3) & ~3u;
}

/// The bytes of a record that is stored as it lies in memory.
template <typename Record>
auto BytesOf(Record& record)
{
    static_assert(std::is_trivially_copyable_v<Record>);
    using Byte = std::conditional_t<std::is_const_v<Record>, const uint8_t, uint8_t>;
    return std::span<Byte>(reinterpret_cast<Byte*>(&record), sizeof record);
}

} // namespace api

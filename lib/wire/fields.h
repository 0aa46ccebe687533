// Fields whose size or limit is not part of their type. Each wrapper refers to the caller's data and serves both
// directions, so it can stand in a record's Fields function.
#pragma once

#include "lib/wire/codec.h"
#include "orvex/types.h"

#include <algorithm>
#include <string>

namespace wire {

/// A counted string in a buffer of `limit` bytes, terminator included. Longer texts are cut.
template <typename Storage>
struct Text {
    Storage text;
    size_t limit;

    void WriteTo(Writer& writer) const { writer.PutText(text, limit); }
    void ReadFrom(Reader& reader) const
    {
        if constexpr (std::is_pointer_v<Storage>)
            base::CopyText({text, limit}, reader.TakeText());
        else
            text = reader.TakeText().substr(0, limit - 1);
    }
};
Text(char*, size_t)->Text<char*>;
Text(const char*, size_t)->Text<const char*>;
Text(std::string_view, size_t)->Text<std::string_view>;
Text(std::string&, size_t)->Text<std::string&>;
Text(const std::string&, size_t)->Text<const std::string&>;

/// `size` bytes as they are, without a count.
template <typename Void>
struct Raw {
    Void* bytes;
    size_t size;

    void WriteTo(Writer& writer) const { writer.PutBytes(bytes, size); }
    void ReadFrom(Reader& reader) const { std::ranges::copy(reader.TakeBytes(size), static_cast<uint8_t*>(bytes)); }
};
Raw(void*, size_t)->Raw<void>;
Raw(const void*, size_t)->Raw<const void>;

/// Bytes that carry nothing: written as zeros, passed over when read.
struct Unused {
    size_t size;

    void WriteTo(Writer& writer) const { writer.Written().resize(writer.Written().size() + size); }
    void ReadFrom(Reader& reader) const { reader.TakeBytes(size); }
};

/// A counted string of a reply that nobody needs.
inline constexpr auto kUnusedText = [](Reader& reader) { reader.TakeText(); };

/// A 16-bit count and that many entries, from a span or in a vector; a list of bytes has no pad byte.
/// More than `most` entries fail the message.
template <typename Container>
struct List {
    Container& entries;
    size_t most = UINT16_MAX;

    /// Such lists carry the bulk of the data, and are copied in one go.
    static constexpr bool kOfBytes =
        detail::Number<typename Container::value_type> && sizeof(typename Container::value_type) == 1;

    void WriteTo(Writer& writer) const
    {
        if (entries.size() > most)
            return writer.Fail();
        writer(static_cast<uint16_t>(entries.size()));
        if constexpr (kOfBytes) {
            writer.PutBytes(entries.data(), entries.size());
        } else {
            for (const auto& entry : entries)
                writer(entry);
        }
    }
    void ReadFrom(Reader& reader) const
    {
        const size_t count = reader.Read<uint16_t>();
        if (count > most)
            reader.Fail();
        if constexpr (kOfBytes) {
            const ByteView bytes = reader.TakeBytes(count);
            entries.assign(bytes.begin(), bytes.end());
        } else {
            entries.clear();
            while (reader.Ok() && entries.size() < count)
                reader(entries.emplace_back());
        }
    }
};
template <typename Container>
List(Container&) -> List<Container>;
template <typename Container>
List(Container&, size_t) -> List<Container>;

/// A list that lives in a record as a count and an array.
template <typename Count, typename Entry, size_t kCapacity>
struct CountedArray {
    Count& count;
    Entry (&entries)[kCapacity];

    void WriteTo(Writer& writer) const
    {
        if (static_cast<size_t>(count) > kCapacity)
            return writer.Fail();
        const std::span used(entries, count);
        writer(List(used));
    }
    void ReadFrom(Reader& reader) const
    {
        const size_t announced = reader.Read<uint16_t>();
        if (announced > kCapacity)
            reader.Fail();
        count = reader.Ok() ? announced : 0;
        for (Entry& entry : std::span(entries, count))
            reader(entry);
    }
};
template <typename Count, typename Entry, size_t kCapacity>
CountedArray(Count&, Entry (&)[kCapacity]) -> CountedArray<Count, Entry, kCapacity>;

/// A number that travels in another width than it has in memory: As<uint16_t>(record.flags).
template <typename OnWire, typename InMemory>
struct Converted {
    InMemory& value;

    void WriteTo(Writer& writer) const { writer(static_cast<OnWire>(value)); }
    void ReadFrom(Reader& reader) const { value = static_cast<InMemory>(reader.Read<OnWire>()); }
};

template <typename OnWire, typename InMemory>
Converted<OnWire, InMemory> As(InMemory& value)
{
    return {value};
}

void Fields(auto& io, Record<VEV_PORT> auto& port)
{
    io(port.bytes);
}

void Fields(auto& io, Record<VEV_NONCE> auto& nonce)
{
    io(nonce.origin, nonce.first, nonce.second);
}

} // namespace wire

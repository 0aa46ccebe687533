// The network's wire format: big-endian, unaligned, every read bounded. Free of windows.h.
//
// A writer or reader is called with fields, in their order:
//
//   8-, 16- and 32-bit integers and enumerations   big-endian
//   char[N], base::FixedString<N>                  a counted string, cut to N - 1 characters
//   other arrays, std::array                       the elements, without a count
//   the wrappers of fields.h                       lists, blocks and strings whose limit is not in their type
//   a record                                       whatever its Fields function lists, once for both directions:
//
//       void Fields(auto& io, wire::Record<Job> auto& job) { io(job.number, job.owner); }
//
//   a function taking the writer or the reader     for the rare layout that depends on what was read
#pragma once

#include "platform/base/fixed_string.h"

#include <array>
#include <concepts>
#include <cstdint>
#include <span>
#include <string_view>
#include <type_traits>
#include <vector>

namespace wire {

using Bytes = std::vector<uint8_t>;
using ByteView = std::span<const uint8_t>;

/// T is R, const or not.
template <typename T, typename R>
concept Record = std::same_as<std::remove_const_t<T>, R>;

namespace detail {

template <typename T>
concept Number = (std::is_integral_v<T> || std::is_enum_v<T>)&&!std::is_same_v<T, bool> && sizeof(T) <= 4;

template <typename T>
concept CharArray = std::is_array_v<T> && std::is_same_v < std::remove_cv_t<std::remove_extent_t<T>>,
char > ;

template <typename T>
constexpr bool kIsSequence = std::is_array_v<T>;
template <typename T, size_t N>
constexpr bool kIsSequence<std::array<T, N>> = true;

template <typename T>
constexpr bool kIsFixedString = false;
template <size_t N>
constexpr bool kIsFixedString<base::FixedString<N>> = true;

} // namespace detail

class Writer {
public:
    Writer() = default;
    /// Room for `expectedSize` bytes from the start, so that a shorter message leaves no copy in freed memory.
    explicit Writer(size_t expectedSize) { m_bytes.reserve(expectedSize); }

    template <typename... Field>
    void operator()(const Field&... fields)
    {
        (Put(fields), ...);
    }

    void PutNumber(uint32_t value, size_t width);
    void PutBytes(const void* bytes, size_t size);
    /// A length, at most `limit` - 1 characters, and a zero byte when their number is odd.
    void PutText(std::string_view text, size_t limit);

    /// Marks the message as one that must not be sent.
    void Fail() { m_ok = false; }
    bool Ok() const { return m_ok; }
    Bytes& Written() { return m_bytes; }

private:
    template <typename T>
    void Put(const T& field)
    {
        if constexpr (detail::Number<T>)
            PutNumber(static_cast<uint32_t>(field), sizeof field);
        else if constexpr (detail::CharArray<T>)
            PutText(base::TextIn(field), sizeof field);
        else if constexpr (detail::kIsFixedString<T>)
            PutText(field, T::kSize);
        else if constexpr (detail::kIsSequence<T>)
            for (const auto& element : field)
                Put(element);
        else if constexpr (requires { field.WriteTo(*this); })
            field.WriteTo(*this);
        else if constexpr (std::is_invocable_v<T, Writer&>)
            field(*this);
        else
            Fields(*this, field);
    }

    Bytes m_bytes;
    bool m_ok = true;
};

/// Once a read would pass the end, the reader has failed for good and yields zeros and empty texts.
class Reader {
public:
    explicit Reader(ByteView bytes) : m_rest(bytes) {}

    /// Returns Ok().
    template <typename... Field>
    bool operator()(Field&&... fields)
    {
        (Get(fields), ...);
        return m_ok;
    }

    template <typename T>
    T Read()
    {
        T value{};
        Get(value);
        return value;
    }

    uint32_t TakeNumber(size_t width);
    /// The next `size` bytes, in place; none when there are fewer.
    ByteView TakeBytes(size_t size);
    /// A whole counted string, in place.
    std::string_view TakeText();

    /// For content that is there but makes no sense, such as an unknown discriminant.
    void Fail();
    bool Ok() const { return m_ok; }
    size_t Remaining() const { return m_rest.size(); }

private:
    template <typename T>
    void Get(T& field)
    {
        if constexpr (detail::Number<T>)
            field = static_cast<T>(TakeNumber(sizeof field));
        else if constexpr (detail::CharArray<T>)
            base::CopyText(field, TakeText());
        else if constexpr (detail::kIsFixedString<T>)
            field = TakeText();
        else if constexpr (detail::kIsSequence<T>)
            for (auto& element : field)
                Get(element);
        else if constexpr (requires { field.ReadFrom(*this); })
            field.ReadFrom(*this);
        else if constexpr (std::is_invocable_v<T, Reader&>)
            field(*this);
        else
            Fields(*this, field);
    }

    ByteView m_rest;
    bool m_ok = true;
};

/// The wire form of some fields, for formats that are stored rather than sent.
template <typename... Field>
Bytes Encode(const Field&... fields)
{
    Writer writer;
    writer(fields...);
    return std::move(writer.Written());
}

} // namespace wire

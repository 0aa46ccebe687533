// The caller's buffer, into which an answer is laid out. No write can leave it.
#pragma once

#include "lib/wire/status.h"
#include "orvex/management.h"

#include <string_view>
#include <vector>

namespace nsm {

/// The next multiple of four, at which the variable parts of an answer start.
constexpr size_t Aligned(size_t size)
{
    return (size + 3) / 4 * 4;
}

class Answer {
public:
    Answer(void* buffer, uint16_t size, uint16_t& needed);

    bool Holds(size_t size) const { return size <= m_size; }
    /// Tells the caller the size of the answer; VEV_NSM_BUFFER_TOO_SMALL when that is more than the buffer holds.
    Status Need(size_t size) const;

    /// The address that an offset has for the caller; null beyond the buffer.
    template <typename T = void>
    T* At(size_t offset) const
    {
        return Holds(offset) ? reinterpret_cast<T*>(m_buffer + offset) : nullptr;
    }

    // Each writes all or, when that does not fit, nothing.
    void WriteBytes(size_t offset, const void* bytes, size_t size) const;
    void WriteText(size_t offset, std::string_view text) const;
    template <typename Record>
    void Write(size_t offset, const Record& record) const
    {
        WriteBytes(offset, &record, sizeof record);
    }

    /// Writes the entries that fit, one after another.
    template <typename Entry>
    void WriteEach(size_t offset, const std::vector<Entry>& entries) const
    {
        for (size_t i = 0; i < entries.size(); ++i)
            Write(offset + i * sizeof(Entry), entries[i]);
    }

    /// The head of a list of `count` entries that starts at `offset`.
    VEV_NSM_LIST ListHead(size_t count, size_t offset = 0) const;

    /// Starts the answer with a list, as far as that fits.
    template <typename Entry>
    void WriteList(const std::vector<Entry>& entries) const
    {
        Write(0, ListHead(entries.size()));
        WriteEach(sizeof(VEV_NSM_LIST), entries);
    }

    /// A whole answer of a head and its entries, or nothing but the needed size.
    template <typename Head, typename Entry>
    Status Give(const Head& head, const std::vector<Entry>& entries) const
    {
        if (const Status status = Need(sizeof head + entries.size() * sizeof(Entry)))
            return status;
        Write(0, head);
        WriteEach(sizeof head, entries);
        return VEV_OK;
    }

    template <typename Entry>
    Status GiveList(const std::vector<Entry>& entries) const
    {
        return Give(ListHead(entries.size()), entries);
    }

    template <typename Record>
    Status GiveRecord(const Record& record) const
    {
        Write(0, record);
        return Need(sizeof record);
    }

private:
    uint8_t* m_buffer;
    size_t m_size;
    uint16_t& m_needed;
};

} // namespace nsm

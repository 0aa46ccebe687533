// Lays out an answer whose parts point at each other, each at a multiple of four.
#pragma once

#include "lib/nsm/answer.h"
#include "lib/wire/codec.h"

namespace nsm {

class LinkedAnswer {
public:
    LinkedAnswer(const Answer& answer, size_t headSize) : m_answer(answer), m_end(headSize) {}

    /// The bytes used so far, which may be more than the buffer holds.
    size_t Size() const { return m_end; }

    /// Makes room for a record and stores its address at `link`, which then moves to the record's `next`.
    /// The record itself is written once its own pointers are known.
    template <typename Record>
    size_t Chain(size_t& link)
    {
        const size_t offset = Reserve(sizeof(Record));
        m_answer.Write(link, m_answer.At(offset));
        link = offset + offsetof(Record, next);
        return offset;
    }

    void* AddBytes(wire::ByteView bytes)
    {
        const size_t offset = Reserve(bytes.size());
        m_answer.WriteBytes(offset, bytes.data(), bytes.size());
        return m_answer.At(offset);
    }

    char* AddText(std::string_view text)
    {
        const size_t offset = Reserve(text.size() + 1);
        m_answer.WriteText(offset, text);
        return m_answer.At<char>(offset);
    }

private:
    size_t Reserve(size_t size)
    {
        const size_t offset = Aligned(m_end);
        m_end = offset + size;
        return offset;
    }

    const Answer& m_answer;
    size_t m_end;
};

} // namespace nsm

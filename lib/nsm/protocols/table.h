// A table that describes itself: its columns, a page of its rows, and the answers that are made of them.
#pragma once

#include "lib/nsm/statistics.h"
#include "lib/wire/fields.h"

#include <functional>

namespace nsm {

/// Hands the values of a row, in column order, to the fields of an entry. A number fits a field of any width; the
/// row is bad when a column is missing or does not suit its field.
class Row {
public:
    explicit Row(std::vector<Value> values) : m_values(std::move(values)) {}

    /// A counted value goes to a length and an array, of which one element stays 0 to end a text.
    template <typename Element, size_t kCapacity>
    struct Counted {
        uint16_t& count;
        Element (&elements)[kCapacity];
    };

    template <typename... Field>
    void operator()(Field&&... fields)
    {
        (Take(fields), ...);
    }

    bool Ok() const { return m_ok; }
    const std::vector<Value>& Values() const { return m_values; }

private:
    const Value* Next(size_t leastSize, size_t mostSize);
    void Take(uint8_t (&address)[6]);
    void TakeCounted(uint16_t& count, void* elements, size_t elementSize, size_t capacity);

    template <std::integral Number>
    void Take(Number& field)
    {
        if (const Value* value = Next(1, sizeof(uint32_t))) {
            const bool signedByte = std::is_signed_v<Number> && value->form.size() == 1;
            field = signedByte ? static_cast<Number>(static_cast<int8_t>(value->Number()))
                               : static_cast<Number>(value->Number());
        }
    }

    template <std::integral Number, size_t kCount>
    void Take(Number (&fields)[kCount])
    {
        for (Number& field : fields)
            Take(field);
    }

    template <typename Element, size_t kCapacity>
    void Take(Counted<Element, kCapacity>& field)
    {
        TakeCounted(field.count, field.elements, sizeof(Element), kCapacity - std::is_same_v<Element, char>);
    }

    std::vector<Value> m_values;
    size_t m_taken = 0;
    bool m_ok = true;
};

template <typename Element, size_t kCapacity>
Row::Counted<Element, kCapacity> Counted(uint16_t& count, Element (&elements)[kCapacity])
{
    return {count, elements};
}

struct Column {
    std::string name;
    Descriptor descriptor;
};

/// Which part of a table a request asks for.
struct TablePage {
    Mode mode;
    uint32_t cursor;

    uint16_t IsFirst() const { return cursor == 0; }
};

struct TableReply : DescribedBlock {
    uint32_t nextCursor = 0;

    void ReadFrom(wire::Reader& reader) { reader(group, wording.locale, wire::List(block), wording.messageFile); }
};

class Table {
public:
    using Fetch = std::function<Status(const TablePage&, TableReply&)>;

    explicit Table(Fetch fetch) : m_fetch(std::move(fetch)) {}

    /// The rows from `cursor` on, as many as one reply brings.
    Status ReadRows(uint32_t cursor, std::vector<Row>& rows, uint32_t& nextCursor);

    Status GiveColumns(const Answer& answer, uint32_t cursor, uint32_t& nextCursor);
    Status GiveRows(const Answer& answer, uint32_t cursor, uint32_t& nextCursor);

private:
    Status ReadColumns(uint32_t cursor = 0);

    Fetch m_fetch;
    TableReply m_description;
    std::vector<Column> m_columns;
};

} // namespace nsm

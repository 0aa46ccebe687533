#include "lib/nsm/protocols/table.h"

#include "orvex/management_protocols.h"

namespace nsm {
namespace {

constexpr size_t kColumnNameSize = 65;

} // namespace

const Value* Row::Next(size_t leastSize, size_t mostSize)
{
    const Value* value = m_taken < m_values.size() ? &m_values[m_taken++] : nullptr;
    if (value && value->form.size() >= leastSize && value->form.size() <= mostSize)
        return value;
    // A value of an unknown type is passed over, and leaves its field as it is.
    m_ok = m_ok && value && value->form.empty();
    return nullptr;
}

void Row::Take(uint8_t (&address)[6])
{
    if (const Value* value = Next(sizeof address, sizeof address))
        std::ranges::copy(value->form, address);
}

void Row::TakeCounted(uint16_t& count, void* elements, size_t elementSize, size_t capacity)
{
    const Value* value = Next(sizeof count, sizeof count + capacity * elementSize);
    if (!value)
        return;
    const auto content = std::span(value->form).subspan(sizeof count);
    count = static_cast<uint16_t>(value->Number());
    if (count * elementSize == content.size())
        std::ranges::copy(content, static_cast<uint8_t*>(elements));
    else
        m_ok = false;
}

Status Table::ReadColumns(uint32_t cursor)
{
    if (!m_columns.empty())
        return VEV_OK;
    if (const Status status = m_fetch({Mode::Names, cursor}, m_description))
        return status;
    wire::Reader reader(m_description.block);
    while (reader.Remaining() > 0) {
        Column& column = m_columns.emplace_back();
        reader(wire::Text(column.name, kColumnNameSize), column.descriptor);
    }
    return reader.Ok() ? VEV_OK : VEV_BAD_MESSAGE;
}

Status Table::ReadRows(uint32_t cursor, std::vector<Row>& rows, uint32_t& nextCursor)
{
    if (const Status status = ReadColumns())
        return status;
    TableReply reply;
    if (const Status status = m_fetch({Mode::Values, cursor}, reply))
        return status;
    // No number of rows without columns would use up the block.
    if (m_columns.empty() && !reply.block.empty())
        return VEV_BAD_MESSAGE;

    wire::Reader reader(reply.block);
    while (reader.Remaining() > 0) {
        std::vector<Value> values;
        for (const Column& column : m_columns)
            values.emplace_back(ReadValue(reader, column.descriptor.type)).Translate(reply.wording);
        rows.emplace_back(std::move(values));
    }
    nextCursor = reply.nextCursor;
    return reader.Ok() ? VEV_OK : VEV_BAD_MESSAGE;
}

Status Table::GiveColumns(const Answer& answer, uint32_t cursor, uint32_t& nextCursor)
{
    if (const Status status = ReadColumns(cursor))
        return status;
    nextCursor = m_description.nextCursor;
    std::vector<VEV_NSM_COLUMN> entries;
    size_t end = sizeof(VEV_NSM_NAMES) + m_columns.size() * sizeof(VEV_NSM_COLUMN);
    for (const Column& column : m_columns) {
        const std::string name = m_description.wording.Translate(column.name, kColumnNameSize);
        entries.push_back({answer.At<char>(end), column.descriptor.type, column.descriptor.length});
        answer.WriteText(end, name);
        end += name.size() + 1;
    }
    answer.Write(0, m_description.NamesHead(answer, entries.size()));
    answer.WriteEach(sizeof(VEV_NSM_NAMES), entries);
    return answer.Need(end);
}

Status Table::GiveRows(const Answer& answer, uint32_t cursor, uint32_t& nextCursor)
{
    std::vector<Row> rows;
    if (const Status status = ReadRows(cursor, rows, nextCursor))
        return status;
    size_t length = 0;
    for (const Row& row : rows) {
        for (const Value& value : row.Values())
            length += value.room;
    }
    size_t next = sizeof(VEV_NSM_ROWS);
    if (const Status status = answer.Need(next + length))
        return status;

    answer.Write(0, VEV_NSM_ROWS{static_cast<uint16_t>(rows.size()), static_cast<uint16_t>(length), answer.At(next)});
    for (const Row& row : rows) {
        for (const Value& value : row.Values()) {
            answer.WriteBytes(next, value.form.data(), value.form.size());
            next += value.room;
        }
    }
    return VEV_OK;
}

} // namespace nsm

// The current management agent's tables and statistics that describe themselves. The network file gives the columns
// and the number of rows; a cell holds its column's number, from 1, plus 100 for each row above it.
#include "lab/server/management/managed_servers.h"
#include "orvex/management_protocols.h"

#include <algorithm>

namespace lab {
namespace {

// Answers the agent's requests for tables and statistics, whose contents are made by rule from the
// column types in the network file. DescribedTables finds the right section, by key for a table or
// by a fixed name for statistics, and wraps it in a Table, which writes the reply. Encoded values
// come from Cell alone, so a column's stated size and its content are produced by the same code.
// Names mode sends names or column descriptions instead of values; table rows carry neither, so a
// caller needs the descriptions to split them into cells.
constexpr uint16_t kAgent = 25;
constexpr uint16_t kNamesMode = 1;
constexpr uint16_t kNoSuchTable = 5503;
constexpr size_t kRowsPerPage = 50;

// For figure 102, text is "on102", words are a count of 2 with 102 and 103, and bytes are the
// length 3 and "102". A byte keeps the low 8 bits, so 301 becomes 45. A type without a case is
// sent as a 32-bit number.
Bytes Cell(uint16_t type, uint32_t figure)
{
    const std::string digits = std::to_string(figure);
    Encoder cell;
    switch (type) {
    case VEV_NSM_TYPE_BYTE:
        return cell.U8(figure).Written();
    case VEV_NSM_TYPE_U16:
        return cell.U16(figure).Written();
    case VEV_NSM_TYPE_TEXT:
        return cell.Text("on" + digits).Written();
    case VEV_NSM_TYPE_SIX_BYTES:
        return cell.U16(0).U32(figure).Written();
    case VEV_NSM_TYPE_WORDS:
        return cell.U16(2).U16(figure).U16(figure + 1).Written();
    case VEV_NSM_TYPE_BYTES:
        return cell.U16(digits.size()).Raw(digits).Written();
    default:
        return cell.U32(figure).Written();
    }
}

/// A table or a set of statistics. Its "columns" are type codes, and its "names" those of the first columns.
class Table {
public:
    explicit Table(const Config& table) : m_table(table)
    {
        for (const Config& type : table["columns"].Items())
            m_types.push_back(type.Number());
    }

    void PutStatistics(Call& call, uint16_t mode) const
    {
        Encoder block;
        // Names mode sends bare names; otherwise an entry is type, column number, size and value.
        // The value is the one Describe measured, so the size fits it exactly.
        for (size_t i = 0; i < m_types.size(); ++i) {
            if (mode == kNamesMode)
                block.Text(Name(i));
            else
                Describe(block, i).Raw(Cell(m_types[i], i + 1));
        }
        call.out.Text(m_table["title"].Text()).Text(m_locale).U16(m_types.size());
        PutBlock(call.out, block.Written());
        call.out.Text(m_table["messageFile"].Text());
    }

    /// Reads the part of a request that follows the table's address. `between` stands after the reply's cursor.
    void PutPage(Call& call, const Encoder& between) const
    {
        const uint16_t mode = call.in.U16();
        const bool first = call.in.U16();
        const uint32_t instance = call.in.U32();
        const uint32_t cursor = call.in.U32();
        // A first request starts at row 0 whatever cursor it carries. Names mode pages through 0
        // rows, so it has no next page.
        const Page page(first ? 0 : cursor, mode == kNamesMode ? 0 : m_table["rows"].Number(), kRowsPerPage);
        call.out.U32(std::max<uint32_t>(instance, 1)).U32(page.nextCursor).Raw(between.Written());
        call.out.Text(m_table["title"].Text()).Text(m_locale);
        PutBlock(call.out, mode == kNamesMode ? Columns() : Rows(page));
        call.out.Text(m_table["messageFile"].Text());
    }

private:
    std::string Name(size_t column) const
    {
        const auto names = m_table["names"].Texts();
        return column < names.size() ? names[column] : "Column " + std::to_string(column + 1);
    }

    Encoder& Describe(Encoder& out, size_t column) const
    {
        // The size is that of the first row's cell, whose figure is the column number.
        return out.U16(m_types[column]).U16(column + 1).U16(Cell(m_types[column], column + 1).size());
    }

    Bytes Columns() const
    {
        Encoder block;
        for (size_t i = 0; i < m_types.size(); ++i)
            Describe(block.Text(Name(i)), i);
        return block.Written();
    }

    Bytes Rows(const Page& page) const
    {
        // Rows repeat after "period" rows, so that several can share a key.
        const size_t period = m_table["period"].Number(UINT16_MAX);
        Encoder block;
        // Rows are counted from the start of the table, not of the page: row 50 begins the second
        // page with figure 5001.
        for (size_t row = page.first; row < page.end; ++row) {
            // With a period of 3, row 4 repeats row 1, and its second cell is 4 % 3 * 100 + 1 + 1
            // = 102.
            for (size_t i = 0; i < m_types.size(); ++i)
                block.Raw(Cell(m_types[i], row % period * 100 + i + 1));
        }
        return block.Written();
    }

    // Must stay declared before m_locale, whose initializer reads it.
    Config m_table;
    std::vector<uint16_t> m_types;
    /// Names that are keys of a message file come without a locale.
    std::string m_locale = m_table["messageFile"] ? "" : "USA";
};

// The first item with the number wins. This serves families and protocols, and an unknown one is
// refused with the same status as an unknown table key.
Config FindById(const Config& list, uint16_t id)
{
    for (const Config& item : list.Items()) {
        if (item["id"].Number() == id)
            return item;
    }
    Fail(kNoSuchTable);
}

class DescribedTables {
public:
    explicit DescribedTables(Network& network)
        : m_servers(network.Service<ManagedServers>()), m_section(network.Section("management"))
    {
        Serve(10, &DescribedTables::TellCard);
        Serve(14, &DescribedTables::ListFamilies);
        Serve(15, &DescribedTables::TellTable);
        Serve(19, &DescribedTables::ListProtocols);
        Serve(20, &DescribedTables::TellProtocol);
        Serve(28, &DescribedTables::TellCard);
        Serve(29, &DescribedTables::TellNamedTable);
    }

private:
    void Serve(uint16_t procedure, void (DescribedTables::*answer)(Call&, uint32_t) const)
    {
        m_servers.ServeAgent(kAgent, procedure,
                             [this, answer](Call& call, uint32_t protocol) { (this->*answer)(call, protocol); });
    }

    void TellCard(Call& call, uint32_t) const
    {
        // The slot just has to exist: the statistics that follow are the same for each card.
        if (!std::ranges::count(m_servers.Of(call).cards, call.in.U16(), &NetworkInterface::slot))
            Fail(VEV_NSM_NO_SUCH_SLOT);
        Table(m_section["cardStatistics"]).PutStatistics(call, call.in.U16());
    }

    void ListFamilies(Call& call, uint32_t) const
    {
        const auto families = m_section["families"].Items();
        call.out.U16(families.size());
        for (const Config& family : families)
            call.out.U16(family["id"].Number()).Text(family["name"].Text()).U16(1).Text("Running");
    }

    void ListProtocols(Call& call, uint32_t) const
    {
        const Config family = FindById(m_section["families"], call.in.U16());
        call.out.Text(family["name"].Text()).U16(family["protocols"].Items().size());
        for (const Config& protocol : family["protocols"].Items()) {
            call.out.U16(protocol["id"].Number()).Text(protocol["name"].Text()).U16(protocol["layer"].Number());
            Figures(call.out).Traffic();
        }
    }

    void TellProtocol(Call& call, uint32_t) const
    {
        const Config family = FindById(m_section["families"], call.in.U16());
        // Called for its refusal of an unknown protocol; the result is dropped, as the protocols
        // share one set of statistics.
        FindById(family["protocols"], call.in.U16());
        Table(m_section["protocolStatistics"]).PutStatistics(call, call.in.U16());
    }

    /// A table's key is its address, such as "1.3.2"; with "+" after it, that of its longer form.
    Table FindTable(const std::string& key, uint32_t protocol) const
    {
        const Config tables = m_section["tables"];
        if (!tables[key])
            Fail(kNoSuchTable);
        // For key 1.3.2, protocol 2 gets 1.3.2+ if the file has it and 1.3.2 otherwise; protocol 1
        // gets the plain one. The plain key must exist in both cases.
        return Table(protocol > 1 && tables[key + '+'] ? tables[key + '+'] : tables[key]);
    }

    void TellTable(Call& call, uint32_t protocol) const
    {
        // Three numbers in a row, such as 1, 3 and 2, become 1.3.2. PutPage reads on from there,
        // so the key must be complete first.
        std::string key = std::to_string(call.in.U16());
        for (int i = 0; i < 2; ++i)
            key += '.' + std::to_string(call.in.U16());
        // The reply names the key as asked, without the plus even when the longer form was used.
        FindTable(key, protocol).PutPage(call, Encoder().U16(0).Text("lab").Text("").Text(key).U16(0));
    }

    void TellNamedTable(Call& call, uint32_t protocol) const
    {
        call.in.U32();
        const std::string name = call.in.Text();
        FindTable(name, protocol).PutPage(call, Encoder().Zeros(4));
        call.out.Text("Table " + name + " of " + call.server.name);
    }

    ManagedServers& m_servers;
    Config m_section;
};

const ServiceRegistration<DescribedTables> kRegistration;

} // namespace
} // namespace lab

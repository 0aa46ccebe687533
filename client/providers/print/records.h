// What passes between the spooler and the provider, in the character set of this build.
#pragma once

#include "client/providers/print/interface.h"

#include <initializer_list>
#include <string>
#include <vector>

namespace spooler {

/// A text of the spooler; null reads as empty.
std::string ReadText(const void* text);

/// The answer to a query: records from the start of the spooler's buffer, and what they point to from its end.
/// The platform's ANSI records stand for the wide ones too, which have the same layout.
class Records {
public:
    template <typename Record>
    struct TextField {
        char* Record::*field;
        std::string_view text;
    };

    template <typename Record>
    void Add(const Record& record, std::initializer_list<TextField<Record>> texts)
    {
        for (const auto& [field, text] : texts)
            m_attached.push_back({m_records.size() + OffsetOf(record, field), Encode(text)});
        m_records += BytesOf(record);
        ++m_count;
    }

    /// Has a field of the record that was added last point to a copy of `target`.
    template <typename Record, typename Field>
    void Attach(Field Record::*field, const auto& target)
    {
        m_attached.insert(m_attached.begin(),
                          {m_records.size() - sizeof(Record) + OffsetOf(Record{}, field), BytesOf(target)});
    }

    /// Asks for no less than `least` bytes. Returns 0 or ERROR_INSUFFICIENT_BUFFER.
    DWORD Deliver(BYTE* buffer, DWORD size, DWORD least, DWORD* needed, DWORD* returned = nullptr) const;

private:
    struct Attachment {
        size_t pointerOffset;
        std::string bytes;
    };

    static std::string Encode(std::string_view text);
    static std::string BytesOf(const auto& object) { return {reinterpret_cast<const char*>(&object), sizeof object}; }
    static size_t OffsetOf(const auto& record, auto field)
    {
        return reinterpret_cast<const char*>(&(record.*field)) - reinterpret_cast<const char*>(&record);
    }

    std::string m_records;
    std::vector<Attachment> m_attached;
    DWORD m_count = 0;
};

/// A record of level 1, which has its name as its description unless it is given one.
void AddPrinterSummary(Records& records, DWORD flags, std::string_view name, std::string_view comment = "",
                       std::string_view description = "");

} // namespace spooler

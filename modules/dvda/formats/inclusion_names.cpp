#include "modules/dvda/formats/inclusion_names.h"

#include "modules/dvda/formats/lines.h"
#include "platform/base/strings.h"

namespace dvda {
namespace {

constexpr size_t kLongestLabel = 31;
constexpr size_t kLongestDescription = 63;
constexpr size_t kLongestValue = 511;

constexpr uint32_t kOwnVendor = 0;
constexpr uint32_t kDescriptionAttribute = 1;
constexpr uint32_t kAddressAttribute = 3;

constexpr std::string_view kPageAndFileEnds = "\n\f\r\x1A";

/// Takes a character and the blanks around it.
bool Take(std::string_view& text, char expected)
{
    text = WithoutLeading(text);
    if (!text.starts_with(expected))
        return false;
    text = WithoutLeading(text.substr(1));
    return true;
}

class InclusionParser {
public:
    InclusionNames Parse(std::string_view content)
    {
        for (const std::string_view line : FileLines(content)) {
            ++m_line;
            const std::string_view text = WithoutTrailing(line, kPageAndFileEnds);
            if (text.find('\0') != text.npos || !(m_valueGoesOn ? Continue(text) : ParseLine(text)))
                return {.badLine = m_line};
        }
        return {std::move(m_entries)};
    }

private:
    bool ParseLine(std::string_view line)
    {
        if (WithoutLeading(line).empty())
            return true;
        const std::string keyword = base::ToUpper(base::Trim(line.substr(0, line.find(':'))));
        std::string_view rest = After(line, line.find(':'));
        if (!Take(rest, ':'))
            return false;

        if (keyword == "LABEL")
            return StartEntry(rest);
        if (keyword == "DESC")
            return rest.size() <= kLongestDescription && AddValue(kOwnVendor, kDescriptionAttribute, rest);
        m_valueGoesOn = true;
        if (keyword == "ADDR")
            return AddValue(kOwnVendor, kAddressAttribute, rest);
        return keyword == "ATTR" && ParseAttribute(rest);
    }

    bool ParseAttribute(std::string_view rest)
    {
        const auto vendor = Take(rest, '<') ? TakeNumber(rest) : std::nullopt;
        const auto attribute = vendor && Take(rest, ':') ? TakeNumber(rest) : std::nullopt;
        return attribute && Take(rest, '>') && AddValue(*vendor, *attribute, rest);
    }

    bool StartEntry(std::string_view label)
    {
        m_entries.push_back({std::string(label), m_line});
        return !label.empty() && label.size() <= kLongestLabel;
    }

    bool AddValue(uint32_t vendor, uint32_t attribute, std::string_view text)
    {
        if (m_entries.empty() || text.size() > kLongestValue)
            return false;
        m_entries.back().values.push_back({vendor, attribute, std::string(text), m_line});
        return true;
    }

    bool Continue(std::string_view line)
    {
        m_valueGoesOn = !line.empty();
        return m_entries.back().values.back().text.append(line).size() <= kLongestValue;
    }

    std::vector<Inclusion> m_entries;
    size_t m_line = 0;
    bool m_valueGoesOn = false;
};

} // namespace

InclusionNames ParseInclusionNames(std::string_view content)
{
    return InclusionParser().Parse(content);
}

} // namespace dvda

#include "lib/api/dvda/inclusion_file.h"

#include "orvex/dvda_changes.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace api {
namespace {

constexpr std::string_view kEndOfFileMarks = "\x1A\xFF";
constexpr std::string_view kBlanks = " \t";
constexpr size_t kLongestLine = 518;
constexpr size_t kLongestLabel = 31;
constexpr size_t kLongestDescription = 63;
constexpr size_t kAddressSize = 512;
/// What a continued address must leave free.
constexpr size_t kAddressReserve = 2;

std::string_view WithoutLeadingBlanks(std::string_view text)
{
    return text.substr(std::min(text.find_first_not_of(kBlanks), text.size()));
}

class Checker {
public:
    Status Take(std::string_view line)
    {
        if (line.size() > kLongestLine)
            return VEV_DVDA_LINE_TOO_LONG;
        line = line.substr(0, line.find_last_not_of("\r\f") + 1);
        if (m_place != Place::InAddress)
            line = WithoutLeadingBlanks(line);
        if (line.empty()) {
            m_place = Place::BetweenEntries;
            return VEV_OK;
        }
        if (m_place == Place::InAddress) {
            m_addressLength += line.size();
            return m_addressLength + kAddressReserve > kAddressSize ? VEV_DVDA_ADDRESS_TOO_LONG : VEV_OK;
        }

        const size_t colon = line.find(':');
        const std::string_view keyword = colon == line.npos ? "" : line.substr(0, colon);
        const std::string_view value = WithoutLeadingBlanks(line.substr(colon + 1));
        return m_place == Place::BetweenEntries ? StartEntry(keyword, value) : ContinueEntry(keyword, value);
    }

private:
    enum class Place {
        BetweenEntries,
        InEntry,
        InAddress,
    };

    Status StartEntry(std::string_view keyword, std::string_view label)
    {
        if (!base::EqualsNoCase(keyword, "LABEL") || label.empty())
            return VEV_DVDA_LABEL_EXPECTED;
        m_place = Place::InEntry;
        return label.size() > kLongestLabel ? VEV_DVDA_LABEL_TOO_LONG : VEV_OK;
    }

    Status ContinueEntry(std::string_view keyword, std::string_view value)
    {
        if (base::EqualsNoCase(keyword, "DESC"))
            return value.size() > kLongestDescription ? VEV_DVDA_DESCRIPTION_TOO_LONG : VEV_OK;
        if (base::EqualsNoCase(keyword, "ADDR")) {
            m_place = Place::InAddress;
            m_addressLength = value.size();
            return VEV_OK;
        }
        return base::EqualsNoCase(keyword, "LABEL") ? VEV_OK : VEV_DVDA_UNKNOWN_KEYWORD;
    }

    Place m_place = Place::BetweenEntries;
    size_t m_addressLength = 0;
};

} // namespace

Status CheckInclusions(std::string_view text, uint32_t& linesRead)
{
    text = text.substr(0, text.find_first_of(kEndOfFileMarks));
    Checker checker;
    for (linesRead = 0; !text.empty();) {
        const size_t length = std::min(text.find('\n'), text.size());
        ++linesRead;
        if (const Status status = checker.Take(text.substr(0, length)))
            return status;
        text.remove_prefix(std::min(length + 1, text.size()));
    }
    return VEV_OK;
}

} // namespace api

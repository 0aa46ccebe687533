#include "client/support/library/list_box/list_control.h"

namespace support {

Scope ListControl::CurrentScope() const
{
    return {reinterpret_cast<VEV_DVDA_SESSION>(Send(DLM_GETSESSION)), static_cast<uint16_t>(Send(DLM_GETCATEGORY))};
}

std::optional<Entry> ListControl::Caret() const
{
    const std::vector<char> record = ReadRecord(DLM_GETITEMSIZE, DLM_GETITEM);
    if (record.empty())
        return std::nullopt;
    const auto& item = *reinterpret_cast<const VEV_DVDA_RESULT*>(record.data());
    return Entry{item.name, item.valueCount ? static_cast<const char*>(item.values[0].value.data) : ""};
}

std::optional<Query> ListControl::CurrentQuery() const
{
    const std::vector<char> record = ReadRecord(DLM_GETQUERYSIZE, DLM_GETQUERY);
    return record.empty() ? std::nullopt
                          : Query::FromRecord(*reinterpret_cast<const VEV_DVDA_ATTR_SEL*>(record.data()));
}

std::string ListControl::Prefix() const
{
    char prefix[VEV_DVDA_PATTERN_SIZE] = "";
    Send(DLM_GETPREFIX, 0, prefix);
    return prefix;
}

LRESULT ListControl::Send(UINT message, WPARAM wParam, const void* data) const
{
    return SendMessageA(m_window, message, wParam, reinterpret_cast<LPARAM>(data));
}

std::vector<char> ListControl::ReadRecord(UINT sizeMessage, UINT readMessage) const
{
    std::vector<char> record(Send(sizeMessage));
    if (!record.empty())
        Send(readMessage, 0, record.data());
    return record;
}

} // namespace support

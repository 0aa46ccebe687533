// The list box's own messages.
#include "client/support/library/list_box/list_box.h"
#include "platform/base/strings.h"

#include <algorithm>
#include <cstring>

namespace support {
namespace {

constexpr LRESULT kVersion = 16;
constexpr size_t kReturnedRecordSize = offsetof(VEV_DVDA_ATTR_LIST, attributes) + sizeof(VEV_ATTR_ID);

/// The caller has asked for the length, or knows the longest that there can be. Without a buffer it only asks.
LRESULT GiveText(const std::string* text, void* buffer)
{
    if (!text)
        return DL_ERROR;
    if (buffer)
        base::CopyText({static_cast<char*>(buffer), text->size() + 1}, *text);
    return text->size();
}

size_t ItemSize(const Entry& entry)
{
    return sizeof(VEV_DVDA_RESULT) + entry.name.size() + 1 + (entry.description ? entry.description->size() + 1 : 0);
}

void WriteItem(const Entry& entry, VEV_DVDA_RESULT* item)
{
    *item = {reinterpret_cast<char*>(item + 1)};
    char* description = item->name + GiveText(&entry.name, item->name) + 1;
    if (entry.description) {
        const uint16_t length = GiveText(&*entry.description, description);
        item->values[item->valueCount++] = {DVDA_ATTR_STAT_OK,
                                            kDescriptionAttribute.vendor,
                                            kDescriptionAttribute.attribute,
                                            {VEV_ATTR_STRING, length, description}};
    }
}

} // namespace

std::optional<LRESULT> ListBox::OnOwnerMessage(UINT message, WPARAM wParam, void* data)
{
    const Entry* caret = CaretEntry();
    switch (message) {
    case DLM_GETCARETTEXT:
    case DLM_GETCARETTEXTLEN:
        return GiveText(caret ? &caret->name : nullptr, message == DLM_GETCARETTEXT ? data : nullptr);
    case DLM_GETITEM:
        if (caret && data)
            WriteItem(*caret, static_cast<VEV_DVDA_RESULT*>(data));
        return 0;
    case DLM_GETITEMSIZE:
        return caret ? ItemSize(*caret) : 0;
    case DLM_GETPREFIX:
    case DLM_GETPREFIXLEN:
        return GiveText(&m_prefix, message == DLM_GETPREFIX ? data : nullptr);
    case DLM_SETPREFIX:
        return SetPrefix(base::OrEmpty(static_cast<const char*>(data)));
    case DLM_GETCATEGORY:
        return m_scope.category;
    case DLM_SETCATEGORY:
        if (wParam > VEV_DVDA_NICKNAMES)
            return DL_ERROR;
        m_scope.category = wParam;
        Reload();
        return 0;
    case DLM_GETSESSION:
        return reinterpret_cast<LRESULT>(m_scope.session);
    case DLM_SETSESSION:
        m_scope.session = reinterpret_cast<VEV_DVDA_SESSION>(wParam);
        return OnOwnerMessage(DLM_SETMODE, DL_MODE_EMPTY, nullptr);
    case DLM_GETMODE:
        return Mode();
    case DLM_SETMODE:
        if (wParam > DL_MODE_INDEX)
            return DL_ERROR;
        SwitchMode(wParam == DL_MODE_EMPTY && m_scope.session ? DL_MODE_DATA : wParam);
        return 0;
    case DLM_GETACTIVE:
        return m_active;
    case DLM_SETACTIVE:
        m_active = wParam != 0;
        Reload();
        return 0;
    case DLM_GETSTATUS:
        return m_status;
    case DLM_GETVERSION:
        return kVersion;
    default:
        const auto answer = OnQueryMessage(message, data);
        return answer ? answer : OnChosenMessage(message, wParam, static_cast<char*>(data));
    }
}

std::optional<LRESULT> ListBox::OnQueryMessage(UINT message, void* data)
{
    const Query* query = m_source ? m_source->CurrentQuery() : nullptr;
    const auto reloadIf = [&](bool accepted) {
        if (accepted)
            Reload();
        return accepted ? 0 : DL_ERROR;
    };
    switch (message) {
    case DLM_GETQUERY:
        if (query && data)
            query->WriteRecord(data);
        return 0;
    case DLM_GETQUERYSIZE:
        return query ? query->RecordSize() : 0;
    case DLM_SETQUERY:
        return reloadIf(m_source && data && m_source->SetQuery(*static_cast<const VEV_DVDA_ATTR_SEL*>(data)));
    case DLM_GETRETURNED:
        if (m_source && data)
            std::memcpy(data, &m_source->Returned(), kReturnedRecordSize);
        return 0;
    case DLM_SETRETURNED:
        return reloadIf(m_source && data && m_source->SetReturned(*static_cast<const VEV_DVDA_ATTR_LIST*>(data)));
    default:
        return std::nullopt;
    }
}

std::optional<LRESULT> ListBox::OnChosenMessage(UINT message, WPARAM wParam, char* text)
{
    switch (message) {
    case DLM_ADDCHOSEN:
        if (!IsMultiple() || !text)
            return FALSE;
        m_chosen.emplace_front(std::string_view(text).substr(0, VEV_NAME_SIZE - 1));
        ChosenChanged();
        return TRUE;
    case DLM_REMOVECHOSEN: {
        const auto chosen = std::ranges::find(m_chosen, base::OrEmpty(text));
        if (chosen == m_chosen.end())
            return FALSE;
        m_chosen.erase(chosen);
        ChosenChanged();
        return TRUE;
    }
    case DLM_CLEARCHOSEN:
        m_chosen.clear();
        ChosenChanged();
        return 0;
    case DLM_GETCHOSENCOUNT:
        return m_chosen.size();
    case DLM_GETCHOSEN:
    case DLM_GETCHOSENLEN:
        return GiveText(wParam < m_chosen.size() ? &m_chosen[wParam] : nullptr,
                        message == DLM_GETCHOSEN ? text : nullptr);
    default:
        return std::nullopt;
    }
}

LRESULT ListBox::SetPrefix(std::string_view prefix)
{
    if (!m_source || (prefix.size() > kLongestPrefix && Mode() != DL_MODE_INDEX))
        return DL_ERROR;
    SeekPrefix(std::string(prefix.substr(0, kLongestPrefix)));
    return 0;
}

bool ListBox::IsMultiple() const
{
    return GetWindowLongA(m_window, GWL_STYLE) & DLS_MULTIPLE;
}

bool ListBox::IsChosen(const std::string& name) const
{
    return std::ranges::any_of(m_chosen, [&](const std::string& chosen) { return base::EqualsNoCase(chosen, name); });
}

void ListBox::ToggleChosen(const std::string& name)
{
    if (!IsMultiple())
        return;
    if (!std::erase_if(m_chosen, [&](const std::string& chosen) { return base::EqualsNoCase(chosen, name); }))
        m_chosen.push_front(name);
    ChosenChanged();
}

void ListBox::ChosenChanged() const
{
    Refresh();
    Notify(DLN_CHOSENCHANGE);
}

} // namespace support

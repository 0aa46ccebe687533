#include "platform/appfw/data_exchange.h"

#include "platform/appfw/controls.h"
#include "platform/appfw/message_box.h"
#include "platform/base/strings.h"

#include <algorithm>
#include <charconv>

namespace appfw {
namespace {

std::optional<int64_t> ParseInteger(std::string_view text)
{
    text = base::Trim(text);
    int64_t number = 0;
    const char* const end = text.data() + text.size();
    const auto [stop, error] = std::from_chars(text.data(), end, number);
    return error == std::errc() && stop == end ? std::optional(number) : std::nullopt;
}

void WriteText(const CWnd& control, const std::string& text, size_t maxLength)
{
    const bool combo = control.IsOfClass(WC_COMBOBOXA);
    if (maxLength && (combo || control.IsOfClass(WC_EDITA)))
        control.Send(combo ? CB_LIMITTEXT : EM_LIMITTEXT, maxLength);
    if (combo && CComboBox(control.Handle()).SelectText(text))
        return;
    // Setting the same text again would move the caret.
    if (control.GetText() != text)
        control.SetText(text);
}

} // namespace

DataExchange::DataExchange(CWnd& dialog, Direction direction, const Module& module)
    : m_dialog(dialog), m_direction(direction), m_module(module)
{
}

void DataExchange::Text(UINT id, std::string& text, size_t maxLength)
{
    const CWnd control = m_dialog.Item(id);
    if (!Reading())
        return WriteText(control, text, maxLength);

    const std::string entered = control.GetText();
    if (maxLength && entered.size() > maxLength && entered != text)
        Refuse(id, base::Format("Enter at most %zu characters.", maxLength));
    if (!m_failed)
        text = entered;
}

int64_t DataExchange::ExchangeNumber(UINT id, int64_t number, int64_t least, int64_t most)
{
    const CWnd control = m_dialog.Item(id);
    if (!Reading()) {
        WriteText(control, std::to_string(number), 0);
        return number;
    }

    const auto entered = ParseInteger(control.GetText());
    if (entered && least <= *entered && *entered <= most)
        return m_failed ? number : *entered;
    if (control.IsEnabled())
        Refuse(id, base::Format("Enter a whole number from %lld to %lld.", least, most));
    return number;
}

void DataExchange::Check(UINT id, bool& checked)
{
    const auto button = m_dialog.Item<CButton>(id);
    if (!Reading())
        button.SetChecked(checked);
    else if (!m_failed)
        checked = button.IsChecked();
}

int DataExchange::ExchangeRadio(std::initializer_list<UINT> ids, int choice)
{
    if (!Reading()) {
        for (int position = 0; const UINT id : ids)
            m_dialog.Item<CButton>(id).SetChecked(position++ == choice);
    }
    if (!Reading() || m_failed)
        return choice;
    const auto chosen = std::ranges::find_if(ids, [this](UINT id) { return m_dialog.Item<CButton>(id).IsChecked(); });
    return chosen == ids.end() ? -1 : chosen - ids.begin();
}

void DataExchange::Selection(UINT id, int& index)
{
    const auto exchange = [&](const LineControl& control) {
        if (!Reading())
            control.Select(index);
        else if (!m_failed)
            index = control.Selection();
    };
    if (m_dialog.Item(id).IsOfClass(WC_COMBOBOXA))
        exchange(m_dialog.Item<CComboBox>(id));
    else
        exchange(m_dialog.Item<CListBox>(id));
}

void DataExchange::Control(UINT id, CWnd& control)
{
    if (!control.Handle())
        control.Attach(m_dialog.Item(id));
}

void DataExchange::Refuse(UINT id, const appfw::Text& reason)
{
    if (!Reading() || m_failed)
        return;
    m_failed = true;
    ShowMessage(reason, MB_ICONEXCLAMATION, m_module.Title());
    FocusMistake(m_dialog.Item(id));
}

} // namespace appfw

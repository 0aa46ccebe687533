/*
 * Holds the field handling that the connection pages share: text that must not contain separators,
 * the slot and line digits with their arrows, and the list of emulations. The exchange functions
 * run in both directions, filling the controls or reading them, and change the caller's value only
 * with what was read and accepted. One table entry per digit gives its range to both the exchange
 * and the arrows, so the two agree.
 */
#include "modules/vt/pages/fields.h"

#include "modules/vt/resource.h"

#include <algorithm>

namespace vt {
namespace {

// Both bounds are inclusive. `most` must not exceed 9, because the value is stored as one
// character.
struct DigitField {
    UINT edit;
    UINT arrows;
    int least;
    int most;
};

constexpr DigitField kSlot{IDC_SLOT, IDC_SLOT_SPIN, 0, 8};
constexpr DigitField kLine{IDC_LINE, IDC_LINE_SPIN, 1, 6};

constexpr std::pair<UINT, Terminal> kEmulations[] = {{IDS_TTY, Terminal::Tty},
                                                     {IDS_VT100, Terminal::Vt100},
                                                     {IDS_VT52, Terminal::Vt52},
                                                     {IDS_IBM3101, Terminal::Ibm3101}};

// The value is kept as a character: '3' is shown as 3, and an entered 5 is stored as '5'. Anything
// but a digit counts as 0, and the stored character stays untouched when the controls are being
// filled.
void ExchangeDigit(appfw::DataExchange& data, const DigitField& field, char& digit)
{
    int number = digit >= '0' && digit <= '9' ? digit - '0' : 0;
    data.Number(field.edit, number, field.least, field.most);
    if (data.Reading())
        digit = static_cast<char>('0' + number);
}

} // namespace

void ExchangeValue(appfw::DataExchange& data, UINT id, std::string& text, std::string_view separators, size_t maxLength)
{
    std::string entered = text;
    data.Text(id, entered, maxLength);
    const size_t separator = entered.find_first_of(separators);
    // A value that already holds a separator passes as long as it is unchanged, so filling the
    // control or leaving the old text is not refused. If ':' is a separator, an existing "a:b" is
    // kept, but editing it to "a:c" is refused and the message names the colon.
    if (separator != entered.npos && entered != text)
        data.Refuse(id, appfw::FormatText(IDS_HOLDS_SEPARATOR, entered[separator]));
    else
        text = entered;
}

void ExchangeCardLine(appfw::DataExchange& data, CardLine& place)
{
    ExchangeDigit(data, kSlot, place.slot);
    ExchangeDigit(data, kLine, place.line);
}

void BindCardLineArrows(appfw::CDialog& dialog)
{
    // Each handler copies its field, since the loop variable is gone when the arrows are used. The
    // dialog is held by reference and must outlive the handlers.
    for (const DigitField field : {kSlot, kLine}) {
        dialog.OnNotify<NMUPDOWN>(field.arrows, UDN_DELTAPOS, [&dialog, field](const NMUPDOWN& step) {
            // An up-down control without a range of its own counts downwards.
            const int64_t current = static_cast<int>(GetDlgItemInt(dialog, field.edit, nullptr, TRUE));
            // An edit without a number reads as 0. The sum is made in 64 bits, so that even the
            // largest int can be stepped up without overflow and is then clamped: a slot of 8
            // stays 8, and a typed 50 stepped down becomes 8.
            const int64_t wanted = current + (step.iDelta < 1 ? 1 : -1);
            SetDlgItemInt(dialog, field.edit, std::clamp<int64_t>(wanted, field.least, field.most), TRUE);
            return 0;
        });
    }
}

void ListEmulations(const appfw::CDialog& dialog, Terminal chosen)
{
    const auto list = dialog.Item<appfw::CComboBox>(IDC_EMULATION);
    // Each entry carries its Terminal value as data, so choosing and reading back do not depend on
    // the order of the list. Nothing is cleared first, so this is meant for a list that is still
    // empty.
    for (const auto& [text, terminal] : kEmulations)
        list.Add(text, static_cast<LPARAM>(terminal));
    list.Select(list.FindData(static_cast<LPARAM>(chosen)));
}

// Needs a selected entry, since the result is that entry's data.
Terminal ChosenEmulation(const appfw::CDialog& dialog)
{
    const auto list = dialog.Item<appfw::CComboBox>(IDC_EMULATION);
    return static_cast<Terminal>(list.Data(list.Selection()));
}

} // namespace vt

#include "modules/vt/connections/connection.h"

#include "platform/base/strings.h"

#include <algorithm>

namespace vt {
namespace {

constexpr std::string_view kTerminalNames[] = {"", "VT100", "VT52", "IBM3101"};

constexpr std::string_view kX29Tag = ":x29=";
/// A slot is stored as its digit plus this. Slot 8 thus becomes a colon, which is why slots are read by position.
constexpr char kSlotOffset = 2;

class Cursor {
public:
    explicit Cursor(std::string_view text) : m_rest(text) {}

    bool Holds(char c) const { return m_rest.find(c) != m_rest.npos; }

    bool Skip(char c)
    {
        const bool isThere = m_rest.starts_with(c);
        m_rest.remove_prefix(isThere);
        return isThere;
    }

    char Take(char otherwise = '\0')
    {
        const char c = m_rest.empty() ? otherwise : m_rest.front();
        Skip(c);
        return c;
    }

    /// One character and the separator after it.
    char TakeItem(char otherwise)
    {
        const char c = Take(otherwise);
        Take();
        return c;
    }

    /// Up to the separator, which is passed over, or without one up to the end of the field.
    std::string TakeUntil(char separator)
    {
        const std::string_view text = m_rest.substr(0, m_rest.find(Holds(separator) ? separator : ':'));
        m_rest.remove_prefix(text.size());
        Skip(separator);
        return std::string(text);
    }

    void EndAtField() { m_rest = m_rest.substr(0, m_rest.find(':')); }

private:
    std::string_view m_rest;
};

/// What follows each occurrence of a tag.
std::vector<Cursor> After(std::string_view tag, std::string_view line)
{
    std::vector<Cursor> found;
    for (size_t at = line.find(tag); at != line.npos; at = line.find(tag, at + 1))
        found.emplace_back(line.substr(at + tag.size()));
    return found;
}

std::string ValueOf(std::string_view tag, std::string_view line)
{
    std::vector<Cursor> found = After(tag, line);
    return !found.empty() && found.front().Holds(':') ? found.front().TakeUntil(':') : "";
}

std::string Field(const char* tag, const std::string& value)
{
    return value.empty() ? "" : tag + value + ':';
}

Kind KindOf(std::string_view line)
{
    constexpr std::pair<std::string_view, Kind> kMarkers[] = {
        {":kon", Kind::Console}, {":pty=", Kind::Toolkit}, {kX29Tag, Kind::X29}};
    for (const auto& [marker, kind] : kMarkers) {
        if (line.find(marker) != line.npos)
            return kind;
    }
    return Kind::Serial;
}

char ReadSlot(Cursor& text)
{
    const char stored = text.Take('0');
    return stored <= '1' ? stored : stored - kSlotOffset;
}

std::string Written(CardLine place)
{
    return {static_cast<char>(place.slot + kSlotOffset), place.line};
}

std::string Written(const LineSpeed& rate)
{
    return rate.speed + '&' + rate.stopBits;
}

std::string Written(Framing framing)
{
    return {framing.parity, '|', framing.characterSize};
}

Framing ReadFraming(Cursor& text)
{
    return {text.TakeItem('0'), text.TakeItem('8')};
}

CVTDirect ReadDirect(Cursor text)
{
    CVTDirect direct;
    direct.place.slot = ReadSlot(text);
    text.EndAtField();
    // Older records have no line.
    direct.place.line = text.Skip('|') ? '0' : text.TakeItem('0');
    const bool hasStopBits = text.Holds('&');
    direct.rate = {text.TakeUntil('&'), text.TakeItem('1')};
    if (direct.rate.speed.empty() && !hasStopBits)
        direct.rate.speed = "0";
    direct.framing = ReadFraming(text);
    direct.carrier = text.Take('N');
    return direct;
}

CVTDialOut ReadDialOut(Cursor text)
{
    text.EndAtField();
    CVTDialOut dialOut{.phoneNumber = text.TakeUntil('|')};
    while (!text.Skip('|') && text.Holds('&') && dialOut.speeds.size() < CVTDialOut::kMostSpeeds) {
        dialOut.speeds.push_back({text.TakeUntil('&'), text.Take('1')});
        text.Skip(',');
    }
    // Speeds beyond the fourth must not be taken for the parity.
    if (text.Holds('&'))
        text.TakeUntil('|');
    dialOut.framing = ReadFraming(text);
    return dialOut;
}

} // namespace

std::unique_ptr<CVTConnection> CVTConnection::Make(Kind kind)
{
    switch (kind) {
    case Kind::Console:
        return std::make_unique<CVTConsole>();
    case Kind::Toolkit:
        return std::make_unique<CVTToolkit>();
    case Kind::Serial:
        return std::make_unique<CVTSerial>();
    case Kind::X29:
        return std::make_unique<CVTX29>();
    }
    return nullptr;
}

std::unique_ptr<CVTConnection> CVTConnection::Parse(std::string_view line)
{
    auto connection = Make(KindOf(line));
    connection->name = line.substr(0, line.find_first_of(kEndsPart));
    if (Cursor rest(line.substr(connection->name.size())); !connection->name.empty() && rest.Skip('|'))
        connection->alias = rest.Holds(':') ? rest.TakeUntil(':') : "";
    connection->description = ValueOf(":ed=", line);
    connection->terminalType = ValueOf(":te=", line);
    connection->scriptFile = ValueOf(":sf=", line);
    connection->accessList = ValueOf(":al=", line);
    connection->ReadDetails(line);

    connection->m_parsedLine = line;
    connection->m_composedAtParsing = connection->Compose();
    return connection;
}

Terminal CVTConnection::GetTerminalType() const
{
    const auto known = std::ranges::find(kTerminalNames, terminalType);
    return known == std::end(kTerminalNames) ? Terminal::Tty : static_cast<Terminal>(known - kTerminalNames);
}

void CVTConnection::SetTerminalType(Terminal terminal)
{
    const auto number = static_cast<size_t>(terminal);
    terminalType = number < std::size(kTerminalNames) ? kTerminalNames[number] : "";
}

std::string CVTConnection::Format() const
{
    const std::string line = Compose();
    return line == m_composedAtParsing && !m_parsedLine.empty() ? m_parsedLine : line;
}

std::string CVTConnection::Compose() const
{
    return name + (alias.empty() ? "" : '|' + alias) + ':' + Field("ed=", description) + Field("te=", terminalType) +
           Field("sf=", scriptFile) + KindField() + Field("al=", accessList) + LastFields();
}

void CVTX29::ReadDetails(std::string_view line)
{
    Cursor text = After(kX29Tag, line).at(0);
    place = {ReadSlot(text), text.TakeItem('1')};
    for (std::string* part : {&dteAddress, &facilities, &callUserData, &padParameters})
        *part = text.TakeUntil('|');
}

std::string CVTX29::KindField() const
{
    return Field("x29=", base::Join({{Written(place), dteAddress, facilities, callUserData, padParameters}}, "|"));
}

Parity Framing::GetParity() const
{
    constexpr std::string_view kDigits = "012", kLetters = "NOE";
    const size_t position = std::min(kDigits.find(parity), kLetters.find(base::ToUpper(parity)));
    return position == kDigits.npos ? Parity::Unknown : static_cast<Parity>(position);
}

void CVTSerial::ReadDetails(std::string_view line)
{
    std::ranges::transform(After(":dc=", line), std::back_inserter(directLines), ReadDirect);
    std::ranges::transform(After(":du=", line), std::back_inserter(dialOuts), ReadDialOut);
}

std::string CVTSerial::LastFields() const
{
    std::string fields;
    for (const auto& [place, rate, framing, carrier] : directLines)
        fields += Field("dc=", Written(place) + '|' + Written(rate) + '|' + Written(framing) + '|' + carrier);
    for (const CVTDialOut& dialOut : dialOuts) {
        std::vector<std::string> speeds;
        for (const LineSpeed& rate : dialOut.speeds)
            speeds.push_back(Written(rate));
        fields += Field("du=", dialOut.phoneNumber + '|' + base::Join(speeds, ",") + '|' + Written(dialOut.framing));
    }
    return fields;
}

} // namespace vt

#include "modules/vt/pages/line_dialogs.h"

#include "modules/vt/document.h"
#include "modules/vt/pages/fields.h"
#include "modules/vt/resource.h"

namespace vt {
namespace {

struct FramingButtons {
    UINT sevenBits;
    UINT eightBits;
    UINT none;
    UINT odd;
    UINT even;
};

struct SpeedControls {
    UINT speed;
    UINT oneStop;
    UINT twoStops;
    UINT label = 0;
};

constexpr SpeedControls kSpeedRows[CVTDialOut::kMostSpeeds] = {
    {IDC_SPEED_1, IDC_ONE_STOP_1, IDC_TWO_STOPS_1, IDC_SPEED_1_LABEL},
    {IDC_SPEED_2, IDC_ONE_STOP_2, IDC_TWO_STOPS_2, IDC_SPEED_2_LABEL},
    {IDC_SPEED_3, IDC_ONE_STOP_3, IDC_TWO_STOPS_3, IDC_SPEED_3_LABEL},
    {IDC_SPEED_4, IDC_ONE_STOP_4, IDC_TWO_STOPS_4, IDC_SPEED_4_LABEL},
};

/// Two buttons for a digit and the one after it, which also stands for anything else.
void ExchangeEither(appfw::DataExchange& data, UINT lowerButton, UINT higherButton, char lower, char& digit)
{
    bool isHigher = digit != lower;
    data.Radio({lowerButton, higherButton}, isHigher);
    digit = lower + isHigher;
}

void ExchangeFraming(appfw::DataExchange& data, const FramingButtons& buttons, Framing& framing)
{
    ExchangeEither(data, buttons.sevenBits, buttons.eightBits, '7', framing.characterSize);
    Parity parity = framing.GetParity();
    data.Radio({buttons.none, buttons.odd, buttons.even}, parity);
    if (parity != Parity::Unknown)
        framing.parity = static_cast<char>('0' + static_cast<int>(parity));
}

void ExchangeSpeed(appfw::DataExchange& data, const SpeedControls& controls, LineSpeed& rate)
{
    ExchangeValue(data, controls.speed, rate.speed, kEndsSpeed);
    ExchangeEither(data, controls.oneStop, controls.twoStops, '1', rate.stopBits);
}

} // namespace

CDirectParamsDlg::CDirectParamsDlg(CVTDirect line) : CModuleDialog(IDD_DIRECT_PARAMETERS), m_line(std::move(line))
{
    BindCardLineArrows(*this);
}

void CDirectParamsDlg::DoDataExchange(appfw::DataExchange& data)
{
    ExchangeCardLine(data, m_line.place);
    ExchangeSpeed(data, {IDC_SPEED, IDC_ONE_STOP, IDC_TWO_STOPS}, m_line.rate);
    ExchangeFraming(data, {IDC_DIRECT_7_BITS, IDC_DIRECT_8_BITS, IDC_DIRECT_NONE, IDC_DIRECT_ODD, IDC_DIRECT_EVEN},
                    m_line.framing);
    bool disconnects = m_line.carrier == 'Y';
    data.Check(IDC_CARRIER, disconnects);
    m_line.carrier = disconnects ? 'Y' : 'N';
}

void CDirectParamsDlg::OnInitDialog()
{
    Item<appfw::CComboBox>(IDC_SPEED).SetLines(CZelVTDoc::Speeds());
    WriteControls();
}

CDialOutParamsDlg::CDialOutParamsDlg(CVTDialOut line) : CModuleDialog(IDD_DIAL_OUT_PARAMETERS), m_line(std::move(line))
{
    m_line.speeds.resize(std::size(kSpeedRows));
    for (const SpeedControls& row : kSpeedRows) {
        OnChange(row.speed, &CDialOutParamsDlg::EnableSpeeds);
        OnControl(row.speed, CBN_CLOSEUP, &CDialOutParamsDlg::EnableSpeeds);
        OnSelect(row.speed, [this](UINT id) {
            // The notice comes before the choice has reached the edit field.
            const auto speeds = Item<appfw::CComboBox>(id);
            speeds.Select(speeds.Selection());
            EnableSpeeds();
        });
    }
}

CVTDialOut CDialOutParamsDlg::Line() const
{
    CVTDialOut line = m_line;
    line.speeds.erase(std::ranges::find(line.speeds, "", &LineSpeed::speed), line.speeds.end());
    return line;
}

void CDialOutParamsDlg::DoDataExchange(appfw::DataExchange& data)
{
    ExchangeValue(data, IDC_PHONE_NUMBER, m_line.phoneNumber, kEndsPart);
    ExchangeFraming(data,
                    {IDC_DIAL_OUT_7_BITS, IDC_DIAL_OUT_8_BITS, IDC_DIAL_OUT_NONE, IDC_DIAL_OUT_ODD, IDC_DIAL_OUT_EVEN},
                    m_line.framing);
    for (size_t row = 0; row < std::size(kSpeedRows); ++row) {
        ExchangeSpeed(data, kSpeedRows[row], m_line.speeds[row]);
        if (data.Reading() && m_line.speeds[row].speed.empty())
            break;
    }
}

void CDialOutParamsDlg::OnInitDialog()
{
    for (const SpeedControls& row : kSpeedRows)
        Item<appfw::CComboBox>(row.speed).SetLines(CZelVTDoc::Speeds());
    WriteControls();
    EnableSpeeds();
}

void CDialOutParamsDlg::EnableSpeeds() const
{
    for (bool counts = true; const SpeedControls& row : kSpeedRows) {
        EnableItems({row.label, row.speed, row.oneStop, row.twoStops}, counts);
        counts = counts && !GetItemText(row.speed).empty();
    }
}

} // namespace vt

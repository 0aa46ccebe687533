#include "setup/configuration/panel.h"

#include "client/programs/common/program.h"
#include "platform/base/registry.h"
#include "platform/base/strings.h"
#include "setup/configuration/areas.h"
#include "setup/configuration/resources/resource_ids.h"

namespace configuration {
namespace {

constexpr COLORREF kTextColor = RGB(0, 0, 0);
constexpr COLORREF kWindowColor = RGB(255, 255, 255);

HFONT CreateLabelFont()
{
    // A given width would stretch a scalable face until the labels touch.
    constexpr int kHeight = 12, kWidth = 0;
    const std::string face = base::RegistryKey::Open(HKEY_USERS, ".DEFAULT\\Control Panel\\Desktop")
                                 .ReadString("IconTitleFaceName")
                                 .value_or("MS Sans Serif");
    return CreateFontA(kHeight, kWidth, 0, 0, FW_EXTRALIGHT, FALSE, FALSE, FALSE, OEM_CHARSET, OUT_DEFAULT_PRECIS,
                       CLIP_DEFAULT_PRECIS, PROOF_QUALITY, DEFAULT_PITCH, face.c_str());
}

int LineHeightOf(HFONT font)
{
    const base::Handle<HDC, DeleteDC> context(CreateCompatibleDC(nullptr));
    SelectObject(context.Get(), font);
    TEXTMETRICA metrics{};
    GetTextMetricsA(context.Get(), &metrics);
    return metrics.tmHeight;
}

} // namespace

Panel::Panel(HWND window) : m_window(window), m_font(CreateLabelFont()), m_lineHeight(LineHeightOf(m_font.Get())) {}

void Panel::Paint(HDC context) const
{
    const int saved = SaveDC(context);
    SelectObject(context, m_font.Get());
    for (size_t item = 0; item < Areas().size(); ++item)
        PaintItem(context, item);
    PaintStatus(context);
    RestoreDC(context, saved);
}

bool Panel::SelectAt(POINT point)
{
    const auto item = Grid().ItemAt(point);
    if (item)
        Select(*item);
    return item.has_value();
}

void Panel::MoveSelection(UINT key)
{
    Select(Grid().Neighbour(m_selection, key));
}

RECT Panel::ClientArea() const
{
    RECT area;
    GetClientRect(m_window, &area);
    return area;
}

IconGrid Panel::Grid() const
{
    return IconGrid(Areas().size(), ClientArea().right, m_lineHeight);
}

void Panel::Select(int item)
{
    if (std::exchange(m_selection, item) != item)
        InvalidateRect(m_window, nullptr, TRUE);
}

void Panel::PaintItem(HDC context, int item) const
{
    constexpr int kIconMiddle = 16, kBelowIcon = 34;
    const auto [x, y] = Grid().Place(item);
    DrawIcon(context, x, y, LoadIconA(programs::Resources(), Areas()[item].icon));

    const bool isSelected = item == m_selection;
    SetTextColor(context, isSelected ? GetSysColor(COLOR_HIGHLIGHTTEXT) : kTextColor);
    SetBkColor(context, isSelected ? GetSysColor(COLOR_HIGHLIGHT) : kWindowColor);
    SetTextAlign(context, TA_CENTER);
    const std::string label = programs::Text(IDS_FIRST_LABEL + item);
    int top = y + kBelowIcon + m_lineHeight / 2;
    for (const std::string_view line : base::Split(label, '\n')) {
        TextOutA(context, x + kIconMiddle, top, line.data(), line.size());
        top += m_lineHeight;
    }
}

void Panel::PaintStatus(HDC context) const
{
    constexpr int kHeight = 16, kFrame = 2, kIndent = 4;
    RECT strip = ClientArea();
    strip.top = strip.bottom - kHeight;
    FillRect(context, &strip, static_cast<HBRUSH>(GetStockObject(GRAY_BRUSH)));
    InflateRect(&strip, -kFrame, -kFrame);
    FillRect(context, &strip, static_cast<HBRUSH>(GetStockObject(LTGRAY_BRUSH)));

    SetTextColor(context, kTextColor);
    SetBkMode(context, TRANSPARENT);
    SetTextAlign(context, TA_LEFT);
    const std::string text = programs::Text(IDS_FIRST_STATUS + m_selection);
    TextOutA(context, kIndent, strip.top, text.data(), text.size());
}

} // namespace configuration

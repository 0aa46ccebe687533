#include "installer/wizard/gauge.h"

#include "platform/appfw/graphics.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace installer {

CGauge::CGauge(uint32_t minimum, uint32_t maximum, Fill fill)
    : m_minimum(minimum), m_maximum(maximum), m_position(minimum), m_fill(fill)
{
    OnMessage(WM_PAINT, &CGauge::Paint);
}

bool CGauge::CreateInPlaceOf(const appfw::CWnd& dialog, UINT placeholderId, DWORD style, RECT bounds)
{
    if (dialog.Item(placeholderId).Handle()) {
        bounds = dialog.Item(placeholderId).Bounds();
        dialog.Item(placeholderId).Destroy();
    }
    return Create({.text = "Gauge", .style = style, .bounds = bounds, .parent = dialog, .id = placeholderId});
}

void CGauge::SetPos(uint32_t position, bool updateNow)
{
    const int shown = Percentage();
    m_position = std::clamp(position, m_minimum, m_maximum);
    if (Percentage() == shown)
        return;
    Invalidate(false);
    if (updateNow)
        PaintNow();
}

int CGauge::Percentage() const
{
    return m_minimum == m_maximum ? 0 : uint64_t{m_position - m_minimum} * 100 / (m_maximum - m_minimum);
}

LRESULT CGauge::Paint()
{
    const appfw::PaintCanvas canvas(*this);
    if (m_minimum == m_maximum)
        return 0;

    canvas.UseFont(CWnd(Parent()).Font());
    SetTextAlign(canvas.Get(), TA_CENTER);
    const RECT area = ClientRect();
    const std::string text = base::Format("%d%%", Percentage());
    const POINT anchor{area.right / 2, (area.bottom - canvas.Measure(text).cy) / 2};

    // The text is drawn in both parts, so that it stays readable where the edge crosses it.
    const auto paintPart = [&](const RECT& part, int background, int foreground) {
        SetBkColor(canvas.Get(), GetSysColor(background));
        SetTextColor(canvas.Get(), GetSysColor(foreground));
        ExtTextOutA(canvas.Get(), anchor.x, anchor.y, ETO_OPAQUE | ETO_CLIPPED, &part, text.data(), text.size(),
                    nullptr);
    };
    RECT filled = area;
    RECT rest = area;
    if (m_fill == Fill::FromLeft)
        filled.right = rest.left = area.right * Percentage() / 100;
    else
        filled.bottom = rest.top = area.bottom * Percentage() / 100;
    paintPart(filled, COLOR_HIGHLIGHT, COLOR_WINDOW);
    paintPart(rest, COLOR_WINDOW, COLOR_HIGHLIGHT);
    return 0;
}

} // namespace installer

/*
 * Measures and paints one row of the drive list. Both functions take their row height from a
 * Canvas with the list's font, so the space reserved and the space painted agree. Painting goes to
 * a bitmap in memory first and reaches the list in one copy, which avoids flicker.
 */
#include "client/programs/logout/drive_line.h"

#include "platform/base/handle.h"

namespace logout {
namespace {

/// A memory device with a list's font.
class Canvas {
public:
    explicit Canvas(HWND list) : m_dc(CreateCompatibleDC(nullptr))
    {
        // The list keeps ownership of the font. A null answer stands for the system font, which a
        // new device already has selected.
        SelectObject(Dc(), reinterpret_cast<HFONT>(SendMessageA(list, WM_GETFONT, 0, 0)));
        GetTextMetricsA(Dc(), &m_font);
    }

    HDC Dc() const { return m_dc.Get(); }
    int WidestCharacter() const { return m_font.tmMaxCharWidth; }
    int RowHeight() const { return m_font.tmHeight + kLeading; }

    void Write(const std::string& text, int left, int right, int row) const
    {
        // With a row height of 19, row 1 covers 19 to 38. Text too long for its place ends in an
        // ellipsis.
        RECT place{left + kMargin, row * RowHeight(), right, (row + 1) * RowHeight()};
        DrawTextA(Dc(), text.c_str(), -1, &place, DT_SINGLELINE | DT_VCENTER | DT_NOPREFIX | DT_END_ELLIPSIS);
    }

private:
    static constexpr int kLeading = 3;
    static constexpr int kMargin = 3;

    base::Handle<HDC, DeleteDC> m_dc;
    TEXTMETRICA m_font{};
};

} // namespace

UINT DriveLineHeight(HWND list, const BusyDrive& drive)
{
    // A font 16 high gives rows of 19: 19 for a drive without a path, 38 with one.
    return Canvas(list).RowHeight() * (drive.path.empty() ? 1 : 2);
}

void DrawDriveLine(const DRAWITEMSTRUCT& item, const BusyDrive& drive)
{
    const RECT line{0, 0, item.rcItem.right - item.rcItem.left, item.rcItem.bottom - item.rcItem.top};
    // Declared first: a bitmap cannot be deleted while a device holds it.
    const base::GdiObject<HBITMAP> bitmap(CreateCompatibleBitmap(item.hDC, line.right, line.bottom));
    const Canvas canvas(item.hwndItem);
    // The bitmap was made to match the list's device, because a new memory device is monochrome
    // and one matched to it would lose the colours.
    SelectObject(canvas.Dc(), bitmap.Get());

    const bool isSelected = item.itemState & ODS_SELECTED;
    FillRect(canvas.Dc(), &line, GetSysColorBrush(isSelected ? COLOR_HIGHLIGHT : COLOR_WINDOW));
    SetTextColor(canvas.Dc(), GetSysColor(isSelected ? COLOR_HIGHLIGHTTEXT : COLOR_WINDOWTEXT));
    SetBkMode(canvas.Dc(), TRANSPARENT);

    // Room for the two characters of a label, such as "C:", at their widest.
    const int labelWidth = 2 * canvas.WidestCharacter() + 1;
    canvas.Write(drive.label, 0, labelWidth, 0);
    canvas.Write(drive.service, labelWidth, line.right, 0);
    // Indented below the service. An empty path writes nothing, so a row of single height needs no
    // special case.
    canvas.Write(drive.path, labelWidth + canvas.WidestCharacter(), line.right, 1);

    BitBlt(item.hDC, item.rcItem.left, item.rcItem.top, line.right, line.bottom, canvas.Dc(), 0, 0, SRCCOPY);
    // Drawn after the copy, which would otherwise cover it.
    if (item.itemState & ODS_FOCUS)
        DrawFocusRect(item.hDC, &item.rcItem);
}

} // namespace logout

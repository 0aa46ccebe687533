#include "platform/appfw/graphics.h"

namespace appfw {
namespace {

constexpr int kImagesPerGrowth = 16;

LOGFONTA InWeight(HFONT model, int weight)
{
    LOGFONTA description{};
    GetObjectA(model ? model : GetStockObject(DEFAULT_GUI_FONT), sizeof description, &description);
    description.lfWeight = weight;
    return description;
}

} // namespace

CFont::CFont(HFONT model, int weight) : CFont(InWeight(model, weight)) {}

CBitmap CBitmap::Load(UINT id, const Module& module)
{
    return CBitmap(static_cast<HBITMAP>(
        LoadImageA(module.Holding(RT_BITMAP, id), MAKEINTRESOURCEA(id), IMAGE_BITMAP, 0, 0, LR_CREATEDIBSECTION)));
}

SIZE CBitmap::Size() const
{
    BITMAP bitmap{};
    GetObjectA(Get(), sizeof bitmap, &bitmap);
    return {bitmap.bmWidth, bitmap.bmHeight};
}

CImageList::CImageList(int width, int height)
    : Handle(ImageList_Create(width, height, ILC_COLOR32 | ILC_MASK, 0, kImagesPerGrowth))
{
}

int CImageList::Add(HBITMAP bitmap, COLORREF transparent)
{
    // Masking blackens the transparent pixels of the bitmap that it is given.
    const CBitmap copy(static_cast<HBITMAP>(CopyImage(bitmap, IMAGE_BITMAP, 0, 0, LR_CREATEDIBSECTION)));
    return copy ? ImageList_AddMasked(Get(), copy.Get(), transparent) : -1;
}

void Canvas::Restore()
{
    if (m_savedState)
        RestoreDC(m_context, std::exchange(m_savedState, 0));
}

void Canvas::Fill(const RECT& area, COLORREF colour) const
{
    const base::GdiObject<HBRUSH> brush(CreateSolidBrush(colour));
    FillRect(m_context, &area, brush.Get());
}

void Canvas::Line(POINT from, POINT to, HPEN pen) const
{
    const HGDIOBJ previous = SelectObject(m_context, pen);
    MoveToEx(m_context, from.x, from.y, nullptr);
    LineTo(m_context, to.x, to.y);
    SelectObject(m_context, previous);
}

void Canvas::Bitmap(POINT corner, const CBitmap& bitmap) const
{
    const base::Handle<HDC, DeleteDC> source(CreateCompatibleDC(m_context));
    const HGDIOBJ previous = SelectObject(source.Get(), bitmap.Get());
    const SIZE size = bitmap.Size();
    BitBlt(m_context, corner.x, corner.y, size.cx, size.cy, source.Get(), 0, 0, SRCCOPY);
    SelectObject(source.Get(), previous);
}

void Canvas::UseFont(HFONT font) const
{
    if (font)
        SelectObject(m_context, font);
}

void Canvas::Write(std::string_view text, RECT area, UINT format, COLORREF colour) const
{
    SetBkMode(m_context, TRANSPARENT);
    SetTextColor(m_context, colour);
    DrawTextA(m_context, text.data(), text.size(), &area, format);
}

SIZE Canvas::Measure(std::string_view text) const
{
    SIZE size{};
    GetTextExtentPoint32A(m_context, text.data(), text.size(), &size);
    return size;
}

TEXTMETRICA Canvas::Metrics() const
{
    TEXTMETRICA metrics{};
    GetTextMetricsA(m_context, &metrics);
    return metrics;
}

ClientCanvas::ClientCanvas(HWND window) : Canvas(GetDC(window)), m_window(window)
{
    UseFont(reinterpret_cast<HFONT>(SendMessageA(window, WM_GETFONT, 0, 0)));
}

ClientCanvas::~ClientCanvas()
{
    Restore();
    ReleaseDC(m_window, Get());
}

PaintCanvas::PaintCanvas(HWND window) : PAINTSTRUCT{}, Canvas(BeginPaint(window, this)), m_window(window) {}

PaintCanvas::~PaintCanvas()
{
    Restore();
    EndPaint(m_window, this);
}

} // namespace appfw

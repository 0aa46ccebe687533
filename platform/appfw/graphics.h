// Drawing tools, image lists, and the surfaces to draw on.
#pragma once

#include "platform/appfw/module.h"

#include <commctrl.h>

#include <string_view>

namespace appfw {

class CPen : public base::GdiObject<HPEN> {
public:
    CPen() = default;
    CPen(int style, int width, COLORREF colour) : Handle(CreatePen(style, width, colour)) {}
};

class CFont : public base::GdiObject<HFONT> {
public:
    CFont() = default;
    explicit CFont(const LOGFONTA& description) : Handle(CreateFontIndirectA(&description)) {}
    /// Another font in a different weight; null is the font of dialogs.
    CFont(HFONT model, int weight);
};

class CBitmap : public base::GdiObject<HBITMAP> {
public:
    using Handle::Handle;

    /// Keeps the alpha channel. Tests false when there is no such resource.
    static CBitmap Load(UINT id, const Module& module = ThisModule());
    SIZE Size() const;
};

/// The colour that is transparent in a bitmap without an alpha channel.
constexpr COLORREF kTransparentColour = RGB(255, 0, 255);

class CImageList : public base::Handle<HIMAGELIST, ImageList_Destroy> {
public:
    CImageList() = default;
    CImageList(int width, int height);

    /// Adds a copy of one image, or of several side by side. Returns the index of the first, or -1.
    int Add(HBITMAP bitmap, COLORREF transparent = kTransparentColour);
    int Add(HICON icon) { return ImageList_AddIcon(Get(), icon); }
    int Count() const { return ImageList_GetImageCount(Get()); }
};

/// A device context that belongs to somebody else. It is left as it was found.
class Canvas {
public:
    explicit Canvas(HDC context) : m_context(context), m_savedState(SaveDC(context)) {}
    Canvas(const Canvas&) = delete;
    Canvas& operator=(const Canvas&) = delete;
    ~Canvas() { Restore(); }

    HDC Get() const { return m_context; }

    void Fill(const RECT& area, COLORREF colour) const;
    void Line(POINT from, POINT to, HPEN pen) const;
    /// Drawing it a second time removes it.
    void FocusFrame(const RECT& area) const { DrawFocusRect(m_context, &area); }
    void Bitmap(POINT corner, const CBitmap& bitmap) const;

    void UseFont(HFONT font) const;
    /// `format` holds DT_ flags. The background shows through.
    void Write(std::string_view text, RECT area, UINT format, COLORREF colour = GetSysColor(COLOR_WINDOWTEXT)) const;
    SIZE Measure(std::string_view text) const;
    TEXTMETRICA Metrics() const;

protected:
    void Restore();

private:
    HDC m_context;
    int m_savedState;
};

/// A window's client area, with the window's font.
class ClientCanvas : public Canvas {
public:
    explicit ClientCanvas(HWND window);
    ~ClientCanvas();

private:
    HWND m_window;
};

/// The surface of a WM_PAINT handler.
class PaintCanvas : private PAINTSTRUCT, public Canvas {
public:
    explicit PaintCanvas(HWND window);
    ~PaintCanvas();

    /// What needs painting.
    const RECT& Area() const { return rcPaint; }

private:
    HWND m_window;
};

} // namespace appfw

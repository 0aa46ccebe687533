#include "client/support/common/logo_windows.h"

#include "client/support/common/edition.h"
#include "client/support/common/resource_ids.h"
#include "orvex/client_common.h"
#include "platform/base/library.h"

#include <algorithm>

namespace common {
namespace {

/// A window has two words: one for its bitmap, the other for its palette.
constexpr int kFirstWord = 0;
constexpr int kSecondWord = sizeof(LONG_PTR);

struct LogoClass {
    const char* name;
    int bitmap;
    int bitmapFor16Colors;
    int bitmapWord;
    int paletteWord;
    bool enlarges;
};

constexpr LogoClass kLogo{VEV_LOGO_CLASS, IDB_LOGO, IDB_LOGO_16_COLORS, kFirstWord, kSecondWord, true};
constexpr LogoClass kTitle{VEV_TITLE_CLASS, IDB_TITLE, IDB_TITLE_16_COLORS, kSecondWord, kFirstWord, false};

const char* PictureName(const LogoClass& logo)
{
    const HDC screen = GetDC(nullptr);
    const bool has16Colors = GetDeviceCaps(screen, NUMCOLORS) == 16;
    ReleaseDC(nullptr, screen);
    return MAKEINTRESOURCEA(has16Colors ? logo.bitmapFor16Colors : logo.bitmap);
}

const BITMAPINFO* FindPicture(const char* name)
{
    const HRSRC resource = FindResourceA(base::ThisModule(), name, RT_BITMAP);
    return resource ? static_cast<const BITMAPINFO*>(LockResource(LoadResource(base::ThisModule(), resource)))
                    : nullptr;
}

std::span<const RGBQUAD> ColorTable(const BITMAPINFO& picture)
{
    const BITMAPINFOHEADER& header = picture.bmiHeader;
    const bool isFull = header.biClrUsed == 0 && header.biBitCount <= 8;
    return {picture.bmiColors, isFull ? 1u << header.biBitCount : header.biClrUsed};
}

HPALETTE MakePalette(std::span<const RGBQUAD> colors)
{
    if (colors.empty())
        return static_cast<HPALETTE>(GetStockObject(DEFAULT_PALETTE));
    struct {
        WORD version = 0x300;
        WORD count = 0;
        PALETTEENTRY entries[256];
    } palette;
    for (const RGBQUAD& color : colors.first(std::min(colors.size(), std::size(palette.entries))))
        palette.entries[palette.count++] = {color.rgbRed, color.rgbGreen, color.rgbBlue, 0};
    return CreatePalette(reinterpret_cast<const LOGPALETTE*>(&palette));
}

bool LoadPicture(HWND window, const LogoClass& logo)
{
    const char* name = PictureName(logo);
    const BITMAPINFO* picture = FindPicture(name);
    if (!picture)
        return false;
    base::GdiObject<HPALETTE> palette(MakePalette(ColorTable(*picture)));
    base::GdiObject<HBITMAP> bitmap(LoadBitmapA(base::ThisModule(), name));
    if (!palette || !bitmap)
        return false;
    SetWindowLongPtrA(window, logo.paletteWord, reinterpret_cast<LONG_PTR>(palette.Release()));
    SetWindowLongPtrA(window, logo.bitmapWord, reinterpret_cast<LONG_PTR>(bitmap.Release()));
    return true;
}

void FreePicture(HWND window)
{
    for (const int word : {kFirstWord, kSecondWord})
        DeleteObject(reinterpret_cast<HGDIOBJ>(SetWindowLongPtrA(window, word, 0)));
}

void Paint(HWND window, HDC dc, const LogoClass& logo)
{
    RECT client;
    GetClientRect(window, &client);
    FillRect(dc, &client, GetSysColorBrush(LogoBackground()));

    const BITMAPINFO* picture = FindPicture(PictureName(logo));
    const LONG width = picture->bmiHeader.biWidth;
    const LONG height = picture->bmiHeader.biHeight;
    double scale = std::min(static_cast<double>(client.right) / width, static_cast<double>(client.bottom) / height);
    if (!logo.enlarges)
        scale = std::min(scale, 1.0);

    const auto palette = reinterpret_cast<HPALETTE>(GetWindowLongPtrA(window, logo.paletteWord));
    const HPALETTE previous = SelectPalette(dc, palette, FALSE);
    RealizePalette(dc);
    SetStretchBltMode(dc, HALFTONE);
    const auto colors = ColorTable(*picture);
    StretchDIBits(dc, 0, 0, width * scale + 0.5, height * scale + 0.5, 0, 0, width, height,
                  colors.data() + colors.size(), picture, DIB_RGB_COLORS, SRCCOPY);
    SelectPalette(dc, previous, FALSE);
}

template <const LogoClass& logo>
LRESULT CALLBACK LogoProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_NCCREATE:
        // Windows follows a refusal with WM_NCDESTROY, which undoes the default procedure's work.
        return DefWindowProcA(window, message, wParam, lParam) && LoadPicture(window, logo);
    case WM_PAINT: {
        PAINTSTRUCT paint;
        Paint(window, BeginPaint(window, &paint), logo);
        EndPaint(window, &paint);
        return 0;
    }
    case WM_GETDLGCODE:
        return DLGC_STATIC;
    case WM_DESTROY:
        FreePicture(window);
        return 0;
    default:
        return DefWindowProcA(window, message, wParam, lParam);
    }
}

template <const LogoClass& logo>
void Register()
{
    const WNDCLASSA windowClass{.style = CS_GLOBALCLASS | CS_HREDRAW | CS_VREDRAW,
                                .lpfnWndProc = LogoProcedure<logo>,
                                .cbWndExtra = 2 * sizeof(LONG_PTR),
                                .hInstance = base::ThisModule(),
                                .hCursor = LoadCursorA(nullptr, IDC_ARROW),
                                .lpszClassName = logo.name};
    RegisterClassA(&windowClass);
}

} // namespace

void RegisterLogoClasses()
{
    Register<kLogo>();
    Register<kTitle>();
}

} // namespace common

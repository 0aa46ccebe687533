#include "installer/wizard/drawing.h"

#include "platform/base/strings.h"

#include <algorithm>

namespace installer {
namespace {

using MemoryContext = base::Handle<HDC, DeleteDC>;

constexpr int kPointsPerInch = 72;

int Start(int size, int room, Fraction centre)
{
    return std::max(std::min(room * centre.numerator / centre.denominator - size / 2, room - size), 0);
}

} // namespace

appfw::CFont CreateScaledFont(const char* face, int points, const FontOptions& options, HDC device)
{
    const MemoryContext screen(device ? nullptr : CreateCompatibleDC(nullptr));
    const auto scaled = [&](int size, int resolution) {
        return -MulDiv(size, GetDeviceCaps(device ? device : screen.Get(), resolution), kPointsPerInch);
    };
    LOGFONTA description{.lfHeight = scaled(points, LOGPIXELSY),
                         .lfWidth = scaled(options.widthPoints, LOGPIXELSX),
                         .lfEscapement = options.escapement,
                         .lfOrientation = options.orientation,
                         .lfWeight = options.bold ? FW_BOLD : FW_DONTCARE,
                         .lfItalic = options.italic,
                         .lfUnderline = options.underline,
                         .lfStrikeOut = options.strikeOut,
                         .lfCharSet = options.characterSet,
                         .lfOutPrecision = options.outputPrecision,
                         .lfClipPrecision = options.clipPrecision,
                         .lfQuality = options.quality,
                         .lfPitchAndFamily = options.pitchAndFamily};
    base::CopyText(description.lfFaceName, face);
    return appfw::CFont(description);
}

void DrawBitmap(const appfw::CBitmap& bitmap, HDC destination, const BitmapOptions& options)
{
    const MemoryContext memory(CreateCompatibleDC(destination));
    const appfw::Canvas from(memory.Get());
    const appfw::Canvas to(destination);
    if (options.palette) {
        for (const HDC context : {from.Get(), to.Get()}) {
            SelectPalette(context, options.palette, FALSE);
            RealizePalette(context);
        }
    }
    SelectObject(from.Get(), bitmap.Get());
    const auto [width, height] = options.size;
    BitBlt(to.Get(), options.corner.x, options.corner.y, width ? width : bitmap.Size().cx,
           height ? height : bitmap.Size().cy, from.Get(), options.source.x, options.source.y, options.operation);
}

void PositionWindow(const appfw::CWnd& window, Fraction across, Fraction down, HWND reference)
{
    const RECT room = reference ? appfw::CWnd(reference).ScreenRect()
                                : RECT{0, 0, GetSystemMetrics(SM_CXSCREEN), GetSystemMetrics(SM_CYSCREEN)};
    const RECT bounds = window.ScreenRect();
    SetWindowPos(window, nullptr, Start(appfw::Width(bounds), appfw::Width(room), across),
                 Start(appfw::Height(bounds), appfw::Height(room), down), 0, 0,
                 SWP_NOSIZE | SWP_NOZORDER | SWP_NOACTIVATE | SWP_NOREDRAW);
}

} // namespace installer

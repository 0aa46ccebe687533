// Fonts in points, bitmaps, and windows at fractions of the screen.
#pragma once

#include "platform/appfw/graphics.h"
#include "platform/appfw/window.h"

namespace installer {

struct FontOptions {
    bool bold = false;
    bool italic = false;
    /// 0 suits the height.
    int widthPoints = 0;
    int escapement = 0;
    int orientation = 0;
    bool underline = false;
    bool strikeOut = false;
    BYTE characterSet = ANSI_CHARSET;
    BYTE outputPrecision = OUT_DEFAULT_PRECIS;
    BYTE clipPrecision = CLIP_DEFAULT_PRECIS;
    BYTE quality = DEFAULT_QUALITY;
    BYTE pitchAndFamily = FF_SWISS;
};

/// Without a device, for the screen.
appfw::CFont CreateScaledFont(const char* face, int points, const FontOptions& options = {}, HDC device = nullptr);

struct BitmapOptions {
    HPALETTE palette = nullptr;
    POINT corner{};
    /// 0 is the bitmap's own width or height.
    SIZE size{};
    POINT source{};
    DWORD operation = SRCCOPY;
};

void DrawBitmap(const appfw::CBitmap& bitmap, HDC destination, const BitmapOptions& options = {});

struct Fraction {
    int numerator;
    int denominator;
};

/// Puts a window's centre at these fractions of the screen, or of the size of `reference`, as far as it stays inside.
void PositionWindow(const appfw::CWnd& window, Fraction across, Fraction down, HWND reference = nullptr);

} // namespace installer

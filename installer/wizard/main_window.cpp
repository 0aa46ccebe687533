#include "installer/wizard/main_window.h"

#include "installer/resource.h"
#include "installer/wizard/drawing.h"

#include <algorithm>

namespace installer {
namespace {

constexpr char kClassName[] = "TrevvoSetup";
constexpr int kTitlePoints = 24;
constexpr WORD kPaletteVersion = 0x300;

BYTE BlueAt(int step, int steps)
{
    return 255 - 255 * step / steps;
}

/// The default colours, and as many shades of blue as a display with a palette has room for.
HPALETTE CreateRampPalette(HDC display)
{
    struct {
        WORD version = kPaletteVersion;
        WORD count = 0;
        PALETTEENTRY entries[256] = {};
    } palette;
    constexpr int kRoom = std::extent_v<decltype(palette.entries)>;

    const auto standard = static_cast<HPALETTE>(GetStockObject(DEFAULT_PALETTE));
    palette.count = GetPaletteEntries(standard, 0, kRoom, palette.entries);
    const int shades = std::min(GetDeviceCaps(display, SIZEPALETTE), kRoom) - palette.count;
    for (int shade = 0; shade < shades; ++shade)
        palette.entries[palette.count++].peBlue = BlueAt(shade, shades);
    return CreatePalette(reinterpret_cast<const LOGPALETTE*>(&palette));
}

} // namespace

CMainWnd::CMainWnd() : m_titleFont(CreateScaledFont("Arial", kTitlePoints, {.bold = true, .italic = true}))
{
    OnMessage(WM_PAINT, &CMainWnd::Paint);
    OnMessage(WM_ACTIVATEAPP, [this](const appfw::Message& message) { m_applicationActive = message.wParam; });
    OnMessage(WM_QUERYNEWPALETTE, &CMainWnd::TakePalette);
    OnMessage(WM_PALETTECHANGED, [this](const appfw::Message& message) {
        if (reinterpret_cast<HWND>(message.wParam) != Handle())
            TakePalette();
    });
}

bool CMainWnd::Create(const std::string& title, int show)
{
    const WNDCLASSA windowClass{.style = CS_VREDRAW | CS_HREDRAW | CS_DBLCLKS,
                                .lpfnWndProc = DefWindowProcA,
                                .hInstance = GetModuleHandleA(nullptr),
                                .hIcon = appfw::ThisModule().Icon(IDI_INSTALL),
                                .hCursor = LoadCursorA(nullptr, IDC_ARROW),
                                .lpszClassName = kClassName};
    RegisterClassA(&windowClass);
    // Some window managers do not maximize a window with a thin border, so it fills the screen either way.
    RECT screen{};
    SystemParametersInfoA(SPI_GETWORKAREA, 0, &screen, 0);
    Attach(CreateWindowA(
        kClassName, title.c_str(), WS_MAXIMIZE | WS_BORDER | WS_SYSMENU | WS_MINIMIZEBOX | WS_MAXIMIZEBOX, screen.left,
        screen.top, appfw::Width(screen), appfw::Height(screen), nullptr, nullptr, windowClass.hInstance, nullptr));
    if (!Handle())
        return false;
    OwnWindow();
    m_palette.Reset(CreateRampPalette(appfw::ClientCanvas(*this).Get()));
    ShowWindow(*this, show);
    PaintNow();
    return true;
}

bool CMainWnd::RealizePaletteIn(HWND window) const
{
    const appfw::ClientCanvas canvas(window);
    SelectPalette(canvas.Get(), m_palette.Get(), FALSE);
    const UINT changed = RealizePalette(canvas.Get());
    return changed != 0 && changed != GDI_ERROR;
}

LRESULT CMainWnd::TakePalette()
{
    const bool changed = RealizePaletteIn(*this);
    if (changed)
        Invalidate();
    return changed;
}

LRESULT CMainWnd::Paint()
{
    const appfw::PaintCanvas canvas(*this);
    SelectPalette(canvas.Get(), m_palette.Get(), FALSE);
    RealizePalette(canvas.Get());
    PaintRamp(canvas);
    PaintTitle(canvas);
    return 0;
}

void CMainWnd::PaintRamp(const appfw::PaintCanvas& canvas) const
{
    const RECT& area = canvas.Area();
    const LONG height = ClientRect().bottom;
    for (LONG y = area.top; y < std::min(area.bottom, height); ++y) {
        const BYTE blue = BlueAt(y, height);
        canvas.Fill({area.left, y, area.right, y + 1}, m_applicationActive ? PALETTERGB(0, 0, blue) : RGB(0, 0, blue));
    }
}

void CMainWnd::PaintTitle(const appfw::Canvas& canvas) const
{
    constexpr UINT kFormat = DT_SINGLELINE | DT_NOCLIP | DT_NOPREFIX;
    const RECT place{GetSystemMetrics(SM_CXHTHUMB), GetSystemMetrics(SM_CYVTHUMB), ClientRect().right,
                     ClientRect().bottom};
    RECT shadow = place;
    OffsetRect(&shadow, 2 * GetSystemMetrics(SM_CXDLGFRAME), 2 * GetSystemMetrics(SM_CYDLGFRAME));

    canvas.UseFont(m_titleFont.Get());
    canvas.Write(GetText(), shadow, kFormat, RGB(0, 0, 0));
    canvas.Write(GetText(), place, kFormat, RGB(255, 255, 255));
}

} // namespace installer

#include "tests/support/screenshot.h"

#include "platform/base/files.h"
#include "platform/base/process.h"
#include "tests/support/background.h"
#include "tests/support/window_access.h"

#include <zlib.h>

#include <algorithm>
#include <span>
#include <stdexcept>

namespace test {
namespace {

struct Picture {
    int width;
    int height;
    std::vector<RGBQUAD> pixels;
};

bool NeedsPainting(HWND window)
{
    return IsWindowVisible(window) &&
           (GetUpdateRect(window, nullptr, FALSE) || std::ranges::any_of(ChildrenOf(window), NeedsPainting));
}

Picture Capture(HWND window)
{
    RECT area{};
    GetWindowRect(window, &area);
    Picture picture{area.right - area.left, area.bottom - area.top};
    picture.pixels.resize(picture.width * picture.height);

    const HDC screen = GetDC(nullptr);
    const base::GdiObject<HBITMAP> bitmap(CreateCompatibleBitmap(screen, picture.width, picture.height));
    {
        const base::Handle<HDC, DeleteDC> memory(CreateCompatibleDC(screen));
        SelectObject(memory.Get(), bitmap.Get());
        BitBlt(memory.Get(), 0, 0, picture.width, picture.height, screen, area.left, area.top, SRCCOPY);
    }
    BITMAPINFO topDown{{sizeof topDown.bmiHeader, picture.width, -picture.height, 1, 32, BI_RGB}};
    GetDIBits(screen, bitmap.Get(), 0, picture.height, picture.pixels.data(), &topDown, DIB_RGB_COLORS);
    ReleaseDC(nullptr, screen);
    return picture;
}

/// What a window has painted reaches the screen a moment later.
Picture CaptureWhenStill(HWND window)
{
    constexpr int kMostTries = 20;
    constexpr ULONGLONG kPause = 60;

    Picture picture{};
    for (int tries = 0; tries < kMostTries; ++tries) {
        EventuallyPumping([end = GetTickCount64() + kPause] { return GetTickCount64() >= end; });
        const Picture before = std::exchange(picture, Capture(window));
        if (!NeedsPainting(window) &&
            std::ranges::equal(std::as_bytes(std::span(before.pixels)), std::as_bytes(std::span(picture.pixels))))
            break;
    }
    return picture;
}

std::string BigEndian(uint32_t number)
{
    number = __builtin_bswap32(number);
    return {reinterpret_cast<const char*>(&number), sizeof number};
}

std::string Chunk(const char* type, const std::string& content)
{
    const std::string body = type + content;
    return BigEndian(content.size()) + body +
           BigEndian(crc32(0, reinterpret_cast<const Bytef*>(body.data()), body.size()));
}

std::string EncodePng(const Picture& picture)
{
    constexpr Bytef kUnfiltered = 0;
    std::vector<Bytef> rows;
    for (size_t index = 0; const RGBQUAD& pixel : picture.pixels) {
        if (index++ % picture.width == 0)
            rows.push_back(kUnfiltered);
        rows.insert(rows.end(), {pixel.rgbRed, pixel.rgbGreen, pixel.rgbBlue});
    }
    uLongf size = compressBound(rows.size());
    std::string compressed(size, '\0');
    compress(reinterpret_cast<Bytef*>(compressed.data()), &size, rows.data(), rows.size());
    compressed.resize(size);

    const std::string eightBitRgb{8, 2, 0, 0, 0};
    return "\x89PNG\r\n\x1A\n" + Chunk("IHDR", BigEndian(picture.width) + BigEndian(picture.height) + eightBitRgb) +
           Chunk("IDAT", compressed) + Chunk("IEND", "");
}

} // namespace

void SaveScreenshot(HWND window, const std::string& name)
{
    const auto folder = base::ReadEnvironment("ORVEX_SCREENSHOTS");
    if (!folder)
        return;
    SetWindowPos(GetAncestor(window, GA_ROOT), HWND_TOP, 0, 0, 0, 0, SWP_NOMOVE | SWP_NOSIZE | SWP_NOACTIVATE);
    const std::string path = base::JoinPath(*folder, name + ".png");
    if (!base::CreateFolders(base::FolderOf(path)) || !base::WriteWholeFile(path, EncodePng(CaptureWhenStill(window))))
        throw std::runtime_error("Could not write " + path);
}

} // namespace test

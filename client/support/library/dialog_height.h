// For dialogs that show only their upper part.
#pragma once

#include <windows.h>

namespace support {

inline RECT FrameOf(HWND window)
{
    RECT frame{};
    GetWindowRect(window, &frame);
    return frame;
}

inline int HeightOf(HWND window)
{
    return FrameOf(window).bottom - FrameOf(window).top;
}

/// How far a control's bottom edge lies below the top of its dialog's frame.
inline int DepthOf(HWND control)
{
    return FrameOf(control).bottom - FrameOf(GetParent(control)).top;
}

inline void SetHeight(HWND window, int height)
{
    const RECT frame = FrameOf(window);
    SetWindowPos(window, nullptr, 0, 0, frame.right - frame.left, height, SWP_NOMOVE | SWP_NOZORDER | SWP_NOACTIVATE);
}

} // namespace support

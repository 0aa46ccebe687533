#pragma once

#include "platform/base/handle.h"

namespace setup {

using OwnedWindow = base::Handle<HWND, DestroyWindow>;

/// A window class of the program, registered for as long as the object lives.
class WindowClass {
public:
    /// Fills in the program's module and the arrow cursor.
    explicit WindowClass(WNDCLASSA description) : m_name(description.lpszClassName)
    {
        description.hInstance = GetModuleHandleA(nullptr);
        description.hCursor = LoadCursorA(nullptr, IDC_ARROW);
        RegisterClassA(&description);
    }
    WindowClass(const WindowClass&) = delete;
    WindowClass& operator=(const WindowClass&) = delete;
    ~WindowClass() { UnregisterClassA(m_name, GetModuleHandleA(nullptr)); }

    /// A hidden window, at the place that Windows chooses.
    OwnedWindow Create(const char* title, DWORD style, SIZE size = {CW_USEDEFAULT, 0}, DWORD extendedStyle = 0) const
    {
        return OwnedWindow(CreateWindowExA(extendedStyle, m_name, title, style, CW_USEDEFAULT, 0, size.cx, size.cy,
                                           nullptr, nullptr, GetModuleHandleA(nullptr), nullptr));
    }

private:
    const char* m_name;
};

} // namespace setup

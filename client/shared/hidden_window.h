// How a library inside another program hears the workstation's broadcasts.
#pragma once

#include "platform/base/library.h"

namespace client {

/// For a library with a thread of its own, for which it could not wait while it is being unloaded.
inline void KeepLibraryLoaded()
{
    HMODULE pinned;
    GetModuleHandleExA(GET_MODULE_HANDLE_EX_FLAG_PIN | GET_MODULE_HANDLE_EX_FLAG_FROM_ADDRESS,
                       reinterpret_cast<const char*>(base::ThisModule()), &pinned);
}

/// Serves a hidden top-level window until the thread is told to quit. False when it cannot be created.
inline bool RunHiddenWindow(const char* className, WNDPROC procedure)
{
    const HMODULE module = base::ThisModule();
    const WNDCLASSA windowClass{.lpfnWndProc = procedure, .hInstance = module, .lpszClassName = className};
    RegisterClassA(&windowClass);
    const HWND window = CreateWindowA(className, "", WS_POPUP, 0, 0, 0, 0, nullptr, nullptr, module, nullptr);
    for (MSG message; window && GetMessageA(&message, nullptr, 0, 0) > 0;)
        DispatchMessageA(&message);
    DestroyWindow(window);
    UnregisterClassA(className, module);
    return window != nullptr;
}

} // namespace client

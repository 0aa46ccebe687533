// Owners for everything that Windows hands out and wants back.
#pragma once

#include <windows.h>
#include <winsvc.h>

#include <cstdint>
#include <utility>

namespace base {

/// Owns one handle and gives it to `Close` when it goes. `kInvalid` is the value that means "none".
template <typename T, auto Close, intptr_t kInvalid = 0>
class Handle {
public:
    Handle() = default;
    explicit Handle(T value) : m_value(value) {}
    Handle(Handle&& other) noexcept : m_value(other.Release()) {}
    Handle& operator=(Handle&& other) noexcept
    {
        Reset(other.Release());
        return *this;
    }
    ~Handle() { Reset(); }

    T Get() const { return m_value; }
    explicit operator bool() const { return m_value != Invalid(); }

    /// Gives the handle up without closing it.
    T Release() { return std::exchange(m_value, Invalid()); }

    void Reset(T value = Invalid())
    {
        if (const T old = std::exchange(m_value, value); old != Invalid())
            Close(old);
    }

    /// For functions that return a handle through a pointer.
    T* Receive()
    {
        Reset();
        return &m_value;
    }

private:
    static T Invalid() { return (T)kInvalid; }

    T m_value = Invalid();
};

/// An event, mutex, mapping, thread, process or token.
using KernelHandle = Handle<HANDLE, CloseHandle>;
/// A file or pipe, whose functions report failure as INVALID_HANDLE_VALUE.
using FileHandle = Handle<HANDLE, CloseHandle, -1>;
using FindHandle = Handle<HANDLE, FindClose, -1>;
using MappedView = Handle<void*, UnmapViewOfFile>;
using ServiceHandle = Handle<SC_HANDLE, CloseServiceHandle>;
using GlobalMemory = Handle<HGLOBAL, GlobalFree>;
using IconHandle = Handle<HICON, DestroyIcon>;
using MenuHandle = Handle<HMENU, DestroyMenu>;
template <typename T>
using GdiObject = Handle<T, DeleteObject>;

} // namespace base

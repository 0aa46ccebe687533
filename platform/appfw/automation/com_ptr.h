// Owners for a reference to a COM object and for a thread's apartment.
#pragma once

#include <windows.h>

#include <ole2.h>

#include <utility>

namespace appfw {

template <typename T>
class ComPtr {
public:
    ComPtr() = default;
    /// Takes a reference of its own.
    explicit ComPtr(T* object) : m_object(object)
    {
        if (m_object)
            m_object->AddRef();
    }
    ComPtr(const ComPtr& other) : ComPtr(other.m_object) {}
    ComPtr(ComPtr&& other) noexcept : m_object(other.Detach()) {}
    template <typename Derived>
    ComPtr(ComPtr<Derived> other) : m_object(other.Detach())
    {
    }
    ComPtr& operator=(ComPtr other) noexcept
    {
        std::swap(m_object, other.m_object);
        return *this;
    }
    ~ComPtr() { Reset(); }

    T* Get() const { return m_object; }
    T* operator->() const { return m_object; }
    T& operator*() const { return *m_object; }
    explicit operator bool() const { return m_object != nullptr; }

    /// Gives the reference up without releasing it.
    T* Detach() { return std::exchange(m_object, nullptr); }

    void Reset()
    {
        if (T* old = Detach())
            old->Release();
    }

    /// For functions that return a reference through a pointer.
    T** Receive()
    {
        Reset();
        return &m_object;
    }
    void** ReceiveUntyped() { return reinterpret_cast<void**>(Receive()); }

    /// Another interface of the same object; empty when it has none.
    template <typename Other>
    ComPtr<Other> As() const
    {
        ComPtr<Other> other;
        if (m_object)
            m_object->QueryInterface(__uuidof(Other), other.ReceiveUntyped());
        return other;
    }

private:
    T* m_object = nullptr;
};

/// Makes the thread a single-threaded apartment for a scope. Declare it before the thread's connectors.
class OleApartment {
public:
    OleApartment() : m_result(OleInitialize(nullptr)) {}
    OleApartment(const OleApartment&) = delete;
    OleApartment& operator=(const OleApartment&) = delete;
    ~OleApartment()
    {
        if (*this)
            OleUninitialize();
    }

    explicit operator bool() const { return SUCCEEDED(m_result); }

private:
    HRESULT m_result;
};

} // namespace appfw

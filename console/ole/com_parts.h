// IUnknown for an object with several interfaces.
#pragma once

#include "platform/appfw/automation/com_object.h"

namespace console {

/// Make it with appfw::MakeObject. The first interface is its identity.
template <typename First, typename... Other>
class ComParts : public First, public Other... {
public:
    ComParts() = default;
    ComParts(const ComParts&) = delete;
    ComParts& operator=(const ComParts&) = delete;
    virtual ~ComParts() = default;

    STDMETHODIMP QueryInterface(REFIID id, void** object) final
    {
        if (!object)
            return E_POINTER;
        *object = id == IID_IUnknown || id == __uuidof(First) ? static_cast<First*>(this) : AlsoAs(id);
        ((id == __uuidof(Other) ? * object = static_cast<Other*>(this) : nullptr), ...);
        if (!*object)
            return E_NOINTERFACE;
        AddRef();
        return S_OK;
    }

    STDMETHODIMP_(ULONG) AddRef() final { return ++m_references; }

    STDMETHODIMP_(ULONG) Release() final
    {
        const ULONG left = --m_references;
        if (left == 0)
            delete this;
        return left;
    }

protected:
    /// For the bases of the interfaces, and for further ids.
    virtual void* AlsoAs(REFIID id) = 0;

private:
    ULONG m_references = 0;
};

/// Gives a method's result to a caller who may have passed no room for it.
template <typename T, typename Value>
HRESULT Give(T* result, Value value, HRESULT status = S_OK)
{
    if (!result)
        return E_POINTER;
    *result = value;
    return status;
}

} // namespace console

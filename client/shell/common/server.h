// The COM server around a shell extension. Each library links a copy, and defines kExtension.
#pragma once

#include "platform/base/guarded.h"

#include <shlobj.h>

#include <atomic>
#include <memory>
#include <string>

namespace shell {

struct Extension {
    const CLSID& id;
    const char* resourceLibrary;
    HRESULT (*create)(REFIID wanted, void** object);
};

extern const Extension kExtension;

/// The extension's resource library, loaded at the first call and kept; null when it is missing.
HMODULE Resources();
std::string Text(UINT id);

/// Keeps the library loaded for as long as it lives.
class LiveObject {
public:
    LiveObject();
    LiveObject(const LiveObject&) = delete;
    LiveObject& operator=(const LiveObject&) = delete;
    ~LiveObject();

    /// For the common controls, which count a sheet's pages in too.
    static UINT* Count();
};

/// IUnknown for an object with these interfaces, of which the first is its identity. It is made with Create.
template <typename Own, typename... Further>
class Object : public Own, public Further... {
public:
    virtual ~Object() = default;

    HRESULT STDMETHODCALLTYPE QueryInterface(REFIID id, void** object) final
    {
        if (!object)
            return E_POINTER;
        *object = id == IID_IUnknown || id == __uuidof(Own) ? static_cast<Own*>(this) : nullptr;
        ((*object = id == __uuidof(Further) ? static_cast<Further*>(this) : *object), ...);
        if (!*object)
            return E_NOINTERFACE;
        AddRef();
        return S_OK;
    }

    ULONG STDMETHODCALLTYPE AddRef() final { return ++m_references; }

    ULONG STDMETHODCALLTYPE Release() final
    {
        const ULONG left = --m_references;
        if (left == 0)
            delete this;
        return left;
    }

private:
    LiveObject m_live;
    std::atomic<ULONG> m_references = 1;
};

/// Makes an object and asks it for an interface.
template <typename Made>
HRESULT Create(REFIID wanted, void** object)
{
    return base::Guarded(E_OUTOFMEMORY, [&] {
        Made* made = std::make_unique<Made>().release();
        const HRESULT result = made->QueryInterface(wanted, object);
        made->Release();
        return result;
    });
}

} // namespace shell

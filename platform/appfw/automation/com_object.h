// Reference counting for the objects of a server, and the count that keeps the server loaded.
#pragma once

#include "platform/appfw/automation/com_ptr.h"

#include <atomic>
#include <memory>

namespace appfw {

/// Counts for the program or library into which this code is linked.
void LockServer();
void UnlockServer();
bool IsServerLocked();

/// IUnknown for an object with one interface. It is made with MakeObject, and locks the server while it lives.
template <typename Interface>
class ComObject : public Interface {
public:
    ComObject() { LockServer(); }
    ComObject(const ComObject&) = delete;
    ComObject& operator=(const ComObject&) = delete;
    virtual ~ComObject() { UnlockServer(); }

    HRESULT STDMETHODCALLTYPE QueryInterface(REFIID id, void** object) final
    {
        if (!object)
            return E_POINTER;
        *object = nullptr;
        if (id != IID_IUnknown && id != __uuidof(Interface) && !AlsoAnswers(id))
            return E_NOINTERFACE;
        *object = static_cast<Interface*>(this);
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

protected:
    /// Further ids for the same interface.
    virtual bool AlsoAnswers(REFIID) const { return false; }

private:
    std::atomic<ULONG> m_references = 0;
};

template <typename Object, typename... Argument>
ComPtr<Object> MakeObject(Argument&&... arguments)
{
    return ComPtr<Object>(std::make_unique<Object>(std::forward<Argument>(arguments)...).release());
}

} // namespace appfw

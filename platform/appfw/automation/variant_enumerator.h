// The base of the enumerator that a collection returns as _NewEnum, with which scripts run "For Each".
#pragma once

#include "platform/appfw/automation/com_object.h"
#include "platform/appfw/automation/variant.h"

#include <optional>

namespace appfw {

class CVariantEnumerator : public ComObject<IEnumVARIANT> {
public:
    HRESULT STDMETHODCALLTYPE Next(ULONG count, VARIANT* items, ULONG* fetched) final;
    HRESULT STDMETHODCALLTYPE Skip(ULONG count) final;
    HRESULT STDMETHODCALLTYPE Reset() final;
    HRESULT STDMETHODCALLTYPE Clone(IEnumVARIANT** copy) final;

protected:
    /// Nothing at the end. A COleException fails the call, unless items came before it: then it only cuts it short.
    virtual std::optional<Variant> NextItem() = 0;
    virtual void Rewind() = 0;
    /// An independent enumerator at the same position.
    virtual ComPtr<IEnumVARIANT> Copy() const = 0;

private:
    HRESULT Advance(ULONG count, VARIANT* items, ULONG& done);
};

} // namespace appfw

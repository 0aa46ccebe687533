// The base of every object that scripts and other components call through IDispatch.
#pragma once

#include "platform/appfw/automation/com_object.h"
#include "platform/appfw/automation/dispatch_table.h"

namespace appfw {

class CAutomationObject : public ComObject<IDispatch> {
public:
    HRESULT STDMETHODCALLTYPE GetTypeInfoCount(UINT* count) final;
    HRESULT STDMETHODCALLTYPE GetTypeInfo(UINT index, LCID locale, ITypeInfo** information) final;
    HRESULT STDMETHODCALLTYPE GetIDsOfNames(REFIID, LPOLESTR* names, UINT count, LCID locale, DISPID* ids) final;
    HRESULT STDMETHODCALLTYPE Invoke(DISPID id, REFIID, LCID locale, WORD flags, DISPPARAMS* call, VARIANT* result,
                                     EXCEPINFO* exception, UINT* badArgument) final;

protected:
    /// Return a static table.
    virtual const DispatchTable& Members() const = 0;

    bool AlsoAnswers(REFIID id) const override;
};

} // namespace appfw

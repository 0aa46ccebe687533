// A call into a library that may not be installed, or must not be loaded before it is needed.
#pragma once

#include "platform/base/library.h"

namespace base {

/// One export of a library that stays loaded for as long as this object lives. Tests false when either is missing.
///
///     const LateCall<decltype(GetClientVersion)> getVersion(VEV_SETUP_LIBRARY, "GetClientVersion");
///     return getVersion ? getVersion() : 0;
template <typename Function>
class LateCall {
public:
    LateCall(const char* library, const char* name)
        : m_library(LoadLibraryA(library)), m_function(FindExport<Function>(m_library.Get(), name))
    {
    }

    explicit operator bool() const { return m_function != nullptr; }
    /// Why the call cannot be made, as a Windows error.
    DWORD Error() const { return m_library ? ERROR_PROC_NOT_FOUND : ERROR_MOD_NOT_FOUND; }

    template <typename... Argument>
    auto operator()(Argument... arguments) const
    {
        return m_function(arguments...);
    }

private:
    Library m_library;
    Function* m_function;
};

} // namespace base

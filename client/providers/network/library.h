// What the provider loads beside itself, and what all its entries share.
#pragma once

#include "platform/base/guarded.h"
#include "platform/base/library.h"

#include <winnetwk.h>

namespace provider {

/// The router finds the provider of a resource by this name.
constexpr char kProviderName[] = "Tolmar ORVEX Network";

/// Each is null when it could not be loaded; connections work without them.
HMODULE Resources();
HMODULE SupportLibrary();

/// Each build's own part of loading and freeing the library.
void OnAttach();
void OnDetach();

/// A text of the resource library, with `value` in the place of "%s".
std::string Text(UINT id, std::string_view value = "");
void ShowError(HWND owner, const std::string& text);

/// The answers that both builds give to NPGetCaps.
DWORD CommonCapability(DWORD index);

/// Runs the body of an entry.
template <typename Body>
DWORD Entry(const Body& body) noexcept
{
    return base::Guarded<DWORD>(WN_NO_NETWORK, body);
}

} // namespace provider

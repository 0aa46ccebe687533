// What the configuration areas share, and what their sequence needs of them beyond their exports.
#pragma once

#include "platform/base/guarded.h"

#include <windows.h>

#include <string>

namespace setup {

/// What most SetConfig and Unload exports return, whether or not every step worked.
constexpr int kDone = 1;

/// Runs the steps of such an export.
template <typename Steps>
int Perform(const Steps& steps)
{
    base::Guarded(steps);
    return kDone;
}

/// Whether an Unload export prepares for another version, which registers the same again. Its services then stay,
/// because one that a program has open could not be created anew, and so do its places in lists that have an order.
bool IsUpgrade(bool keep);

// These append an area's registry settings to the INI file.
void SaveTransportSettings(const std::string& iniPath);
void SaveWorkstationSettings(const std::string& iniPath);
void SaveComputerSettings(const std::string& iniPath);

/// For when the network setup of Windows has started us, and will review the bindings itself.
void SkipBindingReview();

} // namespace setup

// A combo box that offers the servers of the directory.
#pragma once

#include "platform/appfw/controls.h"

namespace modules {

constexpr size_t kLongestServerName = 16;

/// Fills a combo box that is still empty. Throws the reason when the servers cannot be listed.
void FillServers(const appfw::CComboBox& box);

/// Lists the servers when it is first dropped down.
class CServerComboBox : public appfw::CComboBox {
public:
    CServerComboBox()
    {
        OnOwnNotice(CBN_DROPDOWN, [this] { FillServers(*this); });
    }
};

} // namespace modules

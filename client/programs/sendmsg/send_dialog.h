#pragma once

#include "orvex/directory.h"
#include "platform/base/plain_dialog.h"

#include <span>

namespace sendmsg {

/// Stays open after each message, and ends with 0.
class SendDialog : public base::PlainDialog {
public:
    SendDialog();

private:
    void OnInit() override;
    void OnCommand(int id, int notification) override;

    void SendToAll();
    void SendTo(std::span<const std::string> names);
    VEV_STATUS SendTo(VEV_DV_SESS* session, const char* name);
    void Browse() const;

    void ShowProgress(UINT format, const char* name);
    void ShowReady() const;
    void Complain(UINT text, VEV_STATUS status) const;

    /// Until then the status line keeps the template's hint.
    bool m_hasShownName = false;
};

} // namespace sendmsg

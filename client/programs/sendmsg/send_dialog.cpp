#include "client/programs/sendmsg/send_dialog.h"

#include "client/programs/common/help.h"
#include "client/programs/common/program.h"
#include "client/programs/sendmsg/edition.h"
#include "client/programs/sendmsg/recipients.h"
#include "client/programs/sendmsg/resources/resource_ids.h"
#include "client/providers/names/directory_session.h"
#include "orvex/accounts.h"
#include "orvex/client_support.h"
#include "orvex/dvda_dialogs.h"
#include "orvex/login.h"
#include "orvex/sockets.h"
#include "platform/base/scope_exit.h"
#include "platform/base/strings.h"
#include "platform/base/wait_cursor.h"

#include <algorithm>

namespace sendmsg {
namespace {

using programs::Resources;

constexpr DWORD kHelpTopic = 10;
constexpr size_t kLongestRecipient = 64;
constexpr size_t kLongestText = 72;
constexpr VEV_STATUS kNoAssistanceService = 1810;

/// The default service's port and name; the null port, which means any service, when there is no default.
VEV_PORT FindAssistance(char (&service)[VEV_DVDA_SERVICE_SIZE])
{
    VEV_PORT port;
    VevSetPortNull(&port);
    if (VevGetDefaultDvdaService(service) == VEV_OK && *service && VevGetRpcPort(service, &port, nullptr) != VEV_OK)
        std::ranges::fill(port.bytes, kUnknownPortByte);
    return port;
}

} // namespace

SendDialog::SendDialog() : PlainDialog(Resources(), "SendDlg") {}

void SendDialog::OnInit()
{
    programs::SetProgramIcon(Window());
    LimitText(IDC_RECIPIENT, kLongestRecipient);
    LimitText(IDC_TEXT, kLongestText);
    Enable({IDOK}, false);
}

void SendDialog::OnCommand(int id, int notification)
{
    switch (id) {
    case IDC_RECIPIENT:
    case IDC_TEXT:
        if (notification == EN_CHANGE) {
            Enable({IDOK}, !Text(IDC_RECIPIENT).empty() && !Text(IDC_TEXT).empty());
            ShowReady();
        }
        break;
    case IDOK:
        // Enter comes here also while the button is disabled.
        if (IsWindowEnabled(Item(IDOK)))
            SendToAll();
        break;
    case IDC_BROWSE:
        return Browse();
    case IDC_SEND_HELP:
        return programs::CallHelp(Window(), programs::kMessagesHelp, HELP_CONTEXT, kHelpTopic);
    case IDCANCEL:
        programs::CallHelp(Window(), programs::kMessagesHelp, HELP_QUIT);
        return End(0);
    }
}

void SendDialog::SendToAll()
{
    SetCapture(Window());
    const base::ScopeExit release(ReleaseCapture);
    const base::WaitCursor waiting;

    const Recipients recipients = FindRecipients(std::string(base::Trim(Text(IDC_RECIPIENT))),
                                                 [this](const char* name) { ShowProgress(IDS_ADDED, name); });
    if (!recipients.complaint)
        return SendTo(recipients.names);
    Complain(recipients.complaint, recipients.status);
    if (!recipients.status)
        Focus(IDC_RECIPIENT);
}

void SendDialog::SendTo(std::span<const std::string> names)
{
    provider::DirectorySession session;
    if (!session)
        return Complain(IDS_NO_SESSION, session.Status());

    for (const std::string& name : names) {
        const VEV_STATUS status = SendTo(session.Get(), name.c_str());
        if (status == VEV_OK)
            continue;
        ShowProgress(IDS_NOT_SENT, name.c_str());
        const bool isLast = &name == &names.back();
        if (IDErrorMessageBoxf(Resources(), Window(), status, isLast ? IDS_NOT_SENT : IDS_NOT_SENT_GO_ON,
                               IDS_SEND_CAPTION, MB_ICONERROR | (isLast ? MB_OK : MB_YESNO), name.c_str()) != IDYES)
            break;
    }
}

VEV_STATUS SendDialog::SendTo(VEV_DV_SESS* session, const char* name)
{
    VEV_USER_PORTS logins{};
    VEV_STATUS status = IsDvNamePattern(name) ? VEV_OK : VevGetUserPorts(session, nullptr, name, &logins);
    if (status == VEV_OK && logins.count)
        status = VevSendUserMsg(name, Text(IDC_TEXT).c_str());
    if (status == VEV_OK)
        ShowProgress(logins.count ? IDS_SENT : IDS_NOT_LOGGED_ON, name);
    return status;
}

void SendDialog::Browse() const
{
    char service[VEV_DVDA_SERVICE_SIZE] = "";
    VEV_DVDA_SESSION session = nullptr;
    VEV_STATUS status;
    {
        const base::WaitCursor waiting;
        const VEV_PORT port = FindAssistance(service);
        status = VevStartDvdaSession(&port, &session);
    }
    if (status == kNoAssistanceService || status == VEV_TIMED_OUT) {
        IDMessageBox(Resources(), Window(), IDS_NO_ASSISTANCE, IDS_BROWSE_TITLE, MB_ICONERROR);
        return;
    }
    if (status)
        return Complain(IDS_BROWSE_FAILED, status);
    const base::ScopeExit endSession([session] { VevEndDvdaSession(session); });

    const std::string title = programs::Text(IDS_BROWSE_TITLE) + ':' + service;
    int selected = FALSE;
    char name[VEV_BROWSE_NAME_SIZE] = "";
    status = VevDlgDvdaSelectNew(session, Window(), VEV_BROWSE_USERS | VEV_BROWSE_NICKNAMES | VEV_BROWSE_LISTS,
                                 title.c_str(), &selected, name);
    if (status)
        Complain(IDS_BROWSE_FAILED, status);
    else if (selected)
        SetText(IDC_RECIPIENT, name);
}

void SendDialog::ShowProgress(UINT format, const char* name)
{
    m_hasShownName = true;
    char text[256] = "";
    LoadStringf(Resources(), format, text, sizeof text, name);
    SetText(IDC_PROGRESS, text);
    UpdateWindow(Item(IDC_PROGRESS));
}

void SendDialog::ShowReady() const
{
    if (m_hasShownName)
        SetText(IDC_PROGRESS, programs::Text(IDS_READY));
}

void SendDialog::Complain(UINT text, VEV_STATUS status) const
{
    ShowReady();
    if (status)
        IDErrorMessageBox(Resources(), Window(), status, text, IDS_SEND_CAPTION, MB_ICONERROR);
    else
        IDMessageBox(Resources(), Window(), text, IDS_SEND_CAPTION, MB_ICONEXCLAMATION);
}

} // namespace sendmsg

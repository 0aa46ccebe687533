#include "setup/library/desktop/progman.h"

#include "platform/base/strings.h"
#include "platform/base/trace.h"

extern "C" HDDEDATA CALLBACK ProgHelpDdeCallback(UINT type, UINT format, HCONV, HSZ, HSZ, HDDEDATA, ULONG_PTR,
                                                 ULONG_PTR)
{
    base::Trace("[ORXCLI] Dde callback, type=%d format=%d.\r\n", type, format);
    return nullptr;
}

namespace setup {
namespace {

constexpr DWORD kSecond = 1000;
constexpr DWORD kRequestTimeout = 120 * kSecond;
/// The longest that is not TIMEOUT_ASYNC.
constexpr DWORD kNoTimeout = MAXLONG;

} // namespace

void Progman::ProgmanConnect()
{
    if (DdeInitializeA(&m_instance, ProgHelpDdeCallback, APPCMD_CLIENTONLY | CBF_SKIP_ALLNOTIFICATIONS, 0))
        return;
    base::Trace("[ORXCLI] Dde initialize, instance=%08lX.\r\n", m_instance);
    Sleep(kSecond);
    const HSZ name = DdeCreateStringHandleA(m_instance, "Progman", CP_WINANSI);
    base::Trace("[ORXCLI] Dde got string handle, = %08lX.\r\n", reinterpret_cast<ULONG_PTR>(name));
    m_conversation = DdeConnect(m_instance, name, name, nullptr);
    base::Trace("[ORXCLI] Dde connect to progman, conv=%08lX.\r\n", reinterpret_cast<ULONG_PTR>(m_conversation));
    DdeFreeStringHandle(m_instance, name);
}

void Progman::ProgmanDisconnect()
{
    if (m_conversation)
        DdeDisconnect(m_conversation);
    if (m_instance)
        DdeUninitialize(m_instance);
}

void Progman::ProgmanExecute(const std::string& command, int pauseSeconds) const
{
    if (!m_conversation)
        return;
    base::Trace("[ORXCLI] Dde transaction to progman, command = %s.\r\n", command.c_str());
    std::string data = command;
    DdeClientTransaction(reinterpret_cast<BYTE*>(data.data()), data.size() + 1, m_conversation, nullptr, CF_TEXT,
                         XTYP_EXECUTE, kNoTimeout, nullptr);
    Sleep(pauseSeconds * kSecond);
}

std::optional<std::string> Progman::ProgmanRequest(const std::string& group) const
{
    if (!m_conversation)
        return std::nullopt;
    base::Trace("[ORXCLI] Dde transaction to progman, item = %s.\r\n", group.c_str());
    const HSZ item = DdeCreateStringHandleA(m_instance, group.c_str(), CP_WINANSI);
    const HDDEDATA answer =
        DdeClientTransaction(nullptr, 0, m_conversation, item, CF_TEXT, XTYP_REQUEST, kRequestTimeout, nullptr);
    DdeFreeStringHandle(m_instance, item);
    if (!answer)
        return std::nullopt;

    std::string text(DdeGetData(answer, nullptr, 0, 0), '\0');
    DdeGetData(answer, reinterpret_cast<BYTE*>(text.data()), text.size(), 0);
    DdeFreeDataHandle(answer);
    return std::string(base::TextIn(text));
}

} // namespace setup

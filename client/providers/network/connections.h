// Drives and printer ports, by the names that Windows has for them and for what they are connected to.
#pragma once

#include "client/providers/network/resource.h"
#include "client/shared/login_state.h"
#include "platform/base/fixed_string.h"
#include "platform/base/memory.h"

#include <optional>

namespace provider {

/// Where the two builds differ.
struct ConnectionRules {
    /// Whether a name without the leading "\\" may begin with the UNC key all the same.
    bool keyWithoutPrefix;
    /// What follows "LPT1" in a listing.
    const char* portSuffix;
    bool replacesDrives;
    DWORD driveRefused;
    /// What Windows is told about a drive that stays because files are open.
    DWORD filesOpen;
};

/// Each build defines its own.
extern const ConnectionRules kConnectionRules;

/// A name and a password that a program gives for a connection. All connections are the logged-in user's.
class ConnectAs {
public:
    template <typename Char>
    ConnectAs(const Char* user, const Char* password) : m_user(TakeText(user))
    {
        Take(password);
    }
    ConnectAs(const ConnectAs&) = delete;
    ConnectAs& operator=(const ConnectAs&) = delete;
    ~ConnectAs() { base::Wipe(&m_password, sizeof m_password); }

    bool IsGiven() const { return !m_user.empty() || !m_password.empty(); }
    /// WN_SUCCESS when they are that user's. What is not given is not checked.
    DWORD Check() const;

private:
    void Take(const char* password) { base::CopyText(m_password.Buffer(), base::OrEmpty(password)); }
    void Take(const wchar_t* password);

    std::string m_user;
    base::FixedString<VEV_NAME_SIZE> m_password;
};

DWORD AddConnection(const Resource& resource, const ConnectAs& as);
DWORD CancelConnection(const std::string& local, bool force);
/// For a drive its network path, for a printer port the queue's name.
std::optional<std::string> RemoteNameOf(const std::string& local);

/// Whether a network path exists or a local device is connected.
bool IsReachable(const std::string& name);

template <typename Char>
DWORD GetConnection(const Char* local, Char* buffer, DWORD* size)
{
    const auto remote = RemoteNameOf(TakeText(local));
    return remote ? GiveText(*remote, buffer, size) : WN_NOT_CONNECTED;
}

template <typename Char>
DWORD GetUser(const Char* name, Char* buffer, DWORD* size)
{
    if (name && *name && !IsReachable(TakeText(name)))
        return WN_NOT_CONNECTED;
    const std::string user = client::LoggedInUser();
    return user.empty() ? WN_NOT_LOGGED_ON : GiveText(user, buffer, size);
}

} // namespace provider

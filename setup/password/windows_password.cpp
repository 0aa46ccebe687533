#include "setup/password/windows_password.h"

#include "client/shared/settings.h"
#include "platform/base/registry.h"
#include "platform/base/system_call.h"
#include "setup/password/resources/resource_ids.h"

#include <lm.h>

namespace password {
namespace {

constexpr DWORD kNameSize = UNLEN + 1;

/// That of the account under which this process runs.
std::optional<std::wstring> LogonDomain()
{
    base::KernelHandle token;
    struct {
        TOKEN_USER user;
        BYTE sid[SECURITY_MAX_SID_SIZE];
    } account;
    DWORD size;
    if (!OpenProcessToken(GetCurrentProcess(), TOKEN_QUERY, token.Receive()) ||
        !GetTokenInformation(token.Get(), TokenUser, &account, sizeof account, &size))
        return std::nullopt;

    wchar_t name[kNameSize], domain[kNameSize];
    DWORD nameSize = kNameSize, domainSize = kNameSize;
    SID_NAME_USE use;
    if (!LookupAccountSidW(nullptr, account.user.User.Sid, name, &nameSize, domain, &domainSize, &use))
        return std::nullopt;
    return domain;
}

} // namespace

bool IsTooOldToChangePassword(const OSVERSIONINFOA& version)
{
    return version.dwMajorVersion == 3 && version.dwMinorVersion < 51;
}

bool UsesWindowsLogon()
{
    return base::RegistryKey::Open(HKEY_LOCAL_MACHINE, client::kLoginKey).ReadDword("UseWindowsNtLogon") == 1u;
}

std::optional<UINT> ChangeWindowsPassword(const Secret& old, const Secret& wanted)
{
    wchar_t user[kNameSize];
    if (DWORD size = kNameSize; !GetUserNameW(user, &size))
        return IDS_NO_WINDOWS_USER;
    const auto domain = LogonDomain();
    if (!domain)
        return IDS_NO_LOGON_DOMAIN;
    static const auto change =
        base::BindSystemCall<decltype(NetUserChangePassword)>("netapi32.dll", "NetUserChangePassword");
    if (!change || change(domain->c_str(), user, old.ForWindows(), wanted.ForWindows()) != NERR_Success)
        return IDS_WINDOWS_REFUSED;
    return std::nullopt;
}

} // namespace password

#include "console/optimizer/settings.h"

#include "console/plugin/settings.h"
#include "platform/base/registry.h"

#include <cstring>

namespace optimizer {
namespace {

constexpr int32_t kDefaultDays = 60;
constexpr int32_t kDaysNotSet = -1;

std::string OptimizerKey()
{
    return std::string(console::kConsoleKey) + "DvOpt\\";
}

/// One key of the installation's settings. A value that is missing or makes no sense leaves its field alone.
class Overrides {
public:
    explicit Overrides(const char* subkey) : m_key(base::RegistryKey::Open(HKEY_LOCAL_MACHINE, OptimizerKey() + subkey))
    {
    }

    void Flag(const char* name, int32_t& field) const
    {
        if (const auto value = Number(name); value == 0 || value == 1)
            field = *value;
    }

    void Days(const char* name, int32_t& field) const
    {
        if (const auto value = Number(name); value && *value != kDaysNotSet)
            field = *value;
    }

private:
    /// Four bytes of any type.
    std::optional<int32_t> Number(const char* name) const
    {
        base::RegistryKey::Value value;
        int32_t number = 0;
        if (m_key.Read(name, value) != ERROR_SUCCESS || value.data.size() != sizeof number)
            return std::nullopt;
        std::memcpy(&number, value.data.data(), sizeof number);
        return number;
    }

    base::RegistryKey m_key;
};

void Override(GENCFGSTRUCT& general)
{
    const Overrides installed("");
    installed.Flag("Lists", general.Lists);
    installed.Flag("Users", general.Users);
    installed.Flag("Nicks", general.Nicks);
    installed.Flag("Services", general.Services);
}

void Override(LISTCFGSTRUCT& lists)
{
    const Overrides installed("Lists");
    installed.Flag("Validate", lists.Validate);
    installed.Flag("ShowMembers", lists.ShowMembers);
    installed.Flag("ReplaceNicks", lists.ReplaceNicks);
    installed.Flag("RemoveOld", lists.RemoveOld);
    installed.Flag("ShowAll", lists.ShowAll);
    installed.Flag("Optimize", lists.Optimize);
}

void Override(USERCFGSTRUCT& users)
{
    const Overrides installed("Users");
    installed.Flag("Validate", users.Validate);
    installed.Flag("Disabled", users.Disabled);
    installed.Flag("LastLogin", users.LastLogin);
    installed.Flag("ShowLastLogin", users.ShowLastLogin);
    installed.Flag("ShowLastPWChange", users.ShowLastPWChange);
    installed.Flag("ShowAll", users.ShowAll);
    installed.Flag("PWChange", users.PWChange);
    installed.Days("LoginDays", users.LoginDays);
    installed.Days("PWDays", users.PWDays);
}

void Override(NICKCFGSTRUCT& nicknames)
{
    const Overrides installed("Nicknames");
    installed.Flag("Validate", nicknames.Validate);
    installed.Flag("ShowReal", nicknames.ShowReal);
    installed.Flag("ShowAll", nicknames.ShowAll);
    installed.Flag("CleanOrphaned", nicknames.CleanOrphaned);
    installed.Flag("ReplaceNested", nicknames.ReplaceNested);
}

void Override(SVCCFGSTRUCT& services)
{
    const Overrides installed("Services");
    installed.Flag("ValidateMailboxes", services.ValidateMailboxes);
    installed.Flag("CleanMailboxes", services.CleanMailboxes);
}

} // namespace

void Settings::UseDefaults(Purpose purpose)
{
    const int32_t repair = purpose == Purpose::Optimize;
    general.Lists = general.Nicks = general.Users = general.Services = 1;
    lists = {.Validate = 1, .ReplaceNicks = repair, .RemoveOld = repair, .Optimize = repair};
    nicknames = {.Validate = 1, .ShowReal = 1, .CleanOrphaned = repair, .ReplaceNested = repair};
    users = {.Validate = 1,
             .Disabled = 1,
             .LastLogin = 1,
             .ShowLastLogin = 1,
             .ShowLastPWChange = 1,
             .PWChange = 1,
             .PWDays = kDefaultDays,
             .LoginDays = kDefaultDays};
    services = {.ValidateMailboxes = 1, .CleanMailboxes = repair};

    reportFile = console::InstalledText(OptimizerKey(), "ReportFile");
    Override(general);
    Override(lists);
    Override(users);
    Override(nicknames);
    Override(services);
    // The overrides are shared with Optimize, and a repair that is switched back on there is not meant for an audit.
    if (purpose == Purpose::Audit) {
        lists.ReplaceNicks = lists.RemoveOld = 0;
        nicknames.CleanOrphaned = nicknames.ReplaceNested = 0;
        services.CleanMailboxes = 0;
    }
}

} // namespace optimizer

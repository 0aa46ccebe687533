#include "console/optimizer/dv_opt.h"

#include "console/optimizer/optimizer_dialog.h"

#include <algorithm>

namespace {

std::unique_ptr<optimizer::COptimizerDlg> dialog;

optimizer::Settings& Current()
{
    return dialog->Configuration();
}

std::string WholePattern(const std::string& pattern)
{
    switch (std::ranges::count(pattern, '@')) {
    case 0:
        return "*@*@" + pattern;
    case 1:
        return "*@" + pattern;
    default:
        return pattern;
    }
}

} // namespace

ClDvOpt::ClDvOpt()
{
    dialog = std::make_unique<optimizer::COptimizerDlg>();
}

ClDvOpt::~ClDvOpt()
{
    dialog.reset();
}

void ClDvOpt::setServer(std::string server)
{
    Current().general.Mode = optimizer::kServerMode;
    Current().general.Target = server.substr(0, server.find('@'));
}

void ClDvOpt::setPattern(std::string pattern)
{
    Current().general.Mode = optimizer::kPatternMode;
    Current().general.Target = WholePattern(pattern);
}

void ClDvOpt::setAuditDefaults()
{
    Current().UseDefaults(optimizer::Purpose::Audit);
}

void ClDvOpt::setOptimizeDefaults()
{
    Current().UseDefaults(optimizer::Purpose::Optimize);
}

void ClDvOpt::setLists(int32_t examine)
{
    Current().general.Lists = examine;
}

void ClDvOpt::setNicks(int32_t examine)
{
    Current().general.Nicks = examine;
}

void ClDvOpt::setUsers(int32_t examine)
{
    Current().general.Users = examine;
}

void ClDvOpt::setServices(int32_t examine)
{
    Current().general.Services = examine;
}

void ClDvOpt::SetGenCfg(GENCFGSTRUCT settings)
{
    Current().general = std::move(settings);
}

void ClDvOpt::SetListCfg(LISTCFGSTRUCT settings)
{
    settings.ShowAll = 0;
    Current().lists = settings;
}

void ClDvOpt::SetNickCfg(NICKCFGSTRUCT settings)
{
    Current().nicknames = settings;
}

void ClDvOpt::SetUserCfg(USERCFGSTRUCT settings)
{
    Current().users = settings;
}

void ClDvOpt::SetSvcCfg(SVCCFGSTRUCT settings)
{
    Current().services.ValidateMailboxes = settings.ValidateMailboxes;
}

void ClDvOpt::Go()
{
    dialog->DoModal();
}

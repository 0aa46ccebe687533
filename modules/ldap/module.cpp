// ZelLdap shows the sheet of an LDAP service, and hands the service to the program that configures it.
#include "modules/framework/module_description.h"
#include "modules/framework/service/resource.h"
#include "modules/framework/service/sheet/service_sheet.h"
#include "modules/ldap/document.h"
#include "modules/ldap/resource.h"

#include <shellapi.h>

namespace ldap {
namespace {

class CZelLdapSvcPropertySheet : public modules::CServiceSheetOf<CZelLdapDoc> {
public:
    CZelLdapSvcPropertySheet()
    {
        m_summary.OfferTool(IDS_MANAGE_LDAP, [this] { ManageLdap(); });
    }

private:
    void ReportNotLocated(const std::string&) override
    {
        appfw::ShowMessage(appfw::FormatText(IDS_UNMANAGEABLE, m_document.GetErrorString()), MB_ICONSTOP);
    }

    void ManageLdap()
    {
        constexpr int kLastShellError = 32;
        const appfw::WaitCursor wait;
        if (!m_document.WriteManagerSettings()) {
            // The program would open the service that it was last started for.
            ReportNotLocated(m_document.GetServiceName());
            return;
        }
        const std::string program = CZelLdapDoc::GetLdapManProgName();
        if (program.empty()) {
            appfw::ShowMessage(IDS_NO_PROGRAM, MB_ICONEXCLAMATION);
            return;
        }
        const auto result =
            reinterpret_cast<INT_PTR>(ShellExecuteA(*this, "open", program.c_str(), nullptr, nullptr, SW_SHOW));
        if (result <= kLastShellError)
            appfw::ShowMessage(appfw::FormatText(IDS_PROGRAM_FAILED, result, program), MB_ICONEXCLAMATION);
    }
};

} // namespace
} // namespace ldap

constinit const modules::ModuleDescription modules::kModule{
    .languagePrefix = "Ldap",
    .translations = console::Translations::Usual,
    .record = {console::kServiceType, "55", IDS_TYPE_LDAP, IDB_SMALL, IDB_LARGE},
    .propertySheet = MakeSheet<ldap::CZelLdapSvcPropertySheet>,
    .needsPath = false,
    .tellsLoadError = false,
};

// The entry points through which COM loads the library and creates its objects.
#include "automation/server/application.h"
#include "automation/server/objects/attribute_view.h"
#include "automation/server/objects/container.h"
#include "automation/server/objects/dvda_query.h"
#include "automation/server/objects/list.h"
#include "automation/server/objects/logged_in.h"
#include "automation/server/objects/name_space.h"
#include "automation/server/objects/nickname.h"
#include "automation/server/objects/server.h"
#include "automation/server/objects/server_enumeration.h"
#include "automation/server/objects/service.h"
#include "automation/server/objects/user.h"
#include "platform/appfw/automation/server.h"

using namespace ole;

namespace {

// DllGetClassObject and DllRegisterServer both work from this table. A class added here can be
// created and is registered too; one left out is neither.
constexpr appfw::ServedClass kClasses[] = {
    appfw::Serve<CLoggedIn>(kLoggedInClass),
    appfw::Serve<CDvdaQuery>(kDvdaQueryClass),
    appfw::Serve<CDirvaleContainer>(kContainerClass),
    appfw::Serve<CDirvaleUser>(kUserClass),
    appfw::Serve<CDirvaleList>(kListClass),
    appfw::Serve<CDirvaleNickName>(kNickNameClass),
    appfw::Serve<CDirvaleServer>(kServerClass),
    appfw::Serve<CDirvaleService>(kServiceClass),
    appfw::Serve<CDirvaleNameSpace>(kNameSpaceClass),
    appfw::Serve<CAttrViewDefinition>(kAttributeViewClass),
    appfw::Serve<CDvServerEnumeration>(kServerEnumerationClass),
};

} // namespace

extern "C" BOOL WINAPI DllMain(HINSTANCE, DWORD reason, void*)
{
    // Only the process attach does any work; for the other reasons the first operand is already
    // true and InitInstance is not called. When InitInstance returns false it becomes E_FAIL,
    // DllMain returns FALSE, and Windows gives up loading the library.
    return reason != DLL_PROCESS_ATTACH ||
           SUCCEEDED(appfw::ComGuarded([] { return App().InitInstance() ? S_OK : E_FAIL; }));
}

STDAPI DllGetClassObject(REFCLSID id, REFIID wanted, void** factory)
{
    return appfw::GetClassObject(kClasses, id, wanted, factory);
}

STDAPI DllCanUnloadNow()
{
    // COM asks this before it frees the library. S_OK allows the unloading, and S_FALSE keeps the
    // code in memory for objects still in use.
    return appfw::CanUnloadNow();
}

STDAPI DllRegisterServer()
{
    return appfw::RegisterClasses(kClasses);
}

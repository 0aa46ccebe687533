#include "attredit/application/document_class.h"

#include "attredit/resources/resource.h"
#include "platform/appfw/automation/guid_text.h"
#include "platform/appfw/automation/server.h"
#include "platform/appfw/texts.h"
#include "platform/base/registry.h"

namespace attredit {
namespace {

constexpr appfw::DispatchInterface kPlainDispatch{__uuidof(IDispatch)};
constexpr appfw::AutomationClass kDocumentClass{
    "AttrEdit.Document",
    {0x2C351C12, 0x21F9, 0x11D0, {0xAB, 0xCE, 0x00, 0x80, 0x5F, 0xD8, 0x77, 0xB6}},
    kPlainDispatch};

class CAutomationDocument : public appfw::CAutomationObject {
    const appfw::DispatchTable& Members() const override
    {
        static const appfw::DispatchTable table(kPlainDispatch, {});
        return table;
    }
};

constexpr appfw::ServedClass kClasses[] = {appfw::Serve<CAutomationDocument>(kDocumentClass)};

/// The user's name for the class is the last line of the document's string.
void RegisterTypeName()
{
    const std::string lines = appfw::LoadText(IDR_DOCUMENT);
    for (const std::string& key : {std::string(kDocumentClass.progId), "CLSID\\" + appfw::GuidText(kDocumentClass.id)})
        base::RegistryKey::Create(HKEY_CLASSES_ROOT, key).WriteString("", lines.substr(lines.rfind('\n') + 1));
}

} // namespace

DocumentClass::DocumentClass()
{
    appfw::RegisterClasses(kClasses);
    RegisterTypeName();
    CoRegisterClassObject(kDocumentClass.id, appfw::MakeClassFactory(kClasses[0]).Get(), CLSCTX_LOCAL_SERVER,
                          REGCLS_MULTIPLEUSE, &m_registration);
}

DocumentClass::~DocumentClass()
{
    if (m_registration)
        CoRevokeClassObject(m_registration);
}

} // namespace attredit

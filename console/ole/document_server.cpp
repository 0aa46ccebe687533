#include "console/ole/document_server.h"

#include "platform/appfw/automation/guid_text.h"
#include "platform/appfw/file_chooser.h"
#include "platform/base/registry.h"
#include "platform/base/strings.h"
#include "platform/base/wide_strings.h"

namespace console {
namespace {

/// The line of IDS_DOCUMENT_TYPE that names the document for the user.
constexpr size_t kFullNameLine = 6;

/// The client alone holds the item; this only follows whether it is still there.
class WatchedItem : public CZelSrvrItem {
public:
    WatchedItem(CMainFrame& frame, CEnumDocument& document, CZelSrvrItem*& watcher)
        : CZelSrvrItem(frame, document), m_watcher(watcher = this)
    {
    }
    ~WatchedItem() override { m_watcher = nullptr; }

private:
    CZelSrvrItem*& m_watcher;
};

} // namespace

void RegisterDocumentServer()
{
    const std::string type = appfw::LoadText(IDS_DOCUMENT_TYPE);
    const auto lines = base::Split(type, '\n');
    const std::string name(lines.size() > kFullNameLine ? lines[kFullNameLine] : "");
    const std::string program = base::ModulePath();
    const std::string progId = kDocumentClass.progId;
    const std::string id = appfw::GuidText(kDocumentClass.id);
    const std::string classKey = "CLSID\\" + id;

    const std::pair<std::string, std::string> entries[] = {
        {progId, name},
        {progId + "\\CLSID", id},
        {progId + "\\Insertable", ""},
        {classKey, name},
        {classKey + "\\ProgID", progId},
        {classKey + "\\LocalServer32", '"' + program + '"'},
        {classKey + "\\InprocHandler32", "ole32.dll"},
        {classKey + "\\Insertable", ""},
        {classKey + "\\DefaultIcon", program + ",0"},
        {classKey + "\\MiscStatus", std::to_string(OLEMISC_CANLINKBYOLE1)},
        {classKey + "\\Verb\\0", "&Edit,0,2"},
        {classKey + "\\Verb\\1", "&Open,0,2"},
        {classKey + "\\DataFormats\\GetSet\\0",
         base::Format("%d,%d,%d,%d", CF_METAFILEPICT, DVASPECT_CONTENT, TYMED_MFPICT, DATADIR_GET)},
        // The system's proxy for dispatch interfaces.
        {"Interface\\" + appfw::GuidText(kDocumentInterface.id) + "\\ProxyStubClsid32",
         "{00020420-0000-0000-C000-000000000046}"},
    };
    for (const auto& [key, text] : entries)
        base::RegistryKey::Create(HKEY_CLASSES_ROOT, key).WriteString("", text);
}

bool IsSavedDocument(const std::string& path)
{
    appfw::ComPtr<IStorage> file;
    CLSID id;
    return StgOpenStorage(base::Widen(path).c_str(), nullptr, STGM_READ | STGM_SHARE_DENY_WRITE, nullptr, 0,
                          file.Receive()) == S_OK &&
           ReadClassStg(file.Get(), &id) == S_OK && id == kDocumentClass.id;
}

class DocumentServer::Factory : public appfw::ComObject<IClassFactory> {
public:
    Factory(CMainFrame& frame, CEnumDocument& document) : m_frame(frame), m_document(document) {}

    STDMETHODIMP CreateInstance(IUnknown* outer, REFIID wanted, void** object) override
    {
        if (outer || item)
            return Give(object, nullptr, outer ? CLASS_E_NOAGGREGATION : CLASS_E_CLASSNOTAVAILABLE);
        return appfw::ComGuarded(
            [&] { return appfw::MakeObject<WatchedItem>(m_frame, m_document, item)->QueryInterface(wanted, object); });
    }

    STDMETHODIMP LockServer(BOOL) override { return S_OK; }

    CZelSrvrItem* item = nullptr;

private:
    CMainFrame& m_frame;
    CEnumDocument& m_document;
};

DocumentServer::DocumentServer(CMainFrame& frame, CEnumDocument& document)
    : m_factory(appfw::MakeObject<Factory>(frame, document))
{
    frame.OnCommand(
        ID_UPDATE_CONTAINER, [this] { m_factory->item->UpdateContainer(); }, [this] { return m_factory->item; });
    frame.OnCommand(ID_SAVE_COPY_AS, SaveCopy);
    CoRegisterClassObject(kDocumentClass.id, m_factory.Get(), CLSCTX_LOCAL_SERVER, REGCLS_SINGLEUSE, &m_registration);
}

DocumentServer::~DocumentServer()
{
    if (IsOffered())
        CoRevokeClassObject(m_registration);
    if (m_factory->item)
        m_factory->item->Disconnect();
}

void DocumentServer::SaveCopy()
{
    const auto path = appfw::ChooseFileToSave({});
    if (!path)
        return;
    appfw::ComPtr<IStorage> file;
    HRESULT result = StgCreateDocfile(base::Widen(*path).c_str(), STGM_CREATE | STGM_READWRITE | STGM_SHARE_EXCLUSIVE,
                                      0, file.Receive());
    if (SUCCEEDED(result))
        result = WriteClassStg(file.Get(), kDocumentClass.id);
    if (FAILED(result))
        throw appfw::COleException(result);
}

} // namespace console

#include "attredit/application/attr_edit_app.h"

#include "attredit/application/document_kinds.h"
#include "attredit/dialogs/help_ids.h"
#include "attredit/dialogs/open_dialog.h"
#include "attredit/resources/resource.h"
#include "attredit/values/command_line.h"
#include "console/browse/dv_browse.h"
#include "console/plugin/browser_library.h"
#include "console/plugin/settings.h"
#include "platform/appfw/guarded.h"
#include "platform/appfw/printer.h"

namespace attredit {
namespace {

class CAboutDlg : public appfw::CDialog {
public:
    CAboutDlg() : CDialog(IDD_ABOUT) {}

    const DWORD* GetHelpIds() const override { return kHelpIds<IDOK>.data(); }
};

/// Null when there is none. The dialog then tries the name again, and says what is wrong with it.
std::unique_ptr<CAttrObject> QuietlyCreateObject(const std::string& name)
{
    try {
        return name.empty() ? nullptr : CreateAttrObject(name);
    } catch (const DirectoryError&) {
        return nullptr;
    }
}

/// The type to open as: the one asked for, unless the user would rather not convert what is stored.
/// Throws DirectoryError.
ValueType ConfirmType(const OpenRequest& request)
{
    const appfw::WaitCursor waiting;
    const bool exists = Exists(*request.object, {"", request.attribute.vendor, request.attribute.number});
    const ValueType stored = request.object->GetAttributeType();
    if (request.type == kNoType)
        return stored;
    const bool agreed =
        !exists || stored == request.type ||
        appfw::Confirm(appfw::SubstituteText(IDS_CONFIRM_CONVERSION, GetTypeName(stored), GetTypeName(request.type)));
    return agreed ? request.type : stored;
}

} // namespace

CAttrEditApp& App()
{
    return static_cast<CAttrEditApp&>(*appfw::CWinApp::Program());
}

CAttrEditApp::CAttrEditApp()
{
    OnCommand(ID_FILE_OPEN, [this] { OnFileOpen({}, false); });
    OnCommand(ID_ABOUT, [] { CAboutDlg().DoModal(); });
    OnCommand(ID_PRINT_SETUP, appfw::SetUpPrinter);
}

bool CAttrEditApp::SelectLanguageLibrary()
{
    const auto key = base::RegistryKey::Open(HKEY_LOCAL_MACHINE, console::kLanguageKey);
    m_language = MAKELANGID(console::InstalledLanguage(), key.ReadDword("SubLanguageID").value_or(SUBLANG_DEFAULT));

    const std::string library = console::LanguageLibrary("Attr", console::Translations::WithChineseAndKorean);
    if (library.empty() || State().UseResourceLibrary(library))
        return true;
    const unsigned error = GetLastError();
    appfw::ShowMessage(
        base::Format("%s - %s\nGetLastError() = %u", "Failed to load the resource library", library.c_str(), error),
        MB_ICONSTOP);
    return false;
}

bool CAttrEditApp::InitInstance()
{
    if (!SelectLanguageLibrary())
        return false;
    State().SetTitle(appfw::LoadText(IDS_APPLICATION));
    SetProfile(console::kCompany, console::kProduct);
    if (!m_apartment.emplace()) {
        appfw::ShowMessage(IDS_OLE_FAILED, MB_ICONSTOP);
        return false;
    }
    if (!m_frame.emplace().Open(IDR_MAIN_FRAME, IDR_MAIN_FRAME, ShowCommand()))
        return false;
    m_server.emplace();
    return appfw::ReportingFailure(true, [this] {
        OpenFromCommandLine();
        return true;
    });
}

void CAttrEditApp::ExitInstance()
{
    m_server.reset();
    m_frame.reset();
    m_browser.Reset();
    m_apartment.reset();
}

void CAttrEditApp::OpenFromCommandLine()
{
    CAttrCommandLineInfo switches;
    for (const std::string& argument : Arguments())
        switches.ParseParam(argument);
    m_objectName = switches.objectName;

    OpenRequest request{QuietlyCreateObject(m_objectName), {"", switches.vendor, switches.attribute}, switches.type};
    const bool settled = request.object && HasNumbers(request.attribute) && (switches.vendor || switches.attribute);
    // The frame has to have been active before a dialog covers it, or it would not be afterwards.
    if (appfw::PumpPendingMessages())
        OnFileOpen(std::move(request), settled);
}

void CAttrEditApp::OnFileOpen(OpenRequest request, bool settled)
{
    for (;; settled = false) {
        if (!settled && COpenAttributeDlg(m_objectName, request).DoModal() != IDOK)
            return;
        if (!request.object) {
            appfw::ShowMessage(IDS_NO_OBJECT_NAME);
            continue;
        }
        m_objectName = request.object->GetName();

        const ValueType wanted = request.type;
        try {
            request.type = ConfirmType(request);
        } catch (const DirectoryError& error) {
            appfw::ShowMessage(error.what());
            continue;
        }
        if (!settled && request.type != wanted)
            continue;
        if (IsKnown(request.type))
            break;
        appfw::ShowMessage(IDS_NO_VIEW);
    }
    if (const auto document = OpenDocument(*m_frame, request.type))
        document->AttachAttribute(std::move(request.object), request.attribute, request.type);
}

std::optional<std::string> CAttrEditApp::BrowseForName()
{
    if (!m_browser) {
        m_browser.Reset(console::LoadBrowserLibrary());
        if (const auto setLanguage =
                base::FindExport<decltype(VevDlgBrowseDvdaSetLang)>(m_browser.Get(), "VevDlgBrowseDvdaSetLang"))
            setLanguage(m_language);
    }
    const auto select =
        base::FindExport<decltype(VevDlgBrowseDvdaSingleSelect1)>(m_browser.Get(), "VevDlgBrowseDvdaSingleSelect1");
    char name[VEV_NAME_SIZE] = {};
    uint32_t length = sizeof name;
    int answer = IDCANCEL;
    const bool shown = select && !select(browse::kAllCategories, 0, nullptr, &answer, name, &length, nullptr);
    return shown && answer == IDOK && name[0] ? std::optional<std::string>(base::TextIn(name)) : std::nullopt;
}

} // namespace attredit

int WINAPI WinMain(HINSTANCE, HINSTANCE, char*, int showCommand)
{
    return attredit::CAttrEditApp().RunProgram(showCommand);
}

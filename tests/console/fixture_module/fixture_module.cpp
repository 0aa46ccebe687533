// A module for any type. It changes nothing; what it is asked is among the lab's host calls as "module ...", and in the
// titles of its windows.
#include "automation/client/logged_in_driver.h"
#include "console/plugin/dvda_client.h"
#include "console/plugin/settings.h"
#include "lab/shared/host_calls.h"
#include "platform/appfw/dialog.h"
#include "platform/base/registry.h"
#include "tests/console/fixture_module/resource.h"

namespace {

/// A test that has made the event plays a silent server, until it sets it.
void AwaitServer()
{
    // Without the event the handle is null, and the wait on it fails at once instead of blocking,
    // so ordinary runs are not held up.
    const base::KernelHandle answer(OpenEventA(SYNCHRONIZE, FALSE, SERVER_ANSWER_EVENT));
    WaitForSingleObject(answer.Get(), INFINITE);
}

class Sheet : public appfw::CDialog {
public:
    explicit Sheet(std::string title) : CDialog(IDD_SHEET), m_title(std::move(title)) {}

private:
    // The title has to wait until here, as there is no window before.
    void OnInitDialog() override { SetText(m_title); }

    std::string m_title;
};

class SheetThread : public appfw::MessageThread {
public:
    explicit SheetThread(std::string title) : m_title(std::move(title)) {}

private:
    bool InitInstance() override
    {
        // Releasing the object needs the console's main thread, as it does for a real sheet.
        const appfw::OleApartment apartment;
        // Made after the apartment and so released before it, at the end of this function: the
        // object lives through the wait and for as long as the sheet is open.
        const dirvale::CLoggedInDriver object;
        AwaitServer();
        Sheet(m_title).DoModal();
        return true;
    }

    void ExitInstance() override { lab::RecordHostCall("module ended " + m_title); }

    std::string m_title;
};

appfw::MessageThread* Show(const std::string& title)
{
    // Recorded before the thread starts, so that it precedes the thread's own record of its end. A
    // thread that does not start gives the caller null.
    lab::RecordHostCall("module shows " + title);
    const auto thread = std::make_shared<SheetThread>(title);
    return thread->Start() ? thread.get() : nullptr;
}

} // namespace

appfw::MessageThread* ShowProperties(const char* name, int)
{
    return Show(std::string("Properties of ") + name);
}

appfw::MessageThread* ShowWizard(const char* container, int)
{
    return Show(std::string("New in ") + container);
}

appfw::MessageThread* ShowStatistics(const char* server, int)
{
    return Show(std::string("Statistics of ") + server);
}

// A nickname's description holds the name it stands for, so nicknames whose description equals the
// name exactly are added to the title. The search comes before the sheet's thread is started, and
// that thread is given only the title, not the client.
appfw::MessageThread* ShowNicknames(const char* name, console::CDvdaClient* client)
{
    std::string title = "Nicknames:";
    client->Search("*@*@*", console::kNicknameType, [&](const console::CDvdaClient::Match& nickname) {
        if (nickname.description == name)
            title += ' ' + nickname.name;
        return true;
    });
    return Show(title);
}

// Waits on the caller's thread before asking, so a test can hold up a deletion. The answer given
// in the box is all that is returned.
int DeleteDirvaleItem(const char* name, int)
{
    AwaitServer();
    return appfw::ShowMessage(std::string("Delete ") + name, MB_YESNO);
}

int RenameDirvaleItem(const char* name, int)
{
    return appfw::ShowMessage(std::string("Rename ") + name, MB_OKCANCEL);
}

int MoveDirvaleGroup(const char* group, int)
{
    return appfw::ShowMessage(std::string("Move ") + group, MB_OKCANCEL);
}

void VevRegisterDLL(const char* key, int)
{
    namespace record = console::record;
    // User is appended to the key as it stands, so the key has to end with its separator.
    const auto own = base::RegistryKey::Create(HKEY_LOCAL_MACHINE, std::string(key) + "User");
    own.WriteDword(record::kTypeId, console::kUserType);
    own.WriteString(record::kCategories, "0");
    own.WriteString(record::kDescription, "User");
    own.WriteDword(record::kSmallImage, IDB_SMALL);
    own.WriteDword(record::kLargeImage, IDB_LARGE);
    own.WriteDword(record::kCreatable, IDB_NEW);
    own.WriteDword(record::kBrowseable, IDB_BROWSE);
}

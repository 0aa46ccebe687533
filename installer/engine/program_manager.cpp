#include "installer/engine/program_manager.h"

#include "platform/base/process.h"
#include "platform/base/scope_exit.h"

#include <algorithm>

namespace installer {
namespace {

/// With its terminator.
constexpr size_t kLongestCommand = 512;
constexpr DWORD kTransactionTimeout = 1000;
constexpr DWORD kStartTimeout = 30'000;
constexpr int kAnyPosition = -1;

HDDEDATA CALLBACK IgnoreTransaction(UINT, UINT, HCONV, HSZ, HSZ, HDDEDATA, ULONG_PTR, ULONG_PTR)
{
    return nullptr;
}

class StringHandle {
public:
    StringHandle(DWORD instance, const char* text)
        : m_instance(instance), m_handle(DdeCreateStringHandleA(instance, text, CP_WINANSI))
    {
    }
    StringHandle(const StringHandle&) = delete;
    StringHandle& operator=(const StringHandle&) = delete;
    ~StringHandle() { DdeFreeStringHandle(m_instance, m_handle); }

    operator HSZ() const { return m_handle; }

private:
    DWORD m_instance;
    HSZ m_handle;
};

/// For use between quotation marks.
std::string WithoutQuotes(std::string text)
{
    std::erase(text, '"');
    return text;
}

/// A text as one argument of a command, which its punctuation must not be able to end.
std::string Argument(const std::string& text)
{
    return text.find_first_of(",()[]") == text.npos ? text : '"' + WithoutQuotes(text) + '"';
}

/// In the System directory, or on Windows 95 in the Windows directory.
std::string ProgramManagerPath()
{
    constexpr char kName[] = "progman.exe";
    const CInstallPath path = CInstallPath(SpecialFolder::System) / kName;
    return (path.Exists() ? path : CInstallPath(SpecialFolder::Windows) / kName).Text();
}

} // namespace

CProgmanConversation::~CProgmanConversation()
{
    Disconnect();
    if (m_instance)
        DdeUninitialize(m_instance);
}

bool CProgmanConversation::Connect(bool mayStart)
{
    if (m_conversation)
        return true;
    if (!m_instance && DdeInitializeA(&m_instance, IgnoreTransaction, APPCMD_CLIENTONLY, 0) != DMLERR_NO_ERROR)
        return false;

    const StringHandle name(m_instance, "PROGMAN");
    m_conversation = DdeConnect(m_instance, name, name, nullptr);
    if (m_conversation || !mayStart || std::exchange(m_started, true))
        return m_conversation;
    if (const base::KernelHandle process = base::StartProcess(QuotedIfBlank(ProgramManagerPath()), SW_SHOW))
        WaitForInputIdle(process.Get(), kStartTimeout);
    return Connect(false);
}

void CProgmanConversation::Disconnect()
{
    if (m_conversation)
        DdeDisconnect(std::exchange(m_conversation, nullptr));
}

void CProgmanConversation::Execute(std::string command)
{
    if (command.size() < kLongestCommand && Connect(true))
        DdeClientTransaction(reinterpret_cast<BYTE*>(command.data()), command.size() + 1, m_conversation, nullptr,
                             CF_TEXT, XTYP_EXECUTE, kTransactionTimeout, nullptr);
}

std::vector<std::string> CProgmanConversation::RequestGroups()
{
    if (!Connect(true))
        return {};
    const HDDEDATA reply = DdeClientTransaction(nullptr, 0, m_conversation, StringHandle(m_instance, "Progman"),
                                                CF_TEXT, XTYP_REQUEST, kTransactionTimeout, nullptr);
    if (!reply)
        return {};
    const base::ScopeExit release([reply] { DdeFreeDataHandle(reply); });
    std::string text(DdeGetData(reply, nullptr, 0, 0), '\0');
    DdeGetData(reply, reinterpret_cast<BYTE*>(text.data()), text.size(), 0);

    std::ranges::replace(text, '\r', '\n');
    std::vector<std::string> groups;
    for (const std::string_view line : base::Split(base::TextIn(text), '\n')) {
        if (!line.empty())
            groups.emplace_back(line);
    }
    return groups;
}

void CProgmanConversation::CreateGroup(const std::string& name, const std::string& groupFile)
{
    const std::string group = WithoutQuotes(name);
    Execute(groupFile.empty()
                ? base::Format("[CreateGroup (\"%s\")]", group.c_str())
                : base::Format("[CreateGroup (\"%s\", \"%s\")]", group.c_str(), WithoutQuotes(groupFile).c_str()));
}

void CProgmanConversation::DeleteGroup(const std::string& name)
{
    Execute(base::Format("[DeleteGroup(\"%s\")]", WithoutQuotes(name).c_str()));
}

void CProgmanConversation::AddItem(const CInstallTarget& target, const std::string& iconPath)
{
    const std::string commandLine = Argument(QuotedIfBlank(target.programPath)) + ' ' + Argument(target.arguments);
    const std::string hotKey = target.hotKey == kNoHotKey ? "" : std::to_string(target.hotKey);
    const char* const defaultDirectory = "";
    const std::string command =
        base::Format("[AddItem (%s,\"%s\",%s,%d,%d,%d,%s,%s,%d)]", commandLine.c_str(),
                     WithoutQuotes(target.title).c_str(), Argument(iconPath).c_str(), target.iconIndex, kAnyPosition,
                     kAnyPosition, defaultDirectory, hotKey.c_str(), target.minimized);
    // ReplaceItem deletes the old item at once.
    if (command.size() >= kLongestCommand)
        return;
    Execute(base::Format("[ReplaceItem (%s)]", Argument(WithoutQuotes(target.title)).c_str()));
    Execute(command);
}

void CProgmanConversation::DeleteItem(const std::string& title)
{
    Execute(base::Format("[DeleteItem (%s)]", Argument(WithoutQuotes(title)).c_str()));
}

void CreateItems(const InstallProfile& profile, const std::string& group, const std::function<void()>& afterItem)
{
    CProgmanConversation conversation;
    conversation.CreateGroup(group);
    for (const auto& [name, target] : profile.targets) {
        if (target.programPath.empty())
            continue;
        const CInstallPath icon = profile.PathOf(kMainDestination) / target.iconFile;
        conversation.AddItem(target, target.iconFile.empty() ? "" : icon.Text());
        afterItem();
    }
}

void RemoveItems(const InstallProfile& installed, const std::string& group, const std::function<void()>& afterItem)
{
    CProgmanConversation conversation;
    conversation.CreateGroup(group);
    for (const auto& [name, target] : installed.targets) {
        conversation.DeleteItem(target.title);
        afterItem();
    }
    conversation.DeleteGroup(group);
}

} // namespace installer

/*
 * Keeps program groups in memory and serves them by DDE under the name Progman. A thread of its
 * own registers the name and pumps messages, and DDE calls OnTransaction on that thread. Execute
 * changes the groups by command, and Answer returns them as text. One lock guards the groups and
 * the command log, because CurrentGroups and Commands are called from other threads.
 */
#include "lab/hosts/program_manager/program_manager.h"

#include "platform/base/registry.h"

namespace lab {
namespace {

constexpr size_t kItemFields = 9;

/// The callback gets no context, but it runs on its server's thread.
thread_local ProgramManager* t_server;

/// Those of [Verb(a,"b,c")].
std::vector<std::string> ArgumentsOf(std::string_view command)
{
    // Starts with one empty argument, so front() is valid even for a command without any.
    std::vector<std::string> arguments(1);
    bool isQuoted = false;
    // Without a parenthesis, find gives npos, and adding 1 wraps it to 0, so the whole text is
    // read. Commas and closing parentheses inside quotation marks belong to the argument:
    // (a.exe,"b,c") gives a.exe and b,c.
    for (const char c : command.substr(command.find('(') + 1)) {
        if (c == '"')
            isQuoted = !isQuoted;
        else if (c == ')' && !isQuoted)
            break;
        else if (c == ',' && !isQuoted)
            arguments.emplace_back();
        else
            arguments.back() += c;
    }
    return arguments;
}

std::string RecordKey(const std::string& group)
{
    return "SOFTWARE\\Program Groups\\" + group;
}

void WriteRecord(const std::string& group)
{
    const char record[64] = "PMCC";
    base::RegistryKey::Create(HKEY_LOCAL_MACHINE, RecordKey(group)).Write(nullptr, REG_BINARY, record, sizeof record);
}

std::string Listing(const std::string& group, const std::vector<ProgramManager::Item>& items)
{
    std::string text = base::Format("\"%s\",,%u,1\r\n", group.c_str(), items.size());
    // A copy, because groups handed to the constructor may hold items with fewer than nine fields,
    // which must be padded before they are indexed.
    for (ProgramManager::Item item : items) {
        item.resize(kItemFields);
        text += '"' + item[1] + "\",\"" + item[0] + '"';
        // The answer has another order than AddItem: after name and command come working folder,
        // icon file, x, y, icon index, hot key and the minimized flag.
        for (const size_t field : {6, 2, 4, 5, 3, 7, 8})
            text += ',' + item[field];
        text += "\r\n";
    }
    return text;
}

} // namespace

ProgramManager::ProgramManager(Groups groups) : m_groups(std::move(groups))
{
    const base::KernelHandle ready = base::MakeManualEvent();
    m_thread = base::StartThread([this, event = ready.Get()] { Serve(event); });
    // Returns only when the name is registered, so a client can connect at once. The wait also
    // keeps the event alive until the thread has set it.
    WaitForSingleObject(ready.Get(), INFINITE);
}

ProgramManager::~ProgramManager()
{
    // WM_QUIT ends the loop in Serve. The thread must be gone before the members it uses are
    // destroyed.
    PostThreadMessageA(GetThreadId(m_thread.Get()), WM_QUIT, 0, 0);
    WaitForSingleObject(m_thread.Get(), INFINITE);
}

ProgramManager::Groups ProgramManager::CurrentGroups()
{
    const std::scoped_lock lock(m_lock);
    return m_groups;
}

std::vector<std::string> ProgramManager::Commands()
{
    const std::scoped_lock lock(m_lock);
    return m_commands;
}

void ProgramManager::Serve(HANDLE ready)
{
    // Set before DDE starts, since the callback finds its object only through this.
    t_server = this;
    DdeInitializeA(&m_instance, OnTransaction, APPCLASS_STANDARD | CBF_SKIP_ALLNOTIFICATIONS, 0);
    DdeNameService(m_instance, DdeCreateStringHandleA(m_instance, "Progman", CP_WINANSI), nullptr, DNS_REGISTER);
    SetEvent(ready);
    // DDE delivers its transactions through window messages, so without this loop no client would
    // be answered.
    for (MSG message; GetMessageA(&message, nullptr, 0, 0) > 0;)
        DispatchMessageA(&message);
    DdeUninitialize(m_instance);
}

HDDEDATA CALLBACK ProgramManager::OnTransaction(UINT type, UINT, HCONV, HSZ, HSZ item, HDDEDATA data, ULONG_PTR,
                                                ULONG_PTR)
{
    const std::scoped_lock lock(t_server->m_lock);
    if (type == XTYP_REQUEST)
        return t_server->Answer(item);
    // A connection is accepted with TRUE whatever its topic; other transaction types get 0.
    if (type != XTYP_EXECUTE)
        return reinterpret_cast<HDDEDATA>(static_cast<ULONG_PTR>(type == XTYP_CONNECT));

    // The zeroed last byte ends the text, so at most 2047 bytes of a command are kept.
    char command[2048] = {};
    DdeGetData(data, reinterpret_cast<BYTE*>(command), sizeof command - 1, 0);
    t_server->Execute(command);
    return reinterpret_cast<HDDEDATA>(DDE_FACK);
}

void ProgramManager::Execute(const std::string& command)
{
    // Logged before it is parsed, so commands with unknown verbs are listed too.
    m_commands.push_back(command);
    Item arguments = ArgumentsOf(command);
    const std::string name = arguments.front();
    const std::string verb(base::Trim(command.substr(0, command.find('(')), "[ "));
    const auto is = [&](const char* wanted) { return base::EqualsNoCase(verb, wanted); };

    if (is("CreateGroup")) {
        // Creating a group that exists only makes it the active one, to which the item commands
        // then apply; its items and record stay.
        m_activeGroup = name;
        if (m_groups.try_emplace(name).second)
            WriteRecord(name);
    } else if (is("DeleteGroup")) {
        m_groups.erase(name);
        RegDeleteKeyA(HKEY_LOCAL_MACHINE, RecordKey(name).c_str());
    } else if (is("AddItem")) {
        arguments.resize(kItemFields);
        m_groups[m_activeGroup].push_back(arguments);
    } else if (is("DeleteItem") || is("ReplaceItem")) {
        // ReplaceItem only removes the old item; the new one has to come with an AddItem.
        std::erase_if(m_groups[m_activeGroup], [&](const Item& item) { return base::EqualsNoCase(item.at(1), name); });
    }
}

HDDEDATA ProgramManager::Answer(HSZ item)
{
    char name[256] = {};
    DdeQueryStringA(m_instance, item, name, sizeof name, CP_WINANSI);
    std::string text;
    if (const auto group = m_groups.find(name); group != m_groups.end()) {
        text = Listing(group->first, group->second);
    } else if (base::EqualsNoCase(name, "Groups") || base::EqualsNoCase(name, "Progman")) {
        for (const auto& each : m_groups)
            text += each.first + "\r\n";
    } else {
        return nullptr;
    }
    // The length includes the terminating zero, which CF_TEXT needs.
    return DdeCreateDataHandle(m_instance, reinterpret_cast<BYTE*>(text.data()), text.size() + 1, 0, item, CF_TEXT, 0);
}

} // namespace lab

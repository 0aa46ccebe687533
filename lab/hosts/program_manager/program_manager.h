// Stands in for Program Manager, to which installers talk by DDE. While one exists it answers before Wine's own shell.
#pragma once

#include "platform/base/strings.h"
#include "platform/base/sync.h"

#include <ddeml.h>

#include <map>

namespace lab {

class ProgramManager {
public:
    /// The arguments of AddItem, without quotation marks: the command, the name, the icon's file and index, x, y, the
    /// working folder, the hot key and whether to start minimized.
    using Item = std::vector<std::string>;
    using Groups = std::map<std::string, std::vector<Item>, base::LessNoCase>;

    explicit ProgramManager(Groups groups = {});
    ~ProgramManager();

    Groups CurrentGroups();
    /// Every command as it arrived.
    std::vector<std::string> Commands();

private:
    static HDDEDATA CALLBACK OnTransaction(UINT type, UINT, HCONV, HSZ, HSZ item, HDDEDATA data, ULONG_PTR, ULONG_PTR);
    void Serve(HANDLE ready);
    void Execute(const std::string& command);
    HDDEDATA Answer(HSZ item);

    base::CriticalSection m_lock;
    Groups m_groups;
    std::string m_activeGroup;
    std::vector<std::string> m_commands;
    DWORD m_instance = 0;
    base::KernelHandle m_thread;
};

} // namespace lab

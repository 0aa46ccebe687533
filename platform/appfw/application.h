// The one object that stands for a program or a library.
#pragma once

#include "platform/appfw/command_target.h"
#include "platform/appfw/module.h"
#include "platform/appfw/threads.h"
#include "platform/base/registry.h"

#include <string>
#include <vector>

namespace appfw {

/// Override InitInstance. In a program it is also the main thread, and the last to be offered a command.
class CWinApp : public MessageThread, public CommandTarget {
public:
    explicit CWinApp(Module& module = ThisModule()) : m_module(module) {}

    /// The object on which RunProgram was called; null in a program that is not built on the framework.
    static CWinApp* Program();

    /// The whole of WinMain.
    int RunProgram(int showCommand);
    /// The whole of DllMain: InitInstance on attach, whose failure fails the load, and ExitInstance on detach.
    BOOL RunLibrary(DWORD reason);

    Module& State() const { return m_module; }
    /// How the program was asked to show its window.
    int ShowCommand() const { return m_showCommand; }
    /// Without the program's own name.
    static std::vector<std::string> Arguments();
    /// Whether the command line holds /name or -name, in any case.
    static bool HasSwitch(std::string_view name);
    /// Whether OLE started the program, which then shows nothing until it is asked to.
    static bool StartedByOle() { return HasSwitch("Embedding") || HasSwitch("Automation"); }

    /// The user's settings then live under Software\company\product.
    void SetProfile(const std::string& company, const std::string& product);
    /// A section of the user's settings; made if need be.
    base::RegistryKey Profile(const std::string& section) const;

private:
    Module& m_module;
    int m_showCommand = SW_SHOWNORMAL;
    std::string m_profileKey;
};

} // namespace appfw

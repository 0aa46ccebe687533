// The state that each program and library has for itself: its name, its resources and its help file.
#pragma once

#include "platform/base/library.h"

#include <string>

extern "C" IMAGE_DOS_HEADER __ImageBase;

namespace appfw {

class Module {
public:
    /// The state of a loaded binary; null means the program.
    static Module& Of(HMODULE binary);

    HMODULE Binary() const { return m_binary; }
    /// The file name without its extension.
    std::string Name() const;

    /// The caption of its message boxes. Until it is set: the program's, or else the name.
    std::string Title() const;
    void SetTitle(std::string title) { m_title = std::move(title); }

    /// Loads a language library, from beside the binary unless a path is given. See GetLastError on failure.
    bool UseResourceLibrary(const std::string& fileName);
    /// Unloads the language library. Not for a library that is itself being unloaded.
    void DropResourceLibrary();
    /// The library from which a resource is to be loaded.
    HMODULE Holding(const char* type, UINT id) const;

    /// Empty when there is no such string.
    std::string LoadText(UINT id) const;
    /// Icons and cursors are shared and need no freeing. Size 0 is that of a large icon.
    HICON Icon(UINT id, int size = 0) const;
    HCURSOR Cursor(UINT id) const;

    /// Until it is set: the binary's path with the extension .hlp.
    std::string HelpFile() const;
    void SetHelpFile(std::string path) { m_helpFile = std::move(path); }
    /// Sends a HELP_ command for the help file.
    bool ShowHelp(HWND window, UINT command, ULONG_PTR data = 0) const;

    /// Forgets all that was set, for a library that is being unloaded.
    void Reset();

private:
    HMODULE m_binary = nullptr;
    HMODULE m_resources = nullptr;
    std::string m_title;
    std::string m_helpFile;
};

/// The state of the binary into which the calling code is compiled. The framework takes it as a default argument, so
/// dialogs, texts and images come from their own library, whoever called it: there is no state to switch.
static inline Module& ThisModule()
{
    return Module::Of(reinterpret_cast<HMODULE>(&__ImageBase));
}

} // namespace appfw

#include "setup/passes/shell_extensions.h"

#include "platform/base/files.h"
#include "setup/library/registry/keys.h"

namespace setup {
namespace {

constexpr char kClassesKey[] = "SOFTWARE\\Classes";
/// A policy may limit the shell to the extensions that are listed here.
constexpr char kApprovedKey[] = "SOFTWARE\\Microsoft\\Windows\\CurrentVersion\\Shell Extensions\\Approved";

struct ShellExtension {
    const char* classId;
    const char* title;
    const char* library;
    const char* handlers;
    std::vector<const char*> objectTypes;

    std::string ClassKey() const { return std::string(kClassesKey) + "\\CLSID\\" + classId; }
    std::string HandlerKey(const char* objectType) const
    {
        return std::string(kClassesKey) + '\\' + objectType + "\\shellex\\" + handlers + "\\Orvex";
    }
};

// Not under "Folder": the shell asks "*" for a folder too, and would show the pages twice.
const ShellExtension kExtensions[] = {
    {"{43D936E0-7BBC-11CE-A7FD-00001B50F81A}",
     "Orvex property sheets",
     "orxpsh.dll",
     "PropertySheetHandlers",
     {"*", "Directory", "Drive", "Printers"}},
    {"{60C03720-78D5-11CE-BE05-02608C8EBCBD}", "Orvex context menu", "orxcmh.dll", "ContextMenuHandlers", {"Network"}},
};

/// Also takes the keys above it that were only there to hold it.
void DeleteWithEmptyParents(std::string path)
{
    DeleteMachineTree(path);
    do
        path = base::FolderOf(path);
    while (OpenMachineKey(path).ValueNames().empty() && DeleteMachineKey(path) == ERROR_SUCCESS);
}

} // namespace

void RegisterShellExtensions()
{
    for (const ShellExtension& extension : kExtensions) {
        CreateMachineKey(extension.ClassKey()).WriteString(nullptr, extension.title);
        const auto server = CreateMachineKey(extension.ClassKey() + "\\InProcServer32");
        server.WriteString(nullptr, base::JoinPath(base::SystemFolder(), extension.library));
        server.WriteString("ThreadingModel", "Apartment");
        CreateMachineKey(kApprovedKey).WriteString(extension.classId, extension.title);
        for (const char* type : extension.objectTypes)
            CreateMachineKey(extension.HandlerKey(type)).WriteString(nullptr, extension.classId);
    }
}

void UnregisterShellExtensions()
{
    for (const ShellExtension& extension : kExtensions) {
        for (const char* type : extension.objectTypes)
            DeleteWithEmptyParents(extension.HandlerKey(type));
        OpenMachineKey(kApprovedKey, KEY_SET_VALUE).DeleteValue(extension.classId);
        DeleteMachineTree(extension.ClassKey());
    }
}

} // namespace setup

#include "setup/passes/shell_extensions.h"

#include "client/shell/class_ids.h"
#include "platform/appfw/automation/guid_text.h"
#include "platform/base/files.h"
#include "setup/library/registry/keys.h"

namespace setup {
namespace {

constexpr char kClassesKey[] = "SOFTWARE\\Classes";
/// A policy may limit the shell to the extensions that are listed here.
constexpr char kApprovedKey[] = "SOFTWARE\\Microsoft\\Windows\\CurrentVersion\\Shell Extensions\\Approved";

struct ShellExtension {
    std::string classId;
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
    {appfw::GuidText(shell::kPropertySheetClass),
     "Orvex property sheets",
     "orxpsh.dll",
     "PropertySheetHandlers",
     {"*", "Directory", "Drive", "Printers"}},
    {appfw::GuidText(shell::kContextMenuClass), "Orvex context menu", "orxcmh.dll", "ContextMenuHandlers", {"Network"}},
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
        CreateMachineKey(kApprovedKey).WriteString(extension.classId.c_str(), extension.title);
        for (const char* type : extension.objectTypes)
            CreateMachineKey(extension.HandlerKey(type)).WriteString(nullptr, extension.classId);
    }
}

void UnregisterShellExtensions()
{
    for (const ShellExtension& extension : kExtensions) {
        for (const char* type : extension.objectTypes)
            DeleteWithEmptyParents(extension.HandlerKey(type));
        OpenMachineKey(kApprovedKey, KEY_SET_VALUE).DeleteValue(extension.classId.c_str());
        DeleteMachineTree(extension.ClassKey());
    }
}

} // namespace setup

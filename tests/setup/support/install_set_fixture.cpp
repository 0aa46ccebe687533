#include "tests/setup/support/install_set_fixture.h"

#include "platform/base/files.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace test {
namespace {

constexpr UINT kSearchGroupField = 2401, kWindowsLogonBox = 2404, kProgramGroupBox = 3501;

void AddKey(State& state, HKEY root, const std::string& path)
{
    const auto key = base::RegistryKey::Open(root, path);
    if (key)
        state.insert(base::ToLower(path));
    for (const std::string& name : key.ValueNames()) {
        base::RegistryKey::Value value;
        key.Read(name.c_str(), value);
        std::string data(value.data.begin(), value.data.end());
        std::ranges::replace(data, '\0', '|');
        state.insert(base::ToLower(path + ':' + name + '=').append(base::Trim(data, "|")));
    }
    for (const std::string& subkey : key.SubkeyNames())
        AddKey(state, root, path + '\\' + subkey);
}

} // namespace

State MachineState(const std::string& home)
{
    State state{Content(base::JoinPath(base::SystemFolder(), "autoexec.nt"))};
    for (const char* path :
         {"SOFTWARE\\Tolmar", "SOFTWARE\\Program Groups", "SOFTWARE\\Microsoft\\Rpc", "SOFTWARE\\Microsoft\\Ncpa",
          "SOFTWARE\\Microsoft\\Windows NT\\CurrentVersion\\Winlogon", "SOFTWARE\\Classes\\*",
          "SOFTWARE\\Classes\\Directory", "SOFTWARE\\Classes\\Drive", "SOFTWARE\\Classes\\Printers",
          "SOFTWARE\\Classes\\Network", "SOFTWARE\\Classes\\CLSID\\{43D936E0-7BBC-11CE-A7FD-00001B50F81A}",
          "SOFTWARE\\Microsoft\\Windows\\CurrentVersion\\Shell Extensions", "SYSTEM\\CurrentControlSet\\Services"})
        AddKey(state, HKEY_LOCAL_MACHINE, path);
    for (const char* path : {"Print", "NetworkProvider", "ServiceProvider", "VirtualDeviceDrivers"})
        AddKey(state, HKEY_LOCAL_MACHINE, kControl + path);
    AddKey(state, HKEY_CURRENT_USER, "Software\\Tolmar");
    AddKey(state, HKEY_USERS, ".Default\\Software\\Tolmar");
    std::erase_if(state, [](const std::string& line) {
        return line.starts_with("software\\tolmar:version") || line.starts_with("software\\tolmar:location");
    });
    for (const std::string& folder : {base::SystemFolder(), home, home + "\\drivers"}) {
        if (base::FolderExists(folder))
            state.insert(folder);
        for (const std::string& file : FilesIn(folder))
            state.insert(folder + '\\' + file);
    }
    return state;
}

Texts Differences(const State& one, const State& other)
{
    Texts lines;
    std::ranges::set_symmetric_difference(one, other, std::back_inserter(lines));
    return lines;
}

RunningProgram Start(const std::string& program, const std::string& switches)
{
    return {program, base::QuoteArgument(program) + ' ' + switches};
}

RunningProgram StartPass(const std::string& switches)
{
    for (const char* name : {"SetupPath", "SourcePath"})
        Key(kTolmar + "Setup").WriteString(name, "C:\\Set\\FILES");
    Key(kTolmar + "Setup").WriteString("Location", "USA");
    return {"C:\\Set\\FILES\\GUISETUP.EXE", switches};
}

void Restart()
{
    ASSERT_EQ(Start("C:\\Lab\\labrestart.exe").ExitCode(), 0u);
}

Window Welcome()
{
    Window::Await(kWelcome).Click(IDOK);
    return Window::Await("Install Directory");
}

void ChoosePath(const Window& dialog, const std::string& home)
{
    dialog.Type(kPathField, home);
    dialog.CloseWith(IDOK);
}

std::string AnswerSettings(bool withProgramGroup, bool withWindowsLogon)
{
    Window::Await("Orvex Communications").CloseWith(IDOK);
    const auto workstation = Window::Await("Orvex Workstation");
    const std::string proposed = workstation.Text(kSearchGroupField);
    workstation.Type(kSearchGroupField, "Sales@Acme");
    workstation.Check(kWindowsLogonBox, withWindowsLogon);
    workstation.CloseWith(IDOK);
    const auto desktop = Window::Await("Desktop");
    desktop.Check(kProgramGroupBox, withProgramGroup);
    desktop.CloseWith(IDOK);
    Window::Await("Computer Name").CloseWith(IDOK);
    Window::Await("ORVEX Files Service").CloseWith(IDOK);
    return proposed;
}

void ExitSetup(const Window& dialog)
{
    dialog.Click(IDCANCEL);
    AnswerMessageBox(IDYES);
}

} // namespace test

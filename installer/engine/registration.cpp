#include "installer/engine/registration.h"

namespace installer {
namespace {

constexpr char kAppPaths[] = "Software\\Microsoft\\Windows\\CurrentVersion\\App Paths\\";
constexpr char kUninstall[] = "Software\\Microsoft\\Windows\\CurrentVersion\\Uninstall";
constexpr char kSharedDlls[] = "Software\\Microsoft\\Windows\\CurrentVersion\\SharedDLLs";

std::string UninstallKey(const std::string& entryName)
{
    return kUninstall + ('\\' + entryName);
}

bool IsWindows95()
{
    constexpr DWORD kNotNt = 0x80000000;
    return GetVersion() & kNotNt;
}

} // namespace

void RegisterAppPath(const CInstallPath& program)
{
    const auto key = base::RegistryKey::Create(HKEY_LOCAL_MACHINE, kAppPaths + program.GetFileName());
    key.WriteString(nullptr, program.Text());
    key.WriteString("Path", program.GetDriveAndDirectory());
}

void UnregisterAppPath(const CInstallPath& program)
{
    RegDeleteKeyA(HKEY_LOCAL_MACHINE, (kAppPaths + program.GetFileName()).c_str());
}

void RegisterUninstall(const std::string& command, const std::string& entryName, const std::string& displayName)
{
    const auto key = base::RegistryKey::Create(HKEY_LOCAL_MACHINE, UninstallKey(entryName));
    key.WriteString("UninstallString", command);
    key.WriteString("DisplayName", displayName);
}

void UnregisterUninstall(const std::string& entryName)
{
    RegDeleteKeyA(HKEY_LOCAL_MACHINE, UninstallKey(entryName).c_str());
}

CSharedDllCount::CSharedDllCount(const CInstallPath& library)
    : m_key(base::RegistryKey::Create(HKEY_LOCAL_MACHINE, kSharedDlls)), m_name(library.Text()),
      m_count(m_key.ReadDword(m_name.c_str()).value_or(0))
{
}

void CSharedDllCount::Set(DWORD count)
{
    m_count = count;
    if (IsUsed())
        m_key.WriteDword(m_name.c_str(), m_count);
    else
        m_key.DeleteValue(m_name.c_str());
}

DWORD SwapInControlLibrary(const InstallProfile& profile)
{
    const CInstallPath for95 = profile.PathOf(kTemporaryDestination) / "CTL3D32.95";
    const CInstallPath forNt = profile.PathOf(kTemporaryDestination) / "CTL3D32.NT";
    const CInstallPath target = profile.PathOf(kSystemDestination) / "CTL3D32.DLL";

    const bool present = target.Exists() || CopyFileA((IsWindows95() ? for95 : forNt).c_str(), target.c_str(), TRUE);
    const DWORD error = present ? ERROR_SUCCESS : GetLastError();
    for95.Delete();
    forNt.Delete();
    return error;
}

} // namespace installer

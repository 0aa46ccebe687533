// What Windows is told of an installed program. The installation goes on when the registry refuses.
#pragma once

#include "installer/engine/install_profile.h"
#include "platform/base/registry.h"

namespace installer {

void RegisterAppPath(const CInstallPath& program);
void UnregisterAppPath(const CInstallPath& program);

void RegisterUninstall(const std::string& command, const std::string& entryName, const std::string& displayName);
void UnregisterUninstall(const std::string& entryName);

/// How many installations use a file of the System directory. A count of 0 has no value in the registry.
class CSharedDllCount {
public:
    explicit CSharedDllCount(const CInstallPath& library);

    void Increment() { Set(m_count + 1); }
    void Decrement() { Set(IsUsed() ? m_count - 1 : 0); }
    bool IsUsed() const { return m_count != 0; }

private:
    void Set(DWORD count);

    base::RegistryKey m_key;
    std::string m_name;
    DWORD m_count;
};

/// The profile puts both editions of the 3-D control library into the temporary directory. Gives the System directory
/// the one for this Windows, unless it has one, and deletes both. Returns the error of Windows, if any.
DWORD SwapInControlLibrary(const InstallProfile& profile);

} // namespace installer

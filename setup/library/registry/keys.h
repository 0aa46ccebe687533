// The keys that several parts of this library use, under HKEY_LOCAL_MACHINE unless said otherwise.
#pragma once

#include "platform/base/registry.h"

namespace setup {

/// Also under HKEY_CURRENT_USER.
constexpr char kProductKey[] = "SOFTWARE\\Tolmar";
/// What the passes of one run of setup tell each other.
constexpr char kSetupKey[] = "SOFTWARE\\Tolmar\\Setup";
/// Exists only on a machine that runs the directory service.
constexpr char kServerKey[] = "SOFTWARE\\Tolmar\\Administration";
constexpr char kLoginKey[] = "SOFTWARE\\Tolmar\\Login";
constexpr char kDesktopKey[] = "SOFTWARE\\Tolmar\\Desktop";
constexpr char kDosKey[] = "SOFTWARE\\Tolmar\\VDD";
constexpr char kLocationsKey[] = "SOFTWARE\\Tolmar\\International";

// The record of an installation
constexpr char kInstallationKey[] = "SOFTWARE\\Tolmar\\OrvexWorkstation";
constexpr char kImagesKey[] = "SOFTWARE\\Tolmar\\OrvexWorkstation\\Images";
constexpr char kPatchesKey[] = "SOFTWARE\\Tolmar\\OrvexWorkstation\\Patches";
constexpr char kTreeKey[] = "SOFTWARE\\Tolmar\\OrvexWorkstation\\Tree";
constexpr char kTrashKey[] = "SOFTWARE\\Tolmar\\OrvexWorkstation\\Trash";

// The transport, as the network control panel knows it
constexpr char kComponentKey[] = "SOFTWARE\\Tolmar\\Vev";
constexpr char kComponentVersionKey[] = "SOFTWARE\\Tolmar\\Vev\\CurrentVersion";
constexpr char kComponentRulesKey[] = "SOFTWARE\\Tolmar\\Vev\\CurrentVersion\\NetRules";

inline std::string ServiceKey(std::string_view nameAndSubkey)
{
    return std::string("SYSTEM\\CurrentControlSet\\Services\\").append(nameAndSubkey);
}

inline base::RegistryKey OpenMachineKey(const std::string& path, REGSAM access = KEY_READ)
{
    return base::RegistryKey::Open(HKEY_LOCAL_MACHINE, path, access);
}

inline base::RegistryKey CreateMachineKey(const std::string& path)
{
    return base::RegistryKey::Create(HKEY_LOCAL_MACHINE, path);
}

/// Leaves a key that still has subkeys, which may be another component's.
inline LSTATUS DeleteMachineKey(const std::string& path)
{
    return RegDeleteKeyA(HKEY_LOCAL_MACHINE, path.c_str());
}

/// For a key whose subkeys are all ours.
inline LSTATUS DeleteMachineTree(const std::string& path)
{
    for (const std::string& subkey : OpenMachineKey(path).SubkeyNames())
        DeleteMachineTree(path + "\\" + subkey);
    return DeleteMachineKey(path);
}

} // namespace setup

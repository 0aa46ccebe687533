// Where the client's components keep their settings, under HKEY_LOCAL_MACHINE.
#pragma once

#include "platform/base/registry.h"

namespace client {

constexpr char kLoginKey[] = "SOFTWARE\\Tolmar\\Login";

/// Those of the providers and of the Windows 95 client.
inline base::RegistryKey Settings()
{
    return base::RegistryKey::Open(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar\\Vev\\Client");
}

/// Where the programs of the Windows 95 client are installed.
inline std::optional<std::string> ProgramFolder()
{
    const auto folder = Settings().ReadString("DestDir");
    return folder && !folder->empty() ? folder : std::nullopt;
}

} // namespace client

// What a path of the shell stands for on the network.
#pragma once

#include <optional>
#include <string>

namespace shell {

struct NetworkObject {
    enum class Kind {
        Service,
        /// Of a drive, which may be mapped to a folder inside the service.
        Root,
        Directory,
        File,
        Printer,
    };

    Kind kind;
    std::string service;
    /// Inside the service and without a leading backslash; for a printer, its name.
    std::string path;
};

/// Takes a network path, a path on a drive or a printer's name. Nothing when it is not ours.
std::optional<NetworkObject> Classify(const std::string& path);

/// The key of a Windows printer, under HKEY_LOCAL_MACHINE.
std::string PrinterKey(const std::string& printer);

} // namespace shell

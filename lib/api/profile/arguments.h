// The arguments of the profile commands that have options. Free of windows.h.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace api::profile {

struct DriveArguments {
    char letter = 0; ///< upper case
    std::string path;
    std::string root;
    bool evenInSkipMode = false;
    bool protect = false;
    bool remove = false;
};

/// Nothing when the format is invalid.
std::optional<DriveArguments> ParseDriveArguments(std::string_view text);

struct PrinterArguments {
    static constexpr int32_t kInfiniteDelay = -1;

    int port = 0;
    bool on = true;
    std::string queue;
    std::string banner;
    std::string form;
    int32_t delay = 0;
    bool noBanner = false;
    bool noDelay = false;
};

/// Nothing when there are no words.
std::optional<PrinterArguments> ParsePrinterArguments(std::string_view text);

struct Condition {
    std::string subject;
    std::string value;
    bool negated = false;
};

Condition ParseCondition(std::string_view text);

struct ProgramLine {
    enum class Window {
        Normal,
        Minimized,
        Maximized,
        Hidden,
    };

    std::string commandLine;
    /// Nothing means until the program ends.
    std::optional<uint32_t> waitSeconds = 2;
    Window window = Window::Normal;
    bool isForThisClient = false;
};

/// A POSTLOGIN line: options, and from the first plain word on the command line.
ProgramLine ParseProgramLine(std::string_view text);

/// A path list in pieces that fit a line, each ending at a separator where it can. They point into `path`.
std::vector<std::string_view> PathPieces(std::string_view path);

} // namespace api::profile

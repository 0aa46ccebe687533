// One run of a login profile: its modes, what it has to remember, and how it reports to its caller.
#pragma once

#include "lib/api/profile/arguments.h"
#include "lib/api/profile/syntax.h"
#include "lib/api/resources.h"
#include "lib/wire/status.h"

namespace api::profile {

enum class Result {
    Done,
    /// A message has said why; the run does not count it as a failure.
    NotDone,
    Failed,
    /// Because the run is in skip mode.
    Skipped,
};

struct Run {
    VEV_PROFILE_MESSAGE onMessage;
    VEV_PROFILE_FILTER filter;
    void* userData;
    bool skipMode;

    bool silent = false;
    bool abortOnError = false;
    bool aborted = false;
    unsigned failures = 0;

    /// The POSTLOGIN line without options, and those with.
    std::string plainProgram;
    std::vector<std::string> programs;

    /// Asks the caller whether to run a command.
    bool Wants(const Command& command, const std::string& context) const;
    void Count(Result result);

    void Report(uint32_t code, bool isError, std::string_view text) const;
    /// Information in the usual form, "label => value".
    Result Show(uint32_t code, const std::string& label, const std::string& value) const;
    /// An error of a command, unless the run is silent. Returns `result`.
    Result Complain(uint32_t code, const std::string& text, Result result = Result::NotDone) const;
    /// A profile that cannot be read fails the run.
    void FailReading(const std::string& name, Status status);
};

/// In place of a command's code: an error that belongs to the line as a whole.
constexpr uint32_t kLineError = 255;

/// A text of the resource library, with its format directives filled in.
std::string Text(UINT id, ...);

/// Runs any command but those that steer the reading: USE, IF, ENDIF, SETCLIENTTYPE and ENDUSE.
Result Execute(Run& run, const Command& command);

Result SetDrive(Run& run, const std::string& arguments);
Result SetPrinter(Run& run, const std::string& arguments);
Result SetBatchPrinter(Run& run, const std::string& arguments);

Result RememberProgram(Run& run, const std::string& arguments);
/// Starts no further one once the login with that credential has ended.
void StartPrograms(Run& run, const VEV_NONCE& credential);

/// The two ways to read a profile: fetch and interpret its text, or have the login service stream its commands.
void InterpretLocally(Run& run, const std::string& user);
void InterpretAtServer(Run& run, const std::string& user);

} // namespace api::profile

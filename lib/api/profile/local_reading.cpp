// Interpreting a profile's text: the profiles that USE brings in, and the blocks that IF leaves out.
#include "lib/api/profile/run.h"
#include "lib/api/profile/workstation_facts.h"
#include "lib/wire/outcome.h"
#include "orvex/accounts.h"
#include "orvex/attributes.h"
#include "orvex/directory.h"
#include "platform/base/fixed_string.h"

#include <algorithm>

namespace api::profile {
namespace {

using base::EqualsNoCase;

constexpr size_t kMostProfiles = 10;

/// A client type's bit is its place here.
constexpr std::string_view kClientTypes[] = {"DOS", "OS2", "MAC", "NWTOLDOS", "NWOS2", "NWDOS", "WIN95", "WINNT"};

std::optional<uint32_t> ClientTypeBits(std::string_view word)
{
    const auto type =
        std::ranges::find_if(kClientTypes, [&](std::string_view name) { return EqualsNoCase(name, word); });
    return type == std::end(kClientTypes) ? std::nullopt : std::optional(1u << (type - kClientTypes));
}

/// A profile that is being read.
struct Profile {
    std::string name;
    size_t depth = 0;
    unsigned openBlocks = 0;
    unsigned openPrefixedBlocks = 0;
    /// The block, counted from 1, from which on commands are left out; 0 when none is.
    unsigned skippedBlock = 0;

    std::string Context() const { return name.substr(name.find('@') + 1); }
};

Status CheckIsUser(const char* name)
{
    VEV_ASSOC_RECORD record;
    return VevGetDvAssocRecord(VEV_RECORD_MAIN, name, VEV_CLASS_USER, &record, nullptr, nullptr, 0);
}

class Interpreter {
public:
    explicit Interpreter(Run& run) : m_run(run) {}

    void Read(const std::string& name, size_t depth)
    {
        std::vector<char> text(VEV_PROFILE_SIZE);
        uint16_t size = text.size();
        base::FixedString<VEV_NAME_SIZE> fullName;
        const Status status = VevGetDvProfile(name.c_str(), text.data(), &size, fullName.data());
        // With a completed name, "not found" is about the profile and not about its owner.
        const bool isMissing = status == VEV_DV_NOT_FOUND && !fullName.empty();
        if (const Status owner = isMissing && depth > 0 ? CheckIsUser(fullName.c_str()) : VEV_OK)
            return RefuseUse(name, owner);
        if (status != VEV_OK && !isMissing)
            return m_run.FailReading(name, status);

        Profile profile{fullName.c_str(), depth};
        std::string_view rest = base::TextIn(text);
        for (std::string_view line; !m_run.aborted && !(line = TakeLine(rest)).empty();) {
            if (const auto command = ParseCommand(line, m_prefix); command && PassesPrefixRule(profile, *command))
                Interpret(profile, *command);
        }
        if (!m_run.aborted && m_run.Wants({VEV_CMD_ENDUSE, profile.name}, profile.Context()) && profile.openBlocks > 0)
            m_run.Complain(VEV_CMD_ENDUSE, Text(IDS_PROFILE_IF_WITHOUT_ENDIF, profile.name.c_str()));
    }

private:
    /// Prefixed commands count only inside a prefixed IF.
    static bool PassesPrefixRule(Profile& profile, const Command& command)
    {
        if (!command.prefixed || command.code == VEV_CMD_UNKNOWN || command.code == VEV_CMD_SETCLIENTTYPE)
            return true;
        profile.openPrefixedBlocks += command.code == VEV_CMD_IF;
        if (profile.openPrefixedBlocks == 0)
            return false;
        profile.openPrefixedBlocks -= command.code == VEV_CMD_ENDIF;
        return true;
    }

    void Interpret(Profile& profile, const Command& command)
    {
        const bool isBlockCommand = command.code == VEV_CMD_IF || command.code == VEV_CMD_ENDIF;
        if (profile.skippedBlock ? !isBlockCommand : !m_run.Wants(command, profile.Context()))
            return;
        switch (command.code) {
        case VEV_CMD_USE:
            return Use(profile, command.arguments);
        case VEV_CMD_IF:
            ++profile.openBlocks;
            if (!profile.skippedBlock && !Holds(profile, ParseCondition(command.arguments)))
                profile.skippedBlock = profile.openBlocks;
            return;
        case VEV_CMD_ENDIF:
            return EndIf(profile);
        case VEV_CMD_SETCLIENTTYPE:
            return SetClientType(profile, command.arguments);
        case VEV_CMD_ENDUSE:
            m_run.Complain(VEV_CMD_UNKNOWN + 1, base::Format("ENDUSE %s", command.arguments.c_str()));
            return;
        default:
            return m_run.Count(Execute(m_run, command));
        }
    }

    void Use(const Profile& profile, const std::string& arguments)
    {
        // Profiles that use each other more than once would branch at every level.
        if (m_wentTooDeep)
            return;
        const std::string written = ValueOf(arguments, kLongestArguments);
        base::FixedString<VEV_NAME_SIZE> name = written;
        if (name.empty())
            m_run.Complain(VEV_CMD_USE, Text(IDS_PROFILE_USE_WITHOUT_NAME));
        else if (const Status status = name == written ? VevFormatDvName(name.data()) : VEV_NAME_TOO_LONG)
            RefuseUse(written, status);
        else if ((m_wentTooDeep = profile.depth + 1 == kMostProfiles))
            m_run.Complain(VEV_CMD_USE, Text(IDS_PROFILE_USE_TOO_DEEP));
        else
            Read(name.c_str(), profile.depth + 1);
    }

    /// A name that is no user's is not counted as a failure. In an outage nobody knows whose it is.
    void RefuseUse(const std::string& name, Status status)
    {
        if (wire::IsOutage(status))
            m_run.FailReading(name, status);
        else
            m_run.Complain(VEV_CMD_USE, Text(IDS_PROFILE_NOT_READ, name.c_str(), status));
    }

    /// A condition that cannot be tested does not hold, with NOT or without.
    bool Holds(const Profile& profile, const Condition& condition)
    {
        const auto ignore = [&](UINT reason, const std::string& word) {
            m_run.Complain(VEV_CMD_IF,
                           Text(IDS_PROFILE_IF_IGNORED) + " " + Text(reason, word.c_str(), profile.name.c_str()));
            return false;
        };
        const std::string& value = condition.value;
        const bool aboutWorkstation =
            EqualsNoCase(condition.subject, "WORKSTATION") || EqualsNoCase(condition.subject, "WORK");
        if (!aboutWorkstation && !EqualsNoCase(condition.subject, "CONNECTION"))
            return ignore(IDS_PROFILE_INVALID_KEYWORD, condition.subject);
        if (EqualsNoCase(value, "ALL"))
            return !condition.negated;
        if (aboutWorkstation) {
            const auto bits = ClientTypeBits(value);
            const uint32_t own = m_clientType | *ClientTypeBits(RunsOnWindows95() ? "WIN95" : "WINNT");
            return bits ? ((*bits & own) != 0) != condition.negated : ignore(IDS_PROFILE_INVALID_VALUE, value);
        }
        if (!EqualsNoCase(value, "LAN") && !EqualsNoCase(value, "DIALIN"))
            return ignore(IDS_PROFILE_INVALID_VALUE, value);
        const auto dialledIn = IsDialledIn();
        return dialledIn && (*dialledIn == EqualsNoCase(value, "DIALIN")) != condition.negated;
    }

    void EndIf(Profile& profile)
    {
        if (profile.openBlocks == 0)
            m_run.Complain(VEV_CMD_ENDIF, Text(IDS_PROFILE_ENDIF_WITHOUT_IF, profile.name.c_str()));
        else if (--profile.openBlocks < profile.skippedBlock)
            profile.skippedBlock = 0;
    }

    void SetClientType(const Profile& profile, const std::string& arguments)
    {
        constexpr size_t kMostTypes = 12;
        m_clientType = 0;
        m_run.Show(VEV_CMD_SETCLIENTTYPE, "SetClientType", arguments);
        for (const std::string_view word : SplitWords(arguments, kMostTypes)) {
            const auto bits = ClientTypeBits(word);
            m_clientType |= bits.value_or(0);
            if (!bits) {
                m_run.Complain(VEV_CMD_SETCLIENTTYPE,
                               Text(IDS_PROFILE_INVALID_VALUE, std::string(word).c_str(), profile.name.c_str()));
            }
        }
    }

    Run& m_run;
    bool m_wentTooDeep = false;
    std::string m_prefix = CommandPrefix();
    uint32_t m_clientType = *ClientTypeBits("DOS");
};

} // namespace

void InterpretLocally(Run& run, const std::string& user)
{
    Interpreter(run).Read(user, 0);
}

} // namespace api::profile

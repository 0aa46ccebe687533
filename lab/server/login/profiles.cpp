// The login service's reading of login profiles. It follows USE, and passes over what stands in IF blocks.

#include "lab/server/login/login_service.h"
#include "orvex/login.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace lab {
namespace {

enum Procedure : uint16_t {
    kReadValues = 4,
    kStream = 10,
    kReadValuesUnderConditions = 38,
};

constexpr uint16_t kKeywordKey = 22;
constexpr uint16_t kMailSettingsKey = 102;

constexpr uint32_t kStreamStart = 2;
constexpr uint32_t kStreamData = 1;

/// The commands that are streamed, each at the place of its code.
constexpr std::string_view kCommands[] = {
    "SETDRIVE", "SETPRINT", "OPRINT",  "CD",     "PATH",      "TYPE",    "PROMPT",   "",        "POSTLOGIN", "SET",
    "SETMAIL",  "SETCOLOR", "SETMSGS", "SETSEM", "SETASYNCH", "SET3270", "SETB3270", "SETNETB", "DISPLAYMSG"};

// The owner is the object whose profile holds the line, which after a USE is not the user who logs
// in.
struct ProfileLine {
    std::string keyword;
    std::string arguments;
    std::string owner;
};

class Profiles : LoginServicePart {
public:
    explicit Profiles(Network& network) : LoginServicePart(network)
    {
        for (const uint16_t procedure : {kReadValues, kReadValuesUnderConditions})
            Serve(procedure, [this](Call& call) { SendValues(call); });
        Serve(kStream, [this](Call& call) { Stream(call); });
        network.OnCommand("login.forge-stream", [this](const auto& words) {
            m_forger = &m_network.ServerNamed(words.at(0));
            return "";
        });
        network.OnCommand("login.cut-stream", [this](const auto&) {
            m_isCut = true;
            return "";
        });
    }

private:
    // Returns the lines in the order in which they are met, with those of a used profile at the
    // place of its USE.
    std::vector<ProfileLine> LinesOf(const DirectoryObject& owner, int depth = 0)
    {
        // Ends profiles that use each other in a circle. A USE is followed at depths 0 to 9, so at
        // most 11 profiles are nested; deeper ones are passed over silently.
        constexpr int kDeepestUse = 10;
        std::vector<ProfileLine> lines;
        int openBlocks = 0;
        // The loop's lines are views, so the text they point into must live until the loop ends.
        const std::string profile = owner.Profile();
        for (std::string_view line : base::Split(profile, '\n')) {
            line = base::Trim(line);
            const std::string keyword = base::ToUpper(line.substr(0, line.find_first_of(" \t")));
            const std::string arguments(base::Trim(line.substr(keyword.size())));
            // Blocks are counted so that they can nest: a second IF makes 2, its ENDIF brings back
            // 1, and lines stay out until the outer ENDIF brings 0.
            openBlocks += (keyword == "IF") - (keyword == "ENDIF");
            if (keyword.empty() || openBlocks > 0)
                continue;
            if (keyword != "USE")
                lines.push_back({keyword, arguments, owner.name});
            else if (const auto* used = m_directory.Resolve(base::Trim(arguments, "\"")); used && depth < kDeepestUse)
                std::ranges::move(LinesOf(*used, depth + 1), std::back_inserter(lines));
        }
        return lines;
    }

    static void SendValue(Call& call, VEV_STATUS status, std::string_view value = "", std::string_view text = "")
    {
        // The layout is the same for a failure, with an empty value and text. The text is cut to
        // leave room for a closing zero in a field of VEV_PROFILE_TEXT_SIZE.
        call.out.U16(status).U16(value.size()).Raw(value).Text(text.substr(0, VEV_PROFILE_TEXT_SIZE - 1));
    }

    void SendKeywordValue(Call& call, const DirectoryObject& user, const std::string& keyword)
    {
        const auto lines = LinesOf(user);
        // The first line with the keyword wins, so one that stands before a USE goes before those
        // of the used profile.
        const auto line = std::ranges::find(lines, base::ToUpper(keyword), &ProfileLine::keyword);
        if (line == lines.end())
            return SendValue(call, VEV_DV_NOT_FOUND);
        // The closing zero counts as part of the value: arguments of 3 characters are sent with
        // the size 4.
        SendValue(call, VEV_OK, line->arguments + '\0', ParentOf(line->owner));
    }

    /// A user's own record holds them even while the group's restrictions are in force. Without any record they are
    /// those of a new one.
    void SendMailSettings(Call& call, const DirectoryObject& user)
    {
        constexpr size_t kOffset = 962;
        // These bytes are sent as they are when the record ends before byte 962 + 8 = 970.
        std::string settings(8, '\xFF');
        const auto own = user.records.find(VEV_RECORD_SECURITY);
        const std::span<const uint8_t> security =
            own == user.records.end() ? m_directory.SecurityOf(user) : own->second;
        if (security.size() >= kOffset + settings.size())
            std::ranges::copy(security.subspan(kOffset, settings.size()), settings.begin());
        SendValue(call, VEV_OK, settings);
    }

    void SendValues(Call& call)
    {
        const DirectoryObject& user = UserNamed(call.in.Text());
        const uint16_t count = call.in.U16();
        // The count is echoed first, so each pass of the loop must send exactly one value, found
        // or not.
        call.out.U16(count);
        for (uint16_t i = 0; i < count; ++i) {
            const uint16_t kind = call.in.U16();
            // Read for each kind, even where it is unused, because the next kind stands behind it.
            const std::string keyword = call.in.Text();
            if (kind == kKeywordKey)
                SendKeywordValue(call, user, keyword);
            else if (kind == kMailSettingsKey)
                SendMailSettings(call, user);
            else
                SendValue(call, VEV_DV_NOT_FOUND);
        }
    }

    /// An empty greeting, one datagram for each command, and an empty one for the end.
    void Stream(Call& call)
    {
        const DirectoryObject& user = UserNamed(call.in.Text());
        const Address receiver = Address::From(call.in.Port());
        const Address self = call.server.AddressOf(call.port);
        m_network.Send(self, receiver, {}, kStreamStart);
        if (m_forger) {
            // The place in the table is the code, 18 for DISPLAYMSG. The forged command goes out
            // right after the greeting, before the real ones.
            const auto display = std::ranges::find(kCommands, "DISPLAYMSG") - kCommands;
            m_network.Send(m_forger->AddressOf(call.port), receiver,
                           Encoder().U8(display).Raw("forged").U16(0).Written());
        }
        for (const ProfileLine& line : LinesOf(user)) {
            // Keywords outside the table are not streamed. The empty place 7 is never matched,
            // since LinesOf drops lines without a keyword.
            const auto command = std::ranges::find(kCommands, line.keyword);
            if (command == std::end(kCommands))
                continue;
            Encoder record;
            // CD with the arguments "X" becomes the byte 3, "X", a zero, the parent of the line's
            // owner and a zero.
            record.U8(command - kCommands).Raw(line.arguments).U8(0).Raw(ParentOf(line.owner)).U8(0);
            m_network.Send(self, receiver, record.Written(), kStreamData);
        }
        // Without this datagram the receiver is not told that the stream has ended.
        if (!m_isCut)
            m_network.Send(self, receiver, {}, kStreamData);
    }

    /// A server that slips a command of its own into every stream.
    const Server* m_forger = nullptr;
    /// The last datagram of every stream is lost.
    bool m_isCut = false;
};

const ServiceRegistration<Profiles> kRegistration;

} // namespace
} // namespace lab

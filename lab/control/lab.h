// What tests, benchmarks and the lab's own programs can ask of the running lab.
#pragma once

#include "lab/shared/hex.h"
#include "orvex/types.h"

#include <string>
#include <string_view>
#include <vector>

namespace lab {

using Bytes = std::vector<uint8_t>;

/// A remote procedure.
struct Target {
    uint16_t interfaceId;
    uint16_t procedure;

    bool operator==(const Target&) const = default;
};

/// Stands for every procedure: FailNext(kEveryProcedure, VEV_DV_UNAVAILABLE, kAlways) is an outage.
constexpr Target kEveryProcedure{UINT16_MAX, UINT16_MAX};

/// Which of the coming calls to a procedure a fault hits.
struct Occasion {
    uint32_t skip = 0;
    uint32_t times = 1;
};
constexpr Occasion kAlways{.times = UINT32_MAX};

struct Request {
    std::string server;
    uint16_t port;
    Target target;
    uint16_t version;
    /// Of the reply before any damage, with its header; 0 when there was none.
    size_t replyLength;
    /// What followed the call header.
    Bytes body;
};

/// Every server has this service on this port: the reply's fields are the request's.
constexpr uint16_t kEchoPort = 100;
constexpr Target kEcho{100, 1};

constexpr char kAdministrator[] = "Admin@Sales@Acme";

/// Every function throws std::runtime_error when the lab refuses or cannot be reached.
class Lab {
public:
    /// Runs a command of one of the lab's services and returns its answer. Words are texts or numbers.
    template <typename... Word>
    std::string Command(const Word&... words) const
    {
        return Send((Terminated(words) + ...));
    }

    /// Back to the network file's content, with nobody logged in, no faults and no requests noted.
    void Reset() const { Command("reset"); }

    /// Gives the workstation a user and a credential without the login's password, profile and broadcast.
    void LogIn(std::string_view user = kAdministrator) const { Command("credentials.log-in", user); }
    void LogOut() const { Command("credentials.log-out"); }

    VEV_PORT PortOf(std::string_view server, uint16_t number) const;
    void SetRevision(std::string_view server, uint32_t revision) const { Command("server.revision", server, revision); }
    /// A server that is down answers nothing.
    void SetServerUp(std::string_view server, bool up) const { Command("server.up", server, up); }
    /// Calls to the port then end with status 157.
    void ClosePort(std::string_view server, uint16_t number) const { Command("server.close-port", server, number); }

    void SetDriversRunning(bool running) const { Command("drivers.running", running); }
    /// Whether the protocol stack leaves requests pending and completes them later.
    void LeaveRequestsPending(bool pending) const { Command("drivers.pending", pending); }
    /// Seldom needed: once the lab knows that no answer will come, a tick takes only the silent tick's 1 millisecond.
    void SetTick(uint32_t milliseconds) const { Command("drivers.tick", milliseconds); }
    void SetSilentTick(uint32_t milliseconds) const { Command("drivers.silent-tick", milliseconds); }

    /// The procedure fails with a status, without running.
    void FailNext(Target target, uint16_t status, Occasion when = {}) const { Order(target, when, "fail", status); }
    /// The network reports a transport status.
    void LoseNext(Target target, uint16_t status, Occasion when = {}) const
    {
        Order(target, when, "transport", status);
    }
    void IgnoreNext(Target target, Occasion when = {}) const { Order(target, when, "ignore", 0); }
    /// The reply comes after the time-out, ahead of that to the following call.
    void DelayNext(Target target, Occasion when = {}) const { Order(target, when, "late", 0); }
    void DropSessionOnNext(Target target, Occasion when = {}) const { Order(target, when, "lose-session", 0); }
    /// Keeps so many bytes of the reply, its header included.
    void CutNext(Target target, size_t kept, Occasion when = {}) const { Order(target, when, "cut", kept); }
    void ShortenNext(Target target, size_t lost, Occasion when = {}) const { Order(target, when, "shorten", lost); }
    void GarbleNext(Target target, uint32_t seed, Occasion when = {}) const { Order(target, when, "garble", seed); }
    /// The whole reply, its header included, as for FromHex.
    void ReplaceNext(Target target, std::string_view hex, Occasion when = {}) const;
    /// The same from another machine, ahead of the true reply.
    void ForgeNext(Target target, std::string_view hex, Occasion when = {}) const;
    void ClearFaults() const { Command("faults.clear"); }

    /// The calls received since the last reset or ClearRequests, oldest first.
    std::vector<Request> Requests() const;
    std::vector<Request> Requests(Target target) const;
    void ClearRequests() const { Command("requests.clear"); }

private:
    static std::string Terminated(std::string_view text) { return std::string(text) + '\0'; }
    static std::string Terminated(uint32_t number) { return Terminated(std::to_string(number)); }
    static std::string Send(const std::string& message);

    void Order(Target target, Occasion when, const char* kind, const auto& value) const
    {
        Command("faults.order", target.interfaceId, target.procedure, when.skip, when.times, kind, value);
    }
};

} // namespace lab

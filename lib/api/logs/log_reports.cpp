// Reports that a server makes of its services' logs.
#include "lib/wire/rpc.h"
#include "orvex/convert.h"
#include "orvex/logs.h"
#include "orvex/rpc.h"
#include "orvex/workstation.h"

#include <ctime>

namespace api {
namespace {

constexpr rpc::Procedure kLogReport{rpc::Interface{VEV_SERVICE_SERVER}, 44, 900_ticks};
constexpr uint16_t kReserveName = 0;
constexpr size_t kMostBytes = 1300;

constexpr size_t kValueCount = 4;
constexpr size_t kNameBytesWithValues = 9;

/// The log generator counts months from 0.
std::string TimeOption(const char* option, VEV_TIME_T time)
{
    constexpr int kBaseYear = 1900;
    constexpr int kYearsOfTwoDigits = 100;
    const std::time_t raw = time;
    std::tm local{};
    if (time == 0 || localtime_s(&local, &raw) != 0)
        return {};
    const int year = local.tm_year < kYearsOfTwoDigits ? local.tm_year : kBaseYear + local.tm_year;
    return base::Format(" %s %2d/%02d/%02d,%02d:%02d ", option, local.tm_mon, local.tm_mday, year, local.tm_hour,
                        local.tm_min);
}

/// What follows the report's name in the generator's command. Nothing when a name would break out of its quotes.
std::optional<std::string> OptionsOf(const VEV_LOG_REPORT& report)
{
    std::string options = TimeOption("-a", report.after) + TimeOption("-b", report.before);
    if (report.kind == VEV_REPORT_NO_CLEAN_UP)
        options += " -nc ";
    if (report.kind != VEV_REPORT_PLAIN)
        options += " \"SYSTEM\" ";
    for (const char* given : std::span(report.names, report.names ? report.nameCount : 0)) {
        std::string name(base::OrEmpty(given));
        VevConvLatin1ToAscii(name.data());
        if (name.find('"') != name.npos)
            return std::nullopt;
        if (!name.empty())
            options += " \"" + name + "\" ";
    }
    return options;
}

std::string Terminated(std::span<const char> field)
{
    return std::string(base::TextIn(field)) + '\0';
}

class Generator {
public:
    Generator(const VEV_PORT& port, const VEV_NONCE& nonce) : m_port(port), m_nonce(nonce) {}

    Status Start(VEV_LOG_REPORT& report)
    {
        const auto options = OptionsOf(report);
        if (!options)
            return VEV_DV_BAD_NAME;
        if (const Status status = AskForText(kReserveName, {}, report.reportName))
            return status;
        return AskForText(VEV_REPORT_START, std::string(" -lp") + report.reportName + *options + '\0', report.handle);
    }

    Status Poll(const VEV_LOG_REPORT& report)
    {
        if (const Status status = Ask(VEV_REPORT_POLL, Terminated(report.handle)))
            return status;
        return m_answer.empty() ? VEV_BAD_MESSAGE : static_cast<uint8_t>(m_answer.front());
    }

    Status Cancel(const VEV_LOG_REPORT& report)
    {
        Ask(VEV_REPORT_CANCEL, Terminated(report.handle));
        return Remove(report);
    }

    Status Remove(const VEV_LOG_REPORT& report) { return Ask(VEV_REPORT_REMOVE, Terminated(report.reportName)); }

    /// The generator takes these in the workstation's own byte order.
    Status SendValues(const VEV_LOG_REPORT& report)
    {
        if (!report.values)
            return VEV_BAD_ARGUMENT;
        std::string bytes(reinterpret_cast<const char*>(report.values), kValueCount * sizeof *report.values);
        bytes.append(reinterpret_cast<const char*>(&report) + offsetof(VEV_LOG_REPORT, reportName),
                     kNameBytesWithValues);
        return Ask(VEV_REPORT_SEND_VALUES, bytes);
    }

private:
    Status Ask(uint16_t operation, const std::string& bytes)
    {
        return rpc::Call(m_port, kLogReport, rpc::In(m_nonce, operation, wire::List(bytes, kMostBytes)),
                         rpc::Out(wire::Unused{sizeof operation}, wire::List(m_answer, kMostBytes)));
    }

    /// The text follows a status byte.
    Status AskForText(uint16_t operation, const std::string& bytes, std::span<char> text)
    {
        if (const Status status = Ask(operation, bytes))
            return status;
        if (m_answer.empty())
            return VEV_BAD_MESSAGE;
        base::CopyText(text, base::TextIn(std::span(m_answer).subspan(1)));
        return VEV_OK;
    }

    const VEV_PORT m_port;
    const VEV_NONCE m_nonce;
    std::vector<char> m_answer;
};

} // namespace
} // namespace api

VEV_STATUS WINAPI VevGenerateLog(const VEV_PORT* port, uint16_t operation, VEV_LOG_REPORT* report)
{
    if (!port || !report)
        return VEV_BAD_ARGUMENT;
    VEV_NONCE nonce{};
    if (const Status status = VevGetNonce(&nonce))
        return status;
    return Guarded([&] {
        api::Generator generator(*port, nonce);
        switch (operation) {
        case VEV_REPORT_START:
            return generator.Start(*report);
        case VEV_REPORT_POLL:
            return generator.Poll(*report);
        case VEV_REPORT_CANCEL:
            return generator.Cancel(*report);
        case VEV_REPORT_REMOVE:
            return generator.Remove(*report);
        case VEV_REPORT_SEND_VALUES:
            return generator.SendValues(*report);
        default:
            return VEV_BAD_ARGUMENT;
        }
    });
}

#include "lab/control/lab.h"

#include "lab/shared/control_pipe.h"
#include "lab/shared/frame.h"
#include "platform/base/handle.h"
#include "platform/base/strings.h"

#include <memory>
#include <stdexcept>

namespace lab {
namespace {

base::FileHandle Connect()
{
    // The server takes one caller at a time.
    for (;;) {
        base::FileHandle pipe(
            CreateFileA(kControlPipe, GENERIC_READ | GENERIC_WRITE, 0, nullptr, OPEN_EXISTING, 0, nullptr));
        if (pipe)
            return pipe;
        if (GetLastError() == ERROR_FILE_NOT_FOUND)
            throw std::runtime_error("no lab is running");
        WaitNamedPipeA(kControlPipe, 100);
    }
}

} // namespace

std::string Lab::Send(const std::string& message)
{
    const base::FileHandle pipe = Connect();
    DWORD mode = PIPE_READMODE_MESSAGE;
    DWORD size = 0;
    if (!SetNamedPipeHandleState(pipe.Get(), &mode, nullptr, nullptr) ||
        !WriteFile(pipe.Get(), message.data(), message.size(), &size, nullptr))
        throw std::runtime_error("the lab takes no commands");

    std::string answer;
    for (bool whole = false; !whole;) {
        char piece[1 << 16];
        whole = ReadFile(pipe.Get(), piece, sizeof piece, &size, nullptr);
        if (!whole && GetLastError() != ERROR_MORE_DATA)
            throw std::runtime_error("the lab does not answer");
        answer.append(piece, size);
    }
    if (!answer.starts_with(kCommandDone))
        throw std::runtime_error(base::Format("the lab refuses %s: %s", message.c_str(), answer.c_str() + 1));
    return answer.substr(1);
}

VEV_PORT Lab::PortOf(std::string_view server, uint16_t number) const
{
    return Address{base::ParseUnsigned(Command("server.network", server)).value(), kServerSubnetwork, number}.Record();
}

void Lab::ReplaceNext(Target target, std::string_view hex, Occasion when) const
{
    Order(target, when, "replace", hex);
}

void Lab::ForgeNext(Target target, std::string_view hex, Occasion when) const
{
    Order(target, when, "forge", hex);
}

std::vector<Request> Lab::Requests() const
{
    std::vector<Request> requests;
    const std::string list = Command("requests.list");
    for (const std::string_view line : base::Split(list, '\n')) {
        const auto fields = base::Split(line, '\t');
        const auto number = [&](size_t i) { return static_cast<uint16_t>(base::ParseUnsigned(fields.at(i)).value()); };
        if (!line.empty()) {
            requests.push_back({std::string(fields[0]),
                                number(1),
                                {number(2), number(4)},
                                number(3),
                                number(5),
                                FromHex(fields.at(6))});
        }
    }
    return requests;
}

std::vector<Request> Lab::Requests(Target target) const
{
    std::vector<Request> requests = Requests();
    std::erase_if(requests, [&](const Request& request) { return request.target != target; });
    return requests;
}

} // namespace lab

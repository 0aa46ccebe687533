// usage: labserver NETWORK.json
// Hosts the servers of a network file and keeps the workstation's driver state. Prints "ready" and runs until ended.
#include "lab/shared/udp_socket.h"

#include "lab/server/settings.h"
#include "lab/shared/control_pipe.h"
#include "lab/shared/workstation.h"
#include "platform/base/strings.h"

#include <cstdio>
#include <stdexcept>

namespace lab {
namespace {

// Holds the simulated network and feeds it from two sides: ServeDatagrams passes on the frames
// that arrive by UDP, and ServeCommands runs the commands from the pipe on a thread of its own.
// Both sides take m_lock before they touch the network, because a reset destroys and rebuilds it.
// Frames from the network leave through Transmit, which looks up the receiving port in the
// workstation's state. The pipe exists before main prints "ready", so a caller can wait for that
// word and then connect.
class Host {
public:
    explicit Host(Config file) : m_file(file)
    {
        CreateWorkstation().serverUdpPort = m_udp.Port();
        Reset();
    }

    [[noreturn]] void ServeDatagrams()
    {
        for (;;) {
            // The wait happens outside the lock, or no command could run until a frame came.
            const auto frame = m_udp.Receive(INFINITE);
            const std::scoped_lock lock(m_lock);
            try {
                if (frame)
                    m_network->Deliver(frame->header, frame->data);
            } catch (const std::exception& error) {
                std::fprintf(stderr, "labserver: %s\n", error.what());
                Transmit({FrameType::Failure, kBroken, frame->header.sequence, 0, {}, frame->header.source}, {});
            }
        }
    }

    [[noreturn]] void ServeCommands(HANDLE pipe)
    {
        std::vector<char> message(kLargestControlMessage);
        for (;; DisconnectNamedPipe(pipe)) {
            ConnectNamedPipe(pipe, nullptr);
            // Reading on until the caller has gone keeps the disconnect from discarding its answer.
            for (DWORD size; ReadFile(pipe, message.data(), message.size(), &size, nullptr) && size > 0;) {
                // The last byte is left off: "reset" and a closing null arrive as 6 bytes and give
                // one word of 5. The loop's test for a size above 0 keeps the subtraction from
                // wrapping.
                const auto words = base::Split({message.data(), size - 1}, '\0');
                const std::string answer = RunCommand({words.begin(), words.end()});
                WriteFile(pipe, answer.data(), answer.size(), &size, nullptr);
            }
        }
    }

private:
    /// What a caller gets when a stand-in has a fault of its own.
    static constexpr uint16_t kBroken = 499;

    void Reset()
    {
        // The old network goes first, so it is not there while the workstation's state is reset,
        // and the new one starts from the fresh state.
        m_network.reset();
        ResetWorkstation(m_file);
        m_network.emplace(m_file, std::bind_front(&Host::Transmit, this));
    }

    void Transmit(const FrameHeader& header, std::span<const uint8_t> data)
    {
        const Workstation& workstation = *FindWorkstation();
        // The remainder keeps the index inside the table. A frame for another machine, or for a
        // port without a process, is dropped silently.
        const PortBinding& binding = workstation.ports[header.destination.port % kPortCount];
        if (header.destination.IsSameMachine(workstation.address) && binding.process != 0)
            m_udp.Send(binding.udpPort, header, data);
    }

    std::string RunCommand(const Network::Words& words)
    {
        const std::scoped_lock lock(m_lock);
        try {
            // A reset is handled here because it replaces the network that would otherwise run the
            // command.
            if (words[0] != "reset")
                return kCommandDone + m_network->RunCommand(words);
            Reset();
            return {kCommandDone};
        } catch (const Refusal& refusal) {
            return base::Format("%cstatus %u", kCommandFailed, refusal.status);
        } catch (const std::exception& error) {
            return kCommandFailed + std::string(error.what());
        }
    }

    Config m_file;
    UdpSocket m_udp;
    base::CriticalSection m_lock;
    std::optional<Network> m_network;
};

} // namespace
} // namespace lab

int main(int count, char** arguments)
try {
    if (count != 2)
        throw std::invalid_argument("usage: labserver NETWORK.json");
    lab::Host host(lab::Config::Load(arguments[1]));
    const base::FileHandle pipe(CreateNamedPipeA(lab::kControlPipe, PIPE_ACCESS_DUPLEX,
                                                 PIPE_TYPE_MESSAGE | PIPE_READMODE_MESSAGE, 1, 1 << 16, 1 << 16, 0,
                                                 base::OpenToEveryone()));
    if (!pipe || !base::StartThread([&] { host.ServeCommands(pipe.Get()); }))
        throw std::runtime_error("cannot take commands");
    std::puts("ready");
    // Output to a pipe is buffered, and ServeDatagrams does not return, so without the flush the
    // word could stay unseen.
    std::fflush(stdout);
    host.ServeDatagrams();
} catch (const std::exception& error) {
    std::fprintf(stderr, "labserver: %s\n", error.what());
    return 1;
}

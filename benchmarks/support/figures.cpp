#include "benchmarks/support/figures.h"

#include "platform/base/library.h"
#include "platform/base/process.h"
#include "platform/base/strings.h"

#include <winternl.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <stdexcept>

namespace bench {
namespace {

constexpr char kPeerSwitch[] = "--answer";
constexpr int kAnswerSize = 4;

sockaddr* AsAddress(sockaddr_in& address)
{
    return reinterpret_cast<sockaddr*>(&address);
}

base::SocketHandle OpenLoopbackSocket(sockaddr_in& address)
{
    WSADATA data;
    WSAStartup(MAKEWORD(2, 2), &data);
    base::SocketHandle opened(socket(AF_INET, SOCK_DGRAM, 0));
    address = {AF_INET};
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    int size = sizeof address;
    Check(bind(opened.Get(), AsAddress(address), size) || getsockname(opened.Get(), AsAddress(address), &size), "bind");
    return opened;
}

/// Greets the benchmark's port, and then answers whatever comes.
[[noreturn]] void BePeer(uint16_t port)
{
    sockaddr_in address;
    const base::SocketHandle own = OpenLoopbackSocket(address);
    address.sin_port = htons(port);
    for (std::vector<char> buffer(UINT16_MAX);;) {
        int size = sizeof address;
        sendto(own.Get(), buffer.data(), kAnswerSize, 0, AsAddress(address), size);
        recvfrom(own.Get(), buffer.data(), buffer.size(), 0, AsAddress(address), &size);
    }
}

} // namespace

void Report(const char* name, double value)
{
    std::printf("%s %.4g\n", name, value);
}

void Check(uint32_t status, const char* what)
{
    if (status != 0)
        throw std::runtime_error(base::Format("%s failed with %u", what, status));
}

double Seconds(const std::function<void()>& work)
{
    const auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

double Ratio(const std::function<void()>& work, const std::function<void()>& baseline, int rounds)
{
    work();
    baseline();
    std::vector<double> ratios(rounds);
    for (double& ratio : ratios) {
        const double seconds = Seconds(work);
        ratio = seconds / Seconds(baseline);
    }
    std::ranges::sort(ratios);
    return ratios[ratios.size() / 2];
}

size_t HandleCount()
{
    // Wine answers GetProcessHandleCount with 0.
    std::vector<uint8_t> buffer(4 << 20);
    Check(NtQuerySystemInformation(SystemHandleInformation, buffer.data(), buffer.size(), nullptr), "listing handles");
    const auto& handles = *reinterpret_cast<const SYSTEM_HANDLE_INFORMATION*>(buffer.data());
    return std::ranges::count(std::span(handles.Handle, handles.Count), GetCurrentProcessId(),
                              &SYSTEM_HANDLE_ENTRY::OwnerPid);
}

BareDatagrams::BareDatagrams() : m_buffer(UINT16_MAX)
{
    sockaddr_in own;
    m_socket = OpenLoopbackSocket(own);
    m_peer = base::StartProcess(
        base::Format("%s %s %u", base::QuoteArgument(base::ModulePath()).c_str(), kPeerSwitch, ntohs(own.sin_port)));
    Check(!m_peer, "starting the peer");
    int size = sizeof m_peerAddress;
    recvfrom(m_socket.Get(), m_buffer.data(), m_buffer.size(), 0, AsAddress(m_peerAddress), &size);
}

BareDatagrams::~BareDatagrams()
{
    TerminateProcess(m_peer.Get(), 0);
}

void BareDatagrams::RoundTrip(size_t size)
{
    sendto(m_socket.Get(), m_buffer.data(), size, 0, AsAddress(m_peerAddress), sizeof m_peerAddress);
    Check(recv(m_socket.Get(), m_buffer.data(), m_buffer.size(), 0) != kAnswerSize, "a bare round trip");
}

} // namespace bench

int main(int count, char** arguments)
try {
    if (count == 3 && std::string_view(arguments[1]) == bench::kPeerSwitch)
        bench::BePeer(base::ParseUnsigned(arguments[2]).value());
    const lab::Lab lab;
    lab.LogIn();
    bench::Measure(lab);
    return 0;
} catch (const std::exception& error) {
    std::fprintf(stderr, "%s\n", error.what());
    return 1;
}

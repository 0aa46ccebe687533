#include "lab/shared/udp_socket.h"

#include <cstring>
#include <stdexcept>

namespace lab {
namespace {

sockaddr_in Loopback(uint16_t port)
{
    sockaddr_in address{AF_INET, htons(port)};
    address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
    return address;
}

void SetOption(SOCKET socket, int option, DWORD value)
{
    setsockopt(socket, SOL_SOCKET, option, reinterpret_cast<const char*>(&value), sizeof value);
}

bool IsReadable(SOCKET socket)
{
    fd_set readable{1, {socket}};
    timeval atOnce{};
    return select(0, &readable, nullptr, nullptr, &atOnce) > 0;
}

} // namespace

UdpSocket::UdpSocket()
{
    [[maybe_unused]] static const int started = [] {
        WSADATA data;
        return WSAStartup(MAKEWORD(2, 2), &data);
    }();
    m_socket.Reset(WSASocketA(AF_INET, SOCK_DGRAM, 0, nullptr, 0, WSA_FLAG_OVERLAPPED | WSA_FLAG_NO_HANDLE_INHERIT));
    sockaddr_in address = Loopback(0);
    int size = sizeof address;
    if (!m_socket || bind(Get(), reinterpret_cast<sockaddr*>(&address), size) ||
        getsockname(Get(), reinterpret_cast<sockaddr*>(&address), &size))
        throw std::runtime_error("no UDP socket on the loopback address");
    SetOption(Get(), SO_RCVBUF, 1 << 20);
    m_port = ntohs(address.sin_port);
}

void UdpSocket::Send(uint16_t udpPort, const FrameHeader& header, std::span<const uint8_t> data) const
{
    std::vector<char> packet(sizeof header + data.size());
    std::memcpy(packet.data(), &header, sizeof header);
    std::copy(data.begin(), data.end(), packet.begin() + sizeof header);
    const sockaddr_in address = Loopback(udpPort);
    sendto(Get(), packet.data(), packet.size(), 0, reinterpret_cast<const sockaddr*>(&address), sizeof address);
}

std::optional<Frame> UdpSocket::Receive(DWORD milliseconds)
{
    // Setting the time-out costs as much as a receive, and most waits are as long as the one before.
    if (milliseconds != 0 && std::exchange(m_timeout, milliseconds) != milliseconds)
        SetOption(Get(), SO_RCVTIMEO, milliseconds == INFINITE ? 0 : milliseconds);

    while (milliseconds != 0 || IsReadable(Get())) {
        char packet[sizeof(FrameHeader) + kLargestDatagram];
        sockaddr_in sender{};
        int senderSize = sizeof sender;
        const int size = recvfrom(Get(), packet, sizeof packet, 0, reinterpret_cast<sockaddr*>(&sender), &senderSize);
        if (size == SOCKET_ERROR && WSAGetLastError() != WSAECONNRESET)
            break;
        if (size >= static_cast<int>(sizeof(FrameHeader))) {
            Frame frame{.data = {packet + sizeof(FrameHeader), packet + size}, .udpSender = ntohs(sender.sin_port)};
            std::memcpy(&frame.header, packet, sizeof frame.header);
            return frame;
        }
    }
    return std::nullopt;
}

} // namespace lab

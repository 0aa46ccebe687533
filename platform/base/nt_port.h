// The local ports of Windows NT: their messages, and the shapes of the calls that are bound through the seam.
#pragma once

#include "platform/base/nt_device.h"

namespace base {

constexpr NTSTATUS kNtInvalidParameter = 0xC000000D;
constexpr NTSTATUS kNtNoMemory = 0xC0000017;
constexpr NTSTATUS kNtMessageTooLong = 0xC000002F;
constexpr NTSTATUS kNtNameNotFound = 0xC0000034;
constexpr NTSTATUS kNtNameCollision = 0xC0000035;
constexpr NTSTATUS kNtPortDisconnected = 0xC0000037;
constexpr NTSTATUS kNtConnectionRefused = 0xC0000041;
constexpr NTSTATUS kNtInvalidPort = 0xC0000042;

/// The system fills this in as it carries a message.
enum class PortMessageType : uint16_t {
    New = 0,
    Request = 1,
    Reply = 2,
    Datagram = 3,
    PortClosed = 5,
    ClientDied = 6,
    ConnectionRequest = 10,
};

struct PortMessage {
    static constexpr size_t kHeaderSize = 24;

    uint16_t dataLength = 0;
    uint16_t totalLength = kHeaderSize;
    PortMessageType type = PortMessageType::New;
    uint16_t dataInfoOffset = 0;
    uint32_t processId = 0;
    uint32_t threadId = 0;
    uint32_t messageId = 0;
    uint32_t viewSize = 0;
    uint8_t data[256] = {};
};
static_assert(offsetof(PortMessage, data) == PortMessage::kHeaderSize);

using NtCreatePortCall = NTSTATUS NTAPI(HANDLE* port, OBJECT_ATTRIBUTES* attributes, ULONG maxConnectionData,
                                        ULONG maxMessage, ULONG poolSize);
using NtConnectPortCall = NTSTATUS NTAPI(HANDLE* port, UNICODE_STRING* name, SECURITY_QUALITY_OF_SERVICE* quality,
                                         void* clientView, void* serverView, ULONG* maxMessage, void* connectionData,
                                         ULONG* connectionDataLength);
using NtAcceptConnectPortCall = NTSTATUS NTAPI(HANDLE* port, void* context, PortMessage* request, BOOLEAN accept,
                                               void* serverView, void* clientView);
using NtCompleteConnectPortCall = NTSTATUS NTAPI(HANDLE port);
using NtReplyWaitReceivePortCall = NTSTATUS NTAPI(HANDLE port, void** context, PortMessage* reply,
                                                  PortMessage* received);
using NtRequestWaitReplyPortCall = NTSTATUS NTAPI(HANDLE port, PortMessage* request, PortMessage* reply);
/// NtRequestPort and NtReplyPort.
using NtSendPortCall = NTSTATUS NTAPI(HANDLE port, PortMessage* message);

} // namespace base

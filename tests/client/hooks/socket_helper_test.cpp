/*
 * Calls the WSH functions that Windows Sockets uses to learn about a transport, and checks both
 * their answers and the requests they send to the driver. Open creates the context that Set and
 * the later calls in a test work on, so it has to come first. An option set with a device handle
 * goes to the driver, while one set without a handle is only kept in the context. The driver's
 * requests are read back from the lab's record of host calls.
 */
#include "client/hooks/socket_helper/interface.h"

#include "client/hooks/transport_device.h"
#include "lab/shared/host_calls.h"
#include "platform/base/nt_device.h"
#include "tests/support/fenced.h"
#include "tests/support/lab_test.h"

#include <nspapi.h>

namespace test {
namespace {

using namespace socket_helper;
using testing::ElementsAre;

class SocketHelper : public LabTest {
protected:
    SocketHelper() { base::OpenDevice(VEV_TRANSPORT_DEVICE, device); }

    /// Returns the protocol, or the error.
    int Open(int type, int protocol)
    {
        // The family is 21, which is the 15 00 at the start of the addresses below.
        int family = 21;
        UNICODE_STRING name;
        DWORD events;
        if (const int error = WSHOpenSocket(&family, &type, &protocol, &name, &context, &events))
            return error;
        // Length counts bytes, so it is halved to get characters.
        EXPECT_EQ(std::wstring(name.Buffer, name.Length / 2), L"\\Device\\Vev");
        EXPECT_EQ(events, 0x181u);
        return protocol;
    }
    int Set(int option, int value, HANDLE address, int length = 4)
    {
        return WSHSetSocketInformation(context, 0, address, nullptr, SOL_SOCKET, option,
                                       reinterpret_cast<char*>(&value), length);
    }
    // Needs at least one recorded request, because back() on an empty list is undefined.
    static std::string LastRequest()
    {
        constexpr std::string_view kPrefix = "driver transport ";
        return lab::HostCalls(kPrefix).back().substr(kPrefix.size());
    }

    base::NtHandle device;
    void* context = nullptr;
};

TEST_F(SocketHelper, OpensTheSocketsOfItsTableAndTellsTheDriverOfTheirBinding)
{
    // A protocol of 0 asks for the default of the type: 1 for type 2, and 3 for types 1 and 5.
    for (const auto& [type, given, chosen] : {std::array{2, 2, 2}, {2, 0, 1}, {1, 0, 3}, {5, 0, 3}}) {
        ASSERT_EQ(Open(type, given), chosen);
        EXPECT_EQ(WSHNotify(context, 0, device.Get(), nullptr, kNotifyBind), 0);
        // Ends this context before the next Open overwrites the pointer to it.
        EXPECT_EQ(WSHNotify(context, 0, nullptr, nullptr, kNotifyClose), 0);
    }
    // Four binds make three requests, so one of these sockets needs none, and closing adds none
    // either.
    EXPECT_THAT(lab::HostCalls("driver transport"),
                ElementsAre("driver transport kind 1 value 1", "driver transport kind 1 value 0",
                            "driver transport kind 2 value 1"));
    EXPECT_EQ(Open(2, 3), WSAEINVAL);
}

TEST_F(SocketHelper, TimeOutsTravelInTicksAndSurviveInACopyOfTheContext)
{
    Open(1, 0);
    // A tick is 200 ms and parts are rounded up: 1000 gives 5 and 1001 gives 6. Zero becomes -1
    // and negative values pass unchanged. With INT_MAX, adding 199 before dividing would overflow.
    for (const auto& [milliseconds, ticks] : {std::array{1000, 5}, {1001, 6}, {0, -1}, {-7, -7}, {INT_MAX, 10737419}}) {
        EXPECT_EQ(Set(SO_SNDTIMEO, milliseconds, device.Get()), 0);
        EXPECT_EQ(LastRequest(), "kind 3 value " + std::to_string(ticks));
    }
    EXPECT_EQ(Set(SO_RCVTIMEO, 1234, nullptr), 0);
    // The refused call must not disturb the 1234 just stored, which is read back at the end.
    EXPECT_EQ(Set(SO_RCVTIMEO, 1, nullptr, 3), WSAEFAULT);
    EXPECT_EQ(Set(SO_LINGER, 1, nullptr), WSAENOPROTOOPT);
    lab.SetDriversRunning(false);
    EXPECT_EQ(Set(SO_SNDTIMEO, 1, device.Get()), WSAENOBUFS);

    const FencedBytes bytes(40);
    int length = 39, timeout = 0;
    EXPECT_EQ(WSHGetSocketInformation(context, 0, nullptr, nullptr, kInternalLevel, 1, bytes.Get(), &length),
              WSAEFAULT);
    ASSERT_EQ(WSHGetSocketInformation(context, 0, nullptr, nullptr, kInternalLevel, 1, bytes.Get(), &++length), 0);
    EXPECT_EQ(lab::Bytes(bytes.Get(), bytes.Get() + 40),
              FromHex("15000000 01000000 03000000 00200000 01000000 00000000 01000000 D2040000 0100000000000000"));
    // Without a context the call builds a new one from the bytes and writes its pointer over the
    // start of the same buffer, where the next call picks it up.
    ASSERT_EQ(WSHSetSocketInformation(nullptr, 0, nullptr, nullptr, kInternalLevel, 1, bytes.Get(), length), 0);
    length = sizeof timeout;
    WSHGetSocketInformation(*bytes.Get<void*>(), 0, nullptr, nullptr, SOL_SOCKET, SO_RCVTIMEO,
                            reinterpret_cast<char*>(&timeout), &length);
    EXPECT_EQ(timeout, 1234);
}

TEST_F(SocketHelper, DescribesTheTransportAndItsAddresses)
{
    EXPECT_EQ(WSHGetWinsockMapping(FencedBytes(91).Get(), 91), 92u);
    const FencedBytes protocol(72);
    DWORD size = 71;
    // Must raise `size` from 71 to 72 for the second call to succeed.
    EXPECT_EQ(WSHEnumProtocols(nullptr, nullptr, protocol.Get(), &size), -1);
    ASSERT_EQ(WSHEnumProtocols(nullptr, nullptr, protocol.Get(), &size), 1);
    EXPECT_STREQ(protocol.Get<PROTOCOL_INFOW>()->lpProtocol, L"VEV");

    // Kinds left out of a case are zero, which is also what `info` starts with, so a failed call
    // must leave it untouched.
    const struct {
        const char* address;
        int error;
        AddressKind kind, endpoint;
    } kCases[] = {
        {"1500 FFFFFFFF FFFF 0000 00 0102030405", 0, AddressKind::Wildcard, AddressKind::Wildcard},
        {"1500 FFFFFFFF FFFF 0700 00 0102030405", 0, AddressKind::Broadcast},
        {"1500 FFFFFFFF 0100 0700 00 0102030405", 0},
        {"0200 00000000 0000 0000 00 0000000000", WSAEAFNOSUPPORT},
        {"1500 00000000 0000 0000 00 00000000", WSAEFAULT},
        {"15", WSAEFAULT},
    };
    for (const auto& [hex, error, kind, endpoint] : kCases) {
        const lab::Bytes given = FromHex(hex);
        const FencedBytes address(given.size());
        std::ranges::copy(given, address.Get());
        AddressInfo info{};
        EXPECT_EQ(WSHGetSockaddrType(address.Get(), given.size(), &info), error) << hex;
        // Success clears the tail of the caller's address, here the final 05. `error ||` keeps
        // byte 15 from being read in the shorter addresses.
        EXPECT_TRUE(info.address == kind && info.endpoint == endpoint && (error || address.Get()[15] == 0)) << hex;
    }

    const FencedBytes wildcard(16);
    int length = 16;
    ASSERT_EQ(WSHGetWildcardSockaddr(nullptr, wildcard.Get(), &length), 0);
    EXPECT_EQ(lab::Bytes(wildcard.Get(), wildcard.Get() + 16), FromHex("1500 0000000000000000000000000000"));
}

} // namespace
} // namespace test

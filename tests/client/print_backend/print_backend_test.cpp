#include "orvex/print_backend.h"
#include "platform/base/strings.h"
#include "platform/base/sync.h"
#include "tests/support/fenced.h"

#include <gmock/gmock.h>

namespace test {
namespace {

using testing::ElementsAre;

constexpr uint32_t kLpt2 = 1;

std::string TextOf(uint32_t port, uint32_t function)
{
    const Fenced<char> text(function == VEV_PSB_GET_FORM ? VEV_PSB_FORM_SIZE : VEV_PSB_TEXT_SIZE);
    EXPECT_EQ(PsbPsFunction(port, function, text), 0);
    return text.Get();
}

std::string DeviceTarget(const char* name)
{
    char target[MAX_PATH] = {};
    QueryDosDeviceA(name, target, sizeof target);
    return target;
}

constexpr char kPipe[] = "\\Device\\NamedPipe\\VEV_LPT";

/// As a capture leaves it when everything that knew of it was killed.
const BOOL kLeftOver = DefineDosDeviceA(DDD_RAW_TARGET_PATH, "LPT3", "\\Device\\NamedPipe\\VEV_LPT3");

base::KernelHandle RedirectorEventOf(uint32_t port)
{
    return base::KernelHandle(CreateEventA(nullptr, FALSE, FALSE, base::Format("VevPopprint_LPT%u", port + 1).c_str()));
}

TEST(PrintBackEnd, NumbersHaveTheirDefaultsAndAreCutAsTheyAreStored)
{
    const struct {
        uint32_t get, set;
        int32_t initial, given, stored;
    } kCases[] = {
        {527, 531, 10, -1, 65535}, {532, 533, 0, 0x10001, 1}, {549, 560, 1, 0x10002, 0x10002},
        {547, 558, 3, 0x10004, 4}, {546, 557, -1, 1441, 1},   {546, 557, -1, 0xFFFF, -1},
        {564, 563, 0, 0x10005, 5},
    };
    uint32_t port = 100;
    for (auto [get, set, initial, given, stored] : kCases) {
        int32_t value = 0;
        PsbPsFunction(++port, get, &value);
        EXPECT_EQ(value, initial) << get;
        PsbPsFunction(port, set, &given);
        PsbPsFunction(port, get, &value);
        EXPECT_EQ(value, stored) << set;
    }

    int32_t never = 0;
    EXPECT_EQ(PsbGetTimeout(255), 10);
    PsbPsFunction(255, VEV_PSB_SET_TIMEOUT, &never);
    EXPECT_EQ(PsbGetTimeout(255), -1);
    PsbSetCounter(255, 1);
    EXPECT_THAT((std::array{PsbCountDown(255), PsbCountDown(255), PsbCountDown(255)}), ElementsAre(1, 0, 0));
}

TEST(PrintBackEnd, ATextThatDoesNotFitIsIgnored)
{
    std::string form(32, 'f'), banner(63, 'b');
    PsbPsFunction(9, VEV_PSB_SET_FORM, form.data());
    PsbPsFunction(9, VEV_PSB_SET_BANNER, banner.data());
    EXPECT_EQ(TextOf(9, VEV_PSB_GET_FORM), "Standard");
    EXPECT_EQ(TextOf(9, VEV_PSB_GET_BANNER), banner);
    EXPECT_EQ(TextOf(8, VEV_PSB_GET_BANNER), "(input)");
    EXPECT_EQ(TextOf(9, 599), "");

    PsbSetEnv(VEV_PSB_ENV_BANNER, "Report");
    PsbSetEnv(VEV_PSB_ENV_BANNER, std::string(64, 'x').c_str());
    PsbSetEnv(3, "Other");
    char text[VEV_PSB_TEXT_SIZE] = "untouched";
    PsbGetEnv(3, text);
    EXPECT_STREQ(text, "untouched");

    // As another process sees it.
    const base::KernelHandle mapping(OpenFileMappingA(FILE_MAP_READ, FALSE, "VevPSBACKEND"));
    const base::MappedView view(MapViewOfFile(mapping.Get(), FILE_MAP_READ, 0, 0, 69760));
    ASSERT_TRUE(view);
    EXPECT_STREQ(static_cast<char*>(view.Get()) + 69696, "Report");
    EXPECT_EQ(static_cast<char*>(view.Get()) + 9 * 272 + 84, banner);
}

TEST(PrintBackEnd, WhatIsWrittenToACapturedPortArrivesInTheRedirectorsPipe)
{
    const auto wake = RedirectorEventOf(kLpt2);
    const base::FileHandle pipe(
        CreateNamedPipeA("\\\\.\\pipe\\VEV_LPT2", PIPE_ACCESS_INBOUND, PIPE_TYPE_BYTE, 1, 0, 256, 0, nullptr));
    ASSERT_EQ(PsbConnectQueue(kLpt2, "Laser@Sales@Acme"), 0);
    EXPECT_EQ(WaitForSingleObject(wake.Get(), 0), WAIT_OBJECT_0);
    EXPECT_THAT((std::array{PsbGetSignal(kLpt2), PsbGetSignal(kLpt2)}), ElementsAre(VEV_PSB_SIGNAL_START, 0));

    char text[VEV_PSB_TEXT_SIZE] = {};
    DWORD count = 0;
    const base::FileHandle port(CreateFileA("LPT2", GENERIC_WRITE, 0, nullptr, OPEN_EXISTING, 0, nullptr));
    ASSERT_TRUE(WriteFile(port.Get(), "page", 4, &count, nullptr));
    ASSERT_TRUE(ReadFile(pipe.Get(), text, sizeof text, &count, nullptr));
    EXPECT_STREQ(text, "page");

    uint32_t captured[2] = {9, 9};
    PsbPsFunction(200, VEV_PSB_GET_CAPTURED, captured);
    EXPECT_THAT(captured, ElementsAre(0, 2));
    EXPECT_EQ(PsbGetQueue(kLpt2, text), 1);
    EXPECT_STREQ(text, "Laser@Sales@Acme");

    EXPECT_EQ(PsbSetSignal(VEV_PSB_SIGNAL_JOB, kLpt2), 0) << "nobody serves it yet";
    PsbSetState(kLpt2, VEV_PSB_STATE_SERVING, 1);
    EXPECT_EQ(PsbSetSignal(VEV_PSB_SIGNAL_JOB, kLpt2), 1);
    EXPECT_EQ(PsbGetSignal(kLpt2), uint32_t{VEV_PSB_SIGNAL_JOB});

    EXPECT_EQ(PsbDisconnectQueue(kLpt2), 0);
    EXPECT_EQ(PsbGetSignal(kLpt2), uint32_t{VEV_PSB_SIGNAL_STOP});
    EXPECT_EQ(PsbGetQueue(kLpt2, text), 0);
    EXPECT_EQ(TextOf(kLpt2, VEV_PSB_GET_PRINTER), "");
    EXPECT_THAT(DeviceTarget("LPT2"), testing::Not(testing::HasSubstr("VEV_")));
}

TEST(PrintBackEnd, WithoutARedirectorAPortStaysAsItIs)
{
    const std::string before = DeviceTarget("LPT1");
    EXPECT_EQ(PsbConnectQueue(0, "Laser@Sales@Acme"), 4010);
    EXPECT_EQ(DeviceTarget("LPT1"), before);
    EXPECT_EQ(PsbGetQueue(0, nullptr), 0);
    EXPECT_EQ(PsbGetSignal(0), 0u) << "a redirector that starts later must not find the signal";
    EXPECT_TRUE(kLeftOver);
    EXPECT_THAT(DeviceTarget("LPT3"), testing::Not(testing::HasSubstr(kPipe)));
}

TEST(PrintBackEnd, APortWhoseRedirectorWasKilledIsGivenBackAtOnce)
{
    const auto capture = [] {
        const auto wake = RedirectorEventOf(0);
        PsbSetState(0, VEV_PSB_STATE_BUSY, 0);
        PsbGetSignal(0);
        ASSERT_EQ(PsbConnectQueue(0, "Laser@Sales@Acme"), 0);
        EXPECT_THAT(DeviceTarget("LPT1"), testing::HasSubstr(kPipe));
        // It dies while it deals with a signal.
        PsbSetState(0, VEV_PSB_STATE_SERVING, 1);
        PsbSetState(0, VEV_PSB_STATE_BUSY, 1);
    };
    capture();
    const ULONGLONG start = GetTickCount64();
    EXPECT_EQ(PsbDisconnectQueue(0), 0);
    EXPECT_EQ(PsbSetSignal(VEV_PSB_SIGNAL_NONE, 0), 0);
    EXPECT_LT(GetTickCount64() - start, 2000u);
    EXPECT_THAT(DeviceTarget("LPT1"), testing::Not(testing::HasSubstr(kPipe)));

    capture();
    EXPECT_EQ(PsbConnectQueue(0, "Labels@Support@Acme"), 4010);
    EXPECT_THAT(DeviceTarget("LPT1"), testing::Not(testing::HasSubstr(kPipe)));
}

TEST(PrintBackEnd, PortsBeyondTheBlockAreRefused)
{
    EXPECT_EQ(PsbConnectQueue(256, "Laser"), 4001);
    EXPECT_EQ(PsbDisconnectQueue(256), 4001);
    EXPECT_EQ(PsbPsFunction(256, VEV_PSB_GET_FORM, nullptr), 4001);
    EXPECT_EQ(PsbSetSignal(VEV_PSB_SIGNAL_JOB, 256), 1);
    EXPECT_EQ(PsbGetTimeout(256), 0);
    EXPECT_EQ(PsbPsFunction(3, VEV_PSB_START_CAPTURE, nullptr), 0);
    EXPECT_EQ(PsbGetQueue(3, nullptr), 0) << "only LPT1 to LPT3 are captured that way";
}

} // namespace
} // namespace test

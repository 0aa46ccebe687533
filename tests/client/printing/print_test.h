// What the tests of printing look at: the lab's queue, and the notices that reach the user.
#pragma once

#include "orvex/messages.h"
#include "orvex/print.h"
#include "platform/base/sync.h"
#include "tests/support/background.h"
#include "tests/support/lab_test.h"

namespace test {

constexpr char kLaser[] = "Laser@Sales@Acme";

constexpr lab::Target kCreateJob{5007, 187};
constexpr lab::Target kCancel{5007, 188};
constexpr lab::Target kSpool{5007, 189};

/// Every byte value, in an order that shows a piece which is lost or repeated.
inline std::string Sample(size_t size)
{
    std::string bytes(size, '\0');
    for (size_t i = 0; i < size; ++i)
        bytes[i] = static_cast<char>(i + i / 251);
    return bytes;
}

class PrintTest : public AdminTest {
protected:
    PrintTest()
    {
        if (static bool listens; !std::exchange(listens, true))
            VevRegisterPopMsgHandler("printing", Receive);
        Await("the receiver to be heard", [] { return VevSendLocalMsg("hello"), LastNotice() == "hello"; });
    }

    static std::string LastNotice()
    {
        const std::scoped_lock lock(s_lock);
        return s_notice;
    }
    static void AwaitNotice(const std::string& text)
    {
        Await('"' + text + '"', [&] { return LastNotice() == text; });
    }
    static void AwaitQueued(int job) { AwaitNotice("Job " + std::to_string(job) + " is queued on " + kLaser + '.'); }

    std::string DataOf(uint32_t job) const { return lab.Command("print.data", kLaser, job); }
    std::string Spooling() const { return lab.Command("print.spooling", kLaser); }

    /// Its number is 0 when there is no such job.
    static VEV_PRINT_JOB_INFO InfoOf(uint32_t job)
    {
        VEV_PRINT_SESS session;
        VEV_PRINT_JOB_INFO info{};
        EXPECT_EQ(VevStartPrintSession(kLaser, &session), 0);
        VevGetPrintJobInfo(&session, job, &info);
        return info;
    }

private:
    static uint32_t WINAPI Receive(VEV_NETMSG_BODY* message)
    {
        const std::scoped_lock lock(s_lock);
        s_notice = message->text;
        return 0;
    }

    static inline base::CriticalSection s_lock;
    static inline std::string s_notice;
};

} // namespace test

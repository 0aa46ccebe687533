#include "orvex/messages.h"
#include "platform/base/handle.h"
#include "platform/base/strings.h"
#include "tests/support/wait.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

int WINAPI PassLocalMessageOn(void* data)
{
    VEV_NETMSG message{VEV_NETMSG_MESSAGE};
    base::CopyText(message.body.text, static_cast<VEV_WS_REQUEST*>(data)->message.text);
    SendPopmsg(&message);
    return TRUE;
}

/// A top-level window, and the workstation service's two ports unless the service itself has them open.
class Receivers : public testing::Test {
protected:
    Receivers()
    {
        if (StartIpServer(VEV_WS_PORT_NAME, &m_requests, 1, PassLocalMessageOn) == 0)
            StartPopmsgServer();
    }

    ~Receivers() override
    {
        StopPopmsgServer();
        StopIpServer(&m_requests);
    }

    /// Reads the window's next announcements, only now looking at the messages that they point to.
    std::vector<std::string> Take(size_t count) const
    {
        const UINT update = RegisterWindowMessageA(OXM_POPMSG_UPDATE);
        std::vector<std::string> announcements;
        test::Eventually([&] {
            if (MSG posted; PeekMessageA(&posted, m_window.Get(), update, update, PM_REMOVE))
                announcements.push_back(Describe(posted));
            return announcements.size() == count;
        });
        return announcements;
    }

private:
    static std::string Describe(const MSG& posted)
    {
        if (posted.wParam == VEV_POPMSG_ARRIVED)
            return reinterpret_cast<const VEV_NETMSG_BODY*>(posted.lParam)->text;
        return posted.wParam == VEV_POPMSG_ENDED ? "ended" : base::Format("failed with %ld", posted.lParam);
    }

    VEV_IP_SERVER m_requests{};
    base::Handle<HWND, DestroyWindow> m_window{
        CreateWindowA("STATIC", "", WS_OVERLAPPED, 0, 0, 0, 0, nullptr, nullptr, nullptr, nullptr)};
};

TEST_F(Receivers, AnnounceEveryMessageOfAQuickRunUntilTheyAreUnregistered)
{
    // The refusal of one of the two also shows that the other is listening.
    ASSERT_EQ(VevRegisterPopMsgHandler(nullptr, nullptr), 0u);
    ASSERT_EQ(VevRegisterPopMsgHandler(VEV_NETMSG_DEFAULT_RECEIVER, nullptr), 0u);
    ASSERT_THAT(Take(1), ElementsAre("failed with 2"));

    VevSendLocalMsg("one");
    VevSendLocalMsg("two");
    EXPECT_THAT(Take(2), ElementsAre("one", "two"));

    VevUnregisterPopMsgHandler(nullptr);
    EXPECT_THAT(Take(1), ElementsAre("ended"));
}

TEST_F(Receivers, EndWhenUnregisteredBeforeTheyHaveConnected)
{
    for (int round = 0; round < 5; ++round) {
        ASSERT_EQ(VevRegisterPopMsgHandler("BRIEF", nullptr), 0u);
        VevUnregisterPopMsgHandler("BRIEF");
        ASSERT_THAT(Take(1), ElementsAre("ended"));
    }
}

} // namespace

// usage: popmsg [/CANCEL]
//
// Pops up the network messages that arrive, one at a time, until it is cancelled or the workstation service stops.
#include "client/programs/common/message_queue.h"
#include "client/programs/common/program.h"
#include "client/programs/common/receiving.h"
#include "client/programs/common/switches.h"
#include "client/programs/popmsg/popup.h"
#include "client/shared/login_state.h"
#include "orvex/messages.h"
#include "platform/base/guarded.h"
#include "platform/base/immortal.h"

#include <algorithm>

namespace popmsg {
namespace {

constexpr int kNoResources = -1;
constexpr size_t kMostWaiting = 32;
constexpr size_t kGreetingStackSize = 2048;

/// The messages that wait for their box, and the thread that shows them.
class PopupThread {
public:
    void Add(const VEV_NETMSG_BODY& message)
    {
        m_waiting.Put({message, client::LoggedInUser()});
        // Not before: a second POPMSG, which gets no messages, must not wait on the event that it shares with the
        // first.
        if (!m_thread)
            m_thread = base::StartThread([this] { ShowMessages(); });
        if (!(message.flags & kWaitSilentlyFlag))
            SetEvent(m_wakeUp.Get());
    }

private:
    void ShowMessages()
    {
        while (WaitForSingleObject(m_wakeUp.Get(), INFINITE) == WAIT_OBJECT_0) {
            while (const auto arrival = m_waiting.Take())
                PopUp(*arrival);
        }
    }

    programs::MessageQueue<Arrival> m_waiting{kMostWaiting};
    const base::KernelHandle m_wakeUp{CreateEventA(nullptr, FALSE, FALSE, "VevPutupMessage")};
    base::KernelHandle m_thread;
};

uint32_t WINAPI Receive(VEV_NETMSG_BODY* message)
{
    if (message->flags & kQuitFlag)
        ExitProcess(0);
    base::Guarded([&] {
        static base::Immortal<PopupThread> popups;
        popups->Add(*message);
    });
    return 0;
}

int Run()
{
    if (std::ranges::count(programs::SwitchesIn(GetCommandLineA()), "CANCEL")) {
        VevUnregisterPopMsgHandler(nullptr);
        return 0;
    }
    programs::ReceiveMessages(VEV_NETMSG_DEFAULT_RECEIVER, Receive);
    // A box may be open, so the resources must stay to the end.
    ExitProcess(0);
}

} // namespace
} // namespace popmsg

int WINAPI WinMain(HINSTANCE, HINSTANCE, char*, int)
{
    using namespace popmsg;
    base::StartThread(GreetRedirector, 0, kGreetingStackSize);
    return programs::RunProgram("POPMSGRES.DLL", Run, kNoResources);
}

// The fixture of the tests that run messages, SENDMSG and POPMSG.
#pragma once

#include "client/programs/messages/resources/resource_ids.h"
#include "orvex/messages.h"
#include "platform/base/wide_strings.h"
#include "tests/client/programs/program_test.h"

namespace test {

class MessagingTest : public BothClients {
protected:
    MessagingTest() { lab.LogIn(); }
    ~MessagingTest() override { WritePrivateProfileStringA("messages", nullptr, nullptr, "ORVEX.INI"); }

    static void Deliver(const std::string& text, uint8_t flags = 0) { VevSendLocalMsgEx(text.c_str(), flags); }

    /// The window of messages, once it receives, with an empty list.
    static Window AwaitMessages()
    {
        const Window window = Window::Await("ORVEX Messages");
        Await("messages to receive", [&] {
            Deliver("probe");
            return !window.Lines(IDC_MESSAGES).empty();
        });
        Deliver("last probe");
        AwaitLine(window, "last probe");
        window.Command(ID_SELECT_ALL);
        window.Command(ID_DELETE);
        return window;
    }

    static void AwaitLine(const Window& window, const std::string& last)
    {
        Await(last, [&] {
            // Only the last line: the others may move meanwhile.
            const HWND list = window.Item(IDC_MESSAGES).Handle();
            wchar_t line[sizeof VEV_NETMSG_BODY::text] = L"";
            SendMessageW(list, LB_GETTEXT, SendMessageA(list, LB_GETCOUNT, 0, 0) - 1, reinterpret_cast<LPARAM>(line));
            return base::Narrow(line) == last;
        });
    }
};

} // namespace test

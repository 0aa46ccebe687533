#pragma once

#include "client/programs/common/message_queue.h"
#include "client/programs/messages/message_list.h"

#include <atomic>

namespace messages {

/// The program's one window: the count line above the list.
class MainWindow {
public:
    static constexpr char kClass[] = "MessagesWndClass";

    static bool Register();
    bool Create();
    HWND Window() const { return m_window; }

    /// These two are for the thread that receives, and do not wait for the window.
    void Deliver(const VEV_NETMSG_BODY& message);
    void ReportEnd(uint32_t error);

private:
    static LRESULT CALLBACK Procedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam);
    std::optional<LRESULT> OnMessage(UINT message, WPARAM wParam, LPARAM lParam);
    bool OnCreate();
    void OnSize(WPARAM kind, int width, int height);
    void OnMenuOpening(HMENU menu) const;
    void OnMenuIdle();
    void OnCommand(int id, int notification);
    void OnArrival();

    RECT DefaultPosition() const;
    void RememberPosition();
    void ShowIcon(const char* name) const;
    void ShowCount() const;
    bool CopySelection() const;
    void DeleteSelection();
    void StartSender() const;
    void ShowHelp(UINT command, DWORD topic = 0) const;

    std::atomic<HWND> m_window = nullptr;
    HWND m_count = nullptr;
    MessageList m_list;
    programs::MessageQueue<VEV_NETMSG_BODY> m_arrivals{MessageList::kCapacity};
    std::atomic<uint32_t> m_receiverError = 0;
    /// Of the font: an average character's width and a line's height.
    SIZE m_unit{};
    RECT m_position{};
    bool m_localSound = false;
    bool m_dropMenuCommand = false;
};

} // namespace messages

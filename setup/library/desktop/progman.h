// A DDE conversation with Program Manager, or with the shell that answers in its place.
#pragma once

#include <windows.h>

#include <ddeml.h>

#include <optional>
#include <string>

namespace setup {

/// Without a partner its commands do nothing.
class Progman {
public:
    Progman() { ProgmanConnect(); }
    Progman(const Progman&) = delete;
    Progman& operator=(const Progman&) = delete;
    ~Progman() { ProgmanDisconnect(); }

    explicit operator bool() const { return m_conversation != nullptr; }

    /// Program Manager acknowledges a command before it has finished with it, so each is followed by a pause.
    void ProgmanExecute(const std::string& command, int pauseSeconds) const;
    /// A group's line, and a line for each of its items.
    std::optional<std::string> ProgmanRequest(const std::string& group) const;

private:
    void ProgmanConnect();
    void ProgmanDisconnect();

    DWORD m_instance = 0;
    HCONV m_conversation = nullptr;
};

} // namespace setup

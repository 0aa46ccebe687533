// The login prompt of a text console.

#include "lib/api/login/login_procedures.h"
#include "orvex/workstation.h"
#include "platform/base/memory.h"

#include <conio.h>

#include <algorithm>
#include <cstdio>

namespace {

enum Key {
    kExtended = 0,
    kBackspace = 8,
    kControlU = 21,
    kEscape = 27,
    kLastPrintable = 127,
    kOtherExtended = 0xE0,
    kNoMoreInput = 255,
};
/// The second code of an extended key.
constexpr int kF10 = 68;

enum class Echo {
    Off,
    On,
};

void Print(std::string_view text)
{
    std::fwrite(text.data(), 1, text.size(), stdout);
    std::fflush(stdout);
}

class LineReader {
public:
    LineReader(std::span<char> buffer, Echo echo) : m_buffer(buffer), m_echo(echo) {}

    void Read(std::string_view prompt)
    {
        Print(prompt);
        while (Take(_getch())) {
        }
        std::ranges::fill(m_buffer.subspan(m_length), '\0');
        Print("\n");
    }

private:
    /// False when the key ends the line.
    bool Take(int key)
    {
        switch (key) {
        case '\r':
        case '\n':
            return false;
        case kExtended:
        case kOtherExtended:
            if (_getch() == kF10 && key == kExtended)
                return false;
            RingBell();
            return true;
        case kBackspace:
            DropLast();
            return true;
        case kControlU:
        case kEscape:
            m_length = 0;
            return false;
        case kNoMoreInput:
        case EOF:
            RingBell();
            return false;
        default:
            Store(key);
            return true;
        }
    }

    void Store(int key)
    {
        if (key < ' ' || key > kLastPrintable || m_length + 1 == m_buffer.size())
            return RingBell();
        m_buffer[m_length] = static_cast<char>(key);
        Show({&m_buffer[m_length++], 1});
    }

    void DropLast()
    {
        if (m_length == 0)
            return;
        --m_length;
        Show("\b \b");
    }

    void Show(std::string_view text) const
    {
        if (m_echo == Echo::On)
            Print(text);
    }

    static void RingBell() { Print("\a"); }

    std::span<char> m_buffer;
    Echo m_echo;
    size_t m_length = 0;
};

} // namespace

VEV_STATUS WINAPI VevLoginDialog()
{
    VEV_NONCE nonce;
    if (VevGetNonce(&nonce) == VEV_OK)
        return VEV_ALREADY_LOGGED_IN;

    api::Name name;
    api::Password password;
    const base::WipeOnExit wipe(password);
    LineReader(name.Buffer(), Echo::On).Read("Dirvale Name: ");
    LineReader(password.Buffer(), Echo::Off).Read("Dirvale Password: ");

    uint16_t passwordState;
    if (const Status status = VevPcLogin(name.data(), password.c_str(), &passwordState, nullptr))
        return status;
    return VevGetNonce(&nonce);
}

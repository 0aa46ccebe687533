// A password, in the two forms in which it is passed on. Both are wiped when they go.
#pragma once

#include "orvex/directory_records.h"
#include "platform/base/memory.h"

#include <windows.h>

#include <cwchar>

namespace password {

class Secret {
public:
    /// As many as the login takes.
    static constexpr size_t kMaxLength = VEV_PASSWORD_SIZE - 1;

    Secret() = default;
    Secret(const Secret&) = delete;
    Secret& operator=(const Secret&) = delete;
    ~Secret()
    {
        base::Wipe(m_wide, sizeof m_wide);
        base::Wipe(m_ansi, sizeof m_ansi);
    }

    void ReadFrom(HWND edit)
    {
        GetWindowTextW(edit, m_wide, kMaxLength + 1);
        GetWindowTextA(edit, m_ansi, kMaxLength + 1);
    }

    /// As typed, with the characters that the ANSI code page lacks.
    const wchar_t* ForWindows() const { return m_wide; }
    const char* ForNetwork() const { return m_ansi; }

    bool operator==(const Secret& other) const { return std::wcscmp(m_wide, other.m_wide) == 0; }

private:
    wchar_t m_wide[kMaxLength + 1] = {};
    char m_ansi[kMaxLength + 1] = {};
};

} // namespace password

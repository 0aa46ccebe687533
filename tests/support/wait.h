#pragma once

#include <windows.h>

namespace test {

/// Long enough for a busy machine; only a failing test waits this long.
constexpr DWORD kPatience = 60'000;

/// Polls until the condition holds, and says whether it did in time.
template <typename Condition>
bool Eventually(const Condition& condition)
{
    for (const ULONGLONG start = GetTickCount64(); !condition(); Sleep(10)) {
        if (GetTickCount64() - start > kPatience)
            return false;
    }
    return true;
}

} // namespace test

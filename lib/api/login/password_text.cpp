#include "lib/api/login/password_text.h"

#include "orvex/convert.h"
#include "platform/base/memory.h"

#include <windows.h>

#include <algorithm>

namespace api {

void ConvertTypedPassword(const char* ansi, Password& oem)
{
    wchar_t wide[VEV_PASSWORD_SIZE] = {};
    const base::WipeOnExit wipe(wide);
    const int length = std::min(base::OrEmpty(ansi).size(), std::size(wide) - 1);
    const int wideLength = MultiByteToWideChar(CP_ACP, 0, ansi, length, wide, std::size(wide));
    oem = {};
    WideCharToMultiByte(CP_OEMCP, 0, wide, wideLength, oem.data(), Password::kSize - 1, nullptr, nullptr);
}

bool CanLogInWith(const VEV_DV_SESS* session, const Password& stored)
{
    // In ASCII an accented letter is stored as it came, which is another letter to the login.
    const auto isAscii = [](char c) { return static_cast<uint8_t>(c) < 0x80; };
    if (session && session->option == VEV_CHARSET_ASCII && !std::ranges::all_of(stored.View(), isAscii))
        return false;
    Password typed = stored;
    Password sent;
    const base::WipeOnExit wipeTyped(typed);
    const base::WipeOnExit wipeSent(sent);
    VevConvPcmToLatin1(typed.data());
    ConvertTypedPassword(typed.c_str(), sent);
    return sent.View() == stored.View();
}

} // namespace api

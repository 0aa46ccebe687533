#include "lib/api/login/password_text.h"

#include "orvex/convert.h"
#include "platform/base/memory.h"

#include <windows.h>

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

bool CanLogInWith(const Password& stored)
{
    Password typed = stored;
    Password sent;
    const base::WipeOnExit wipeTyped(typed);
    const base::WipeOnExit wipeSent(sent);
    VevConvPcmToLatin1(typed.data());
    ConvertTypedPassword(typed.c_str(), sent);
    return sent.View() == stored.View();
}

} // namespace api

// The workstation variables that have functions of their own.
#include "lib/api/variables/variable_store.h"
#include "orvex/convert.h"
#include "platform/base/strings.h"

#include <windows.h>

VEV_STATUS WINAPI VevGetUserName(char name[VEV_NAME_SIZE])
{
    const Status status = VevGetGlobalVar(VEV_VAR_USER_NAME, name, VEV_NAME_SIZE);
    if (name)
        name[status == VEV_OK ? VEV_NAME_SIZE - 1 : 0] = '\0';
    return status;
}

VEV_STATUS WINAPI VevSetUserName(const char* name)
{
    char padded[VEV_NAME_SIZE] = {};
    if (!base::CopyText(padded, base::OrEmpty(name)))
        return VEV_NAME_TOO_LONG;
    return api::SetVariable(VEV_VAR_USER_NAME, padded);
}

VEV_STATUS WINAPI VevGetNonce(VEV_NONCE* nonce)
{
    if (const Status status = VevGetGlobalVar(VEV_VAR_NONCE, nonce, sizeof *nonce))
        return status;
    return nonce->first == 0 ? VEV_NOT_LOGGED_IN : VEV_OK;
}

VEV_STATUS WINAPI VevSetNonce(const VEV_NONCE* nonce)
{
    return VevSetGlobalVar(VEV_VAR_NONCE, nonce, sizeof *nonce);
}

VEV_STATUS WINAPI VevGetMsgFlags(uint8_t* flags)
{
    return VevGetGlobalVar(VEV_VAR_MESSAGE_FLAGS, flags, sizeof *flags);
}

VEV_STATUS WINAPI VevSetMsgFlags(uint32_t flags)
{
    return api::SetVariable(VEV_VAR_MESSAGE_FLAGS, static_cast<uint8_t>(flags));
}

VEV_STATUS WINAPI VevGetMsgTimeout(uint32_t* seconds)
{
    return VevGetGlobalVar(VEV_VAR_MESSAGE_TIMEOUT, seconds, sizeof *seconds);
}

VEV_STATUS WINAPI VevSetMsgTimeout(uint32_t seconds)
{
    return api::SetVariable(VEV_VAR_MESSAGE_TIMEOUT, seconds);
}

VEV_STATUS WINAPI VevGetIntlLoc(char location[VEV_LOCATION_SIZE])
{
    if (!location)
        return VEV_BAD_VARIABLE;
    char stored[VEV_LOCATION_SIZE] = {};
    const Status status = api::GetVariable(VEV_VAR_LOCATION, stored);
    base::CopyText({location, VEV_LOCATION_SIZE}, base::TextIn(stored));
    VevConvPcmToLatin1(location);
    return status;
}

VEV_STATUS WINAPI VevGetDriveZPort(VEV_PORT* port)
{
    if (GetFileAttributesA("Z:.") == INVALID_FILE_ATTRIBUTES)
        return VEV_NO_DRIVE_Z;
    return VevGetGlobalVar(VEV_VAR_DRIVE_Z_PORT, port, sizeof *port);
}

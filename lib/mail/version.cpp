#include "lib/mail/caller.h"
#include "orvex/mail.h"

VEV_STATUS WINAPI VevGetMailVersion(VEV_API_VERSION* version)
{
    mail::Give(version, {.major = 8, .minor = 600, .build = 9, .buildTime = 887146853});
    return VEV_OK;
}

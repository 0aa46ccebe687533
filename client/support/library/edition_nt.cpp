#include "client/support/library/edition.h"

#include "orvex/client_common.h"
#include "orvex/convert.h"
#include "orvex/setup.h"

namespace support {
namespace {

bool UsesDoubleByteCharacters()
{
    constexpr UINT kJapanese = 932;
    constexpr UINT kSimplifiedChinese = 936;
    constexpr UINT kKorean = 949;
    const UINT codePage = GetOEMCP();
    return codePage == kJapanese || codePage == kSimplifiedChinese || codePage == kKorean;
}

} // namespace

const char kResourceLibrary[] = "ORXSUPR.DLL";
const char kPopupHelpFile[] = "MESSAGES.HLP>secondar";

void ShowAssistanceHelp(HWND dialog, AssistanceTopic topic)
{
    constexpr DWORD kContextOfTopic[] = {7, 8, 12};
    OrvexHelpContext(dialog, "DVDA.HLP>secondar", kContextOfTopic[static_cast<int>(topic)]);
}

std::string ShownDescription(std::string description)
{
    if (UsesDoubleByteCharacters())
        VevConvLatin1ToPcm(description.data());
    return description;
}

std::string ShownVersion(const std::string&)
{
    char version[VEV_CLIENT_VERSION_SIZE] = "";
    VersionToString(GetClientVersion(), version);
    return version;
}

} // namespace support

#include "modules/dvda/document/dvda_doc.h"
#include "modules/dvda/formats/lines.h"
#include "modules/dvda/resource.h"
#include "platform/appfw/texts.h"

#include <cstring>

namespace dvda {
namespace {

constexpr uint32_t kSettingsVendor = 5;
constexpr char kKanjiOn[] = "1";

/// It is on while its attribute exists. The text is only for people who look at it.
struct Switch {
    Setting setting;
    bool AdvancedSettings::*on;
    UINT text;
};

constexpr Switch kSwitches[] = {
    {Setting::FastTransfer, &AdvancedSettings::fastTransfer, IDS_FAST_TRANSFER_ON},
    {Setting::IgnoreDownloadRequests, &AdvancedSettings::ignoreDownloadRequests, IDS_DOWNLOADS_IGNORED},
    {Setting::InstantUpdateDisabled, &AdvancedSettings::instantUpdateDisabled, IDS_INSTANT_UPDATE_OFF},
    {Setting::DisregardClientLocation, &AdvancedSettings::disregardClientLocation, IDS_LOCATION_DISREGARDED},
    {Setting::CheckInclusionChars, &AdvancedSettings::checkInclusionChars, IDS_INCLUSIONS_CHECKED},
};

VEV_ATTR_ID IdOf(Setting setting)
{
    return {kSettingsVendor, static_cast<uint32_t>(setting)};
}

} // namespace

Status CZelDVDADoc::DvdaAttrExists(Setting setting)
{
    return AttrExists(IdOf(setting));
}

Status CZelDVDADoc::DvdaAttrDel(Setting setting)
{
    const Status status = AttrDel(IdOf(setting));
    return status == VEV_ATTR_NOT_FOUND ? VEV_OK : status;
}

Status CZelDVDADoc::DvdaGetStringAttr(std::string& text, Setting setting)
{
    std::string value;
    const Status status = ReadAttribute(IdOf(setting), VEV_ATTR_STRING, value);
    text = base::TextIn(value);
    return status;
}

Status CZelDVDADoc::DvdaSetStringAttr(const std::string& text, Setting setting)
{
    return SetStringAttr(IdOf(setting), text);
}

Status CZelDVDADoc::WriteOrDelete(const std::string& text, Setting setting)
{
    return text.empty() ? DvdaAttrDel(setting) : DvdaSetStringAttr(text, setting);
}

Status CZelDVDADoc::ReadInteger(uint32_t& number, Setting setting)
{
    std::string value;
    const Status status = ReadAttribute(IdOf(setting), VEV_ATTR_INTEGER, value);
    value.resize(sizeof number);
    std::memcpy(&number, value.data(), sizeof number);
    return status;
}

Status CZelDVDADoc::WriteOrDelete(uint32_t number, Setting setting)
{
    const std::string_view value(reinterpret_cast<const char*>(&number), sizeof number);
    return number == 0 ? DvdaAttrDel(setting) : WriteAttribute(IdOf(setting), VEV_ATTR_INTEGER, value);
}

Status CZelDVDADoc::ReadAdvancedSettings(AdvancedSettings& settings)
{
    AdvancedSettings stored;
    for (const Switch& each : kSwitches) {
        const Status status = DvdaAttrExists(each.setting);
        if (status != VEV_OK && !modules::IsNothingStored(status))
            return status;
        stored.*each.on = status == VEV_OK;
    }

    uint32_t logSize = 0;
    std::string kanji, servers;
    if (!Succeeded(ReadInteger(stored.detailMask, Setting::DetailRecords)) ||
        !Succeeded(ReadInteger(logSize, Setting::GetnamesLogSize)) ||
        !Succeeded(DvdaGetStringAttr(stored.sessionTimeout, Setting::SessionTimeout)) ||
        !Succeeded(DvdaGetStringAttr(kanji, Setting::Kanji)) ||
        !Succeeded(DvdaGetStringAttr(servers, Setting::AuthorizedServers)))
        return GetResult();

    stored.getnamesLogKB = logSize / AdvancedSettings::kBytesPerKB;
    stored.kanji = kanji == kKanjiOn;
    for (const std::string_view server : StoredLines(servers)) {
        if (!server.empty())
            stored.authorizedServers.emplace_back(server);
    }
    settings = std::move(stored);
    return VEV_OK;
}

Status CZelDVDADoc::WriteAdvancedSettings(const AdvancedSettings& settings)
{
    for (const Switch& each : kSwitches) {
        if (const Status status = settings.*each.on ? DvdaSetStringAttr(appfw::LoadText(each.text), each.setting)
                                                    : DvdaAttrDel(each.setting))
            return status;
    }

    std::string servers;
    for (const std::string& server : settings.authorizedServers)
        servers += server + '\n';
    const bool written =
        Succeeded(WriteOrDelete(settings.detailMask, Setting::DetailRecords)) &&
        Succeeded(WriteOrDelete(settings.getnamesLogKB * AdvancedSettings::kBytesPerKB, Setting::GetnamesLogSize)) &&
        Succeeded(WriteOrDelete(settings.sessionTimeout, Setting::SessionTimeout)) &&
        Succeeded(settings.kanji ? DvdaSetStringAttr(kKanjiOn, Setting::Kanji) : VEV_OK);
    return written ? WriteOrDelete(servers, Setting::AuthorizedServers) : GetResult();
}

Status CZelDVDADoc::ReadQuietPeriods(QuietPeriods& periods)
{
    std::string rebuild, enumeration;
    Status status = DvdaGetStringAttr(rebuild, Setting::RebuildQuietPeriod);
    if (status == VEV_OK)
        status = DvdaGetStringAttr(enumeration, Setting::EnumQuietPeriod);
    periods = {ParseQuietPeriod(rebuild), ParseQuietPeriod(enumeration)};
    return status;
}

Status CZelDVDADoc::WriteQuietPeriods(const QuietPeriods& periods)
{
    const Status status = WriteOrDelete(FormatQuietPeriod(periods.rebuild), Setting::RebuildQuietPeriod);
    return status ? status : WriteOrDelete(FormatQuietPeriod(periods.enumeration), Setting::EnumQuietPeriod);
}

Status CZelDVDADoc::ReadDownloadEnumLists(RequestList& requests, Gathering gathering)
{
    std::string text;
    const Status status =
        DvdaGetStringAttr(text, gathering == Gathering::Download ? Setting::DownloadRequests : Setting::EnumRequests);
    requests = ParseRequestList(text, gathering);
    return status;
}

} // namespace dvda

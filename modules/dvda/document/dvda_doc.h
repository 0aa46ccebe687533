// The document behind the property sheet of a directory-assistance service.
#pragma once

#include "modules/dvda/formats/attribute_collection.h"
#include "modules/dvda/formats/configuration.h"
#include "modules/dvda/formats/stored_texts.h"
#include "modules/framework/service/service_doc.h"
#include "orvex/dvda.h"
#include "platform/base/handle.h"

#include <span>

namespace dvda {

/// The service's attributes of vendor 5.
enum class Setting : uint32_t {
    DetailRecords = 0,
    RebuildFromChanges = 10,
    RebuildFromRegenerated = 11,
    RebuildAndDeleteDisplay = 12,
    FastTransfer = 13,
    IgnoreDownloadRequests = 14,
    InstantUpdateDisabled = 15,
    GetnamesLogSize = 16,
    DisregardClientLocation = 17,
    SessionTimeout = 20,
    Kanji = 21,
    RestartEnumeration = 22,
    HaltRebuild = 23,
    RebuildQuietPeriod = 24,
    EnumQuietPeriod = 28,
    CheckInclusionChars = 29,
    DownloadRequests = 30,
    EnumRequests = 31,
    AuthorizedServers = 32,
};

/// An attribute holds another type of value than it should.
constexpr Status kWrongValueType = 1;

struct QuietPeriods {
    QuietPeriod rebuild;
    QuietPeriod enumeration;

    bool operator==(const QuietPeriods&) const = default;
};

struct AdvancedSettings {
    static constexpr uint32_t kBytesPerKB = 1024;
    static constexpr uint32_t kLargestLogKB = UINT32_MAX / kBytesPerKB;

    /// One bit for each record that the service keeps about itself.
    uint32_t detailMask = 0;
    bool fastTransfer = false;
    bool ignoreDownloadRequests = false;
    bool instantUpdateDisabled = false;
    bool disregardClientLocation = false;
    bool checkInclusionChars = false;
    bool kanji = false;
    /// 0 and the empty text leave these two to the service.
    uint32_t getnamesLogKB = 0;
    std::string sessionTimeout;
    /// None stands for all.
    std::vector<std::string> authorizedServers;
};

using DvdaSession = base::Handle<VEV_DVDA_SESSION, VevEndDvdaSession>;

/// What has never been stored reads as empty, with status 0. A write that fails leaves the value as it was, unless
/// it gives VEV_ATTR_GONE; one of a text that its records cannot hold fails with VEV_DV_RECORD_TOO_LONG before anything
/// is sent.
class CZelDVDADoc : public modules::CZelServiceDoc {
public:
    std::string GetType() const override;

    // The configuration text, which several pages edit: dvda_doc.cpp

    /// After a failure Config holds defaults, which CommitDvdaConfig refuses to store.
    void ReadDvdaConfig();
    Status ConfigStatus() const { return m_configStatus; }
    Configuration& Config() { return m_config; }
    Status CommitDvdaConfig();

    // The lists: dvda_doc.cpp

    Status ReadServerLists(ServerLists& lists);
    Status WriteServerLists(const ServerLists& lists);
    Status ReadDisplayRecord(PatternLists& lists);
    Status CommitDisplayRecord(const PatternLists& lists);
    /// Those that the service's server offers.
    Status ReadLocations(std::vector<std::string>& locations);
    Status GetCurrentLocation(std::string& location);
    Status CommitLocation(const std::string& location);
    Status ReadAttrEntries(AttributeCollection& collection);
    Status WriteAttrEntries(const AttributeCollection& collection);

    // The settings: dvda_doc_settings.cpp

    /// 0 when it does.
    Status DvdaAttrExists(Setting setting);
    /// Also 0 when there was none.
    Status DvdaAttrDel(Setting setting);
    Status DvdaGetStringAttr(std::string& text, Setting setting);
    Status DvdaSetStringAttr(const std::string& text, Setting setting);

    Status ReadAdvancedSettings(AdvancedSettings& settings);
    /// Stops at the first failure. It never turns kanji off, since that attribute may hold other values too.
    Status WriteAdvancedSettings(const AdvancedSettings& settings);
    Status ReadQuietPeriods(QuietPeriods& periods);
    Status WriteQuietPeriods(const QuietPeriods& periods);
    Status ReadDownloadEnumLists(RequestList& requests, Gathering gathering);

    // The network and the running service: dvda_doc_service.cpp

    /// Asks the directory until it has answered once. Throws when the listing fails.
    const std::vector<std::string>& LoadServerNames();
    /// As many as could be listed.
    std::vector<std::string> LoadGroupNames(const std::string& pattern);

    /// A new one each time, since none outlasts a restart of the service. Null when that fails.
    DvdaSession GetDvdaSession();
    Status RebuildNow();
    /// Whether the service accepted the notice.
    bool NotifyNewConfig();
    /// Stops and starts the service, if the user agrees.
    void AskRestartService();

private:
    struct Record {
        uint16_t type;
        std::string value;
    };

    Status ReadConfigText(std::string& text);
    Status WriteConfigRecords(const std::string& text);
    Status WriteOrDelete(const std::string& text, Setting setting);
    Status ReadInteger(uint32_t& number, Setting setting);
    Status WriteOrDelete(uint32_t number, Setting setting);
    /// Asks each time: a service gets a new port whenever anybody starts it.
    Status FindOwnPort(VEV_PORT& port);

    // Attributes and records as bytes: dvda_doc_storage.cpp

    /// Any type is taken for VEV_ATTR_BINARY.
    Status ReadAttribute(VEV_ATTR_ID id, uint32_t type, std::string& value);
    Status WriteAttribute(VEV_ATTR_ID id, uint32_t type, std::string_view value);
    Status DeleteRecord(uint16_t type);
    /// All of them or none; VEV_ATTR_GONE if the former ones could not be put back.
    Status WriteRecords(std::span<const Record> records);

    Configuration m_config;
    Status m_configStatus = VEV_OK;
    std::vector<std::string> m_servers;
};

} // namespace dvda

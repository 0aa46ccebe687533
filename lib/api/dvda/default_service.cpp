// The service that browsing asks when the user names none.
#include "lib/api/dvda/greeting.h"
#include "lib/api/dvda/session.h"
#include "lib/api/dvda/settings.h"
#include "lib/wire/port.h"
#include "orvex/login.h"
#include "orvex/sockets.h"
#include "platform/base/registry.h"

namespace api {
namespace {

constexpr char kServiceKey[] = "Service";
constexpr char kProfileKeyword[] = "!SETDVDA";
constexpr size_t kMostWords = 8;

constexpr char kCacheKey[] = "SOFTWARE\\Tolmar\\DVDA";
constexpr char kCachedService[] = "DefaultService";
constexpr char kCachedStatus[] = "DVDAStatus";

constexpr uint8_t kLabelAttempts = 2;
constexpr uint32_t kTicksPerAttempt = 10;

struct Choice {
    std::string service;
    bool off = false;
    bool alternates = false;
};

/// Blanks separate the words, except between quotation marks, which stay.
std::vector<std::string_view> WordsOf(std::string_view line)
{
    line = line.substr(0, line.find_first_of("\r\n"));
    std::vector<std::string_view> words;
    while (words.size() < kMostWords && !(line = base::Trim(line, " ")).empty()) {
        size_t length = 0;
        for (bool quoted = false; length < line.size() && (quoted || line[length] != ' '); ++length)
            quoted ^= line[length] == '"';
        words.push_back(line.substr(0, length));
        line.remove_prefix(length);
    }
    return words;
}

Choice ParseProfileEntry(std::string_view entry)
{
    Choice choice;
    for (const std::string_view word : WordsOf(entry)) {
        if (choice.service.empty() && !word.starts_with('/'))
            choice.service = word;
        else if (base::StartsWithNoCase(word, "/OFF"))
            choice.off = true;
        else if (base::StartsWithNoCase(word, "/ALT"))
            choice.alternates = true;
        else if (base::StartsWithNoCase(word, "/NOALT"))
            choice.alternates = false;
    }
    return choice;
}

Status CompleteName(std::string& service)
{
    std::erase_if(service, [](char character) { return character == '"' || character == '\''; });
    if (service.size() >= VEV_NAME_SIZE)
        return VEV_NAME_TOO_LONG;
    Name name = service;
    const Status status = VevFormatDvName(name.data());
    service = name.View();
    return status;
}

/// Replaces a label by the name of the service that answers to it.
Status ResolveLabel(std::string& service)
{
    base::FixedString<VEV_DVDA_LABEL_SIZE> label = std::exchange(service, {});
    Status status = VEV_OK;
    for (uint8_t hops = 0; hops < kLabelAttempts; ++hops) {
        VEV_PORT port = wire::kNullPort;
        Name name;
        uint32_t socket = 0;
        status = VevOpenDvdaSocket(&port, true, label.data(), name.data(), kTicksPerAttempt * (hops + 1), hops, &socket,
                                   nullptr);
        if (status == VEV_OK) {
            // Over the other protocols a greeting is a plain call, which leaves no socket.
            if (PrefersNativeProtocol())
                VevCloseSocket(socket);
            service = name.View();
            break;
        }
    }
    return status;
}

Status Search(Choice& choice)
{
    choice.service = ReadDvdaSetting(kServiceKey, "", VEV_DVDA_SERVICE_SIZE);
    if (!choice.service.empty())
        return VEV_OK;

    Name user;
    if (const Status status = VevGetUserName(user.data()))
        return status;
    char entry[VEV_PROFILE_VALUE_SIZE] = {};
    char source[VEV_PROFILE_TEXT_SIZE] = {};
    if (const Status status = VevGetDvProfileEntry(user.c_str(), kProfileKeyword, entry, source))
        return status;
    choice = ParseProfileEntry(base::TextIn(entry));
    return choice.service.find('@') != std::string::npos ? CompleteName(choice.service) : ResolveLabel(choice.service);
}

void Remember(const Choice& choice, Status status)
{
    const auto cache = base::RegistryKey::Create(HKEY_CURRENT_USER, kCacheKey);
    cache.WriteString(kCachedService, choice.service);
    cache.WriteDword(kCachedStatus, status);
    cache.WriteDword("DVDAOff", choice.off);
    cache.WriteDword("AltEnabled", choice.alternates);
}

} // namespace
} // namespace api

int WINAPI VevSetDefaultDvdaService(const char* service)
{
    return api::WriteDvdaSetting(api::kServiceKey, service);
}

VEV_STATUS WINAPI VevGetDefaultDvdaService(char* service)
{
    return Guarded([&] {
        const std::span buffer(service, service ? VEV_DVDA_SERVICE_SIZE : 0);
        const auto cache = base::RegistryKey::Open(HKEY_CURRENT_USER, api::kCacheKey);
        if (const auto remembered = cache.ReadDword(api::kCachedStatus); remembered && service) {
            if (*remembered == VEV_OK)
                base::CopyText(buffer, cache.ReadString(api::kCachedService).value_or(""));
            return static_cast<Status>(*remembered);
        }

        api::Choice choice;
        const Status status = api::Search(choice);
        api::Remember(choice, status);
        base::CopyText(buffer, choice.service);
        return status;
    });
}

#include "client/programs/sendmsg/recipients.h"

#include "client/programs/sendmsg/resources/resource_ids.h"
#include "orvex/client_support.h"
#include "orvex/directory_listing.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace sendmsg {
namespace {

using orvex::DirectoryListing;

constexpr int kMostRounds = 5;

/// Takes all names of a listing, or none. A page for which the directory is `busy` is asked for again.
Recipients Collect(const DirectoryListing::Fetch& fetch, VEV_STATUS busy, unsigned whenEmpty, const OnFound& onFound)
{
    int round = 1;
    DirectoryListing listing([&](uint16_t* cursor, VEV_ASSOC_RECORD* page) {
        for (const uint16_t start = *cursor;; *cursor = start) {
            if (const VEV_STATUS status = fetch(cursor, page); status != busy || ++round > kMostRounds)
                return status;
        }
    });
    std::vector<std::string> names;
    for (const char* name : listing) {
        names.emplace_back(orvex::WithoutRemark(name));
        onFound(names.back().c_str());
    }
    if (listing.Status())
        return {.complaint = IDS_SEARCH_FAILED, .status = listing.Status()};
    return names.empty() ? Recipients{.complaint = whenEmpty} : Recipients{std::move(names)};
}

Recipients UsersMatching(const char* pattern, const OnFound& onFound)
{
    const auto fetch = [pattern](uint16_t* cursor, VEV_ASSOC_RECORD* page) {
        const VEV_LIST_FILTER none{};
        return VevListDvNames(pattern, VEV_LEVEL_ITEM, VEV_CLASS_USER, &none, cursor, page);
    };
    return Collect(fetch, VEV_DV_BUSY, IDS_NO_MATCH, onFound);
}

/// Whether the status speaks of the name, and not of the way to the directory.
bool IsAboutName(VEV_STATUS status)
{
    return status >= VEV_DV_BAD_NAME && status <= VEV_DV_BAD_CHARACTER && status != VEV_DV_NO_MEMORY;
}

Recipients Resolve(const std::string& typed, const OnFound& onFound)
{
    if (IsDvNamePattern(typed.c_str()))
        return UsersMatching(typed.c_str(), onFound);

    char name[VEV_NAME_SIZE] = "";
    VEV_ASSOC_RECORD record{};
    VEV_STATUS status = VevGetDvAssocRecord(VEV_RECORD_MAIN, typed.c_str(), VEV_CLASS_LIST, &record, name, nullptr, 0);
    if (status == VEV_OK && record.kind == VEV_KIND_LIST)
        return Collect(std::bind_front(VevGetDvListMembers, +name), VEV_DV_LIST_BUSY, IDS_EMPTY_LIST, onFound);

    if (status == VEV_OK || IsAboutName(status))
        status = base::CopyText(name, typed) ? VevFormatDvName(name) : VEV_NAME_TOO_LONG;
    if (status == VEV_OK)
        return {{name}};
    if (!IsAboutName(status))
        return {.complaint = IDS_SEARCH_FAILED, .status = status};
    return {.complaint = std::ranges::count(typed, '@') == 2 ? unsigned{IDS_BAD_FULL_NAME} : IDS_BAD_SHORT_NAME};
}

} // namespace

Recipients FindRecipients(const std::string& typed, const OnFound& onFound)
{
    try {
        return Resolve(typed, onFound);
    } catch (const std::bad_alloc&) {
        return {.complaint = IDS_NO_MEMORY};
    }
}

} // namespace sendmsg

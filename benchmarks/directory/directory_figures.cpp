#include "benchmarks/support/figures.h"

#include "orvex/attributes.h"
#include "orvex/directory_listing.h"

#include <algorithm>

namespace {

void ReadDescription(VEV_DV_SESS* session)
{
    constexpr VEV_ATTR_ID kDescription{0, 1};
    char text[VEV_DESCRIPTION_SIZE];
    uint32_t type = VEV_ATTR_STRING;
    uint32_t offset = 0;
    uint32_t count = sizeof text;
    uint32_t flags = 0;
    bench::Check(VevGetSDvAttr(session, lab::kAdministrator, VEV_CLASS_USER, &kDescription, &type, &offset, &count,
                               text, &flags),
                 "reading an attribute");
}

double AttributeReadRatio(VEV_DV_SESS* session)
{
    constexpr int kCallsPerRound = 10;
    bench::BareDatagrams bare;
    const auto repeated = [](auto call) {
        return [=] {
            for (int i = 0; i < kCallsPerRound; ++i)
                call();
        };
    };
    return bench::Ratio(repeated([=] { ReadDescription(session); }), repeated([&] { bare.RoundTrip(); }));
}

/// The best of several listings of a directory that holds so many more users.
double SecondsPerListedName(const lab::Lab& lab, VEV_DV_SESS* session, uint32_t users)
{
    lab.Reset();
    lab.LogIn();
    lab.Command("directory.add-users", "Sales@Acme", users);
    const auto list = [&] {
        auto listing = orvex::DirectoryListing::Names(session, "User*@Sales@Acme");
        uint32_t listed = 0;
        while (listing.Next())
            ++listed;
        bench::Check(listing.Status(), "listing");
        bench::Check(users - listed, "counting the names");
    };
    double seconds[7];
    std::ranges::generate(seconds, [&] { return bench::Seconds(list); });
    return std::ranges::min(seconds) / users;
}

} // namespace

void bench::Measure(const lab::Lab& lab)
{
    VEV_DV_SESS session;
    Check(VevStartDvSession(nullptr, VEV_CHARSET_LATIN1, nullptr, &session), "opening a session");
    Report("attribute_read_vs_bare_datagram", AttributeReadRatio(&session));
    const double small = SecondsPerListedName(lab, &session, 1'000);
    Report("listing_10k_vs_1k", SecondsPerListedName(lab, &session, 10'000) / small);
    VevEndDvSession(&session);
}

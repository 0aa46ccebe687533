// The fixture of the directory's tests: the administrator, with an open session and no requests noted yet.
#pragma once

#include "orvex/directory_listing.h"
#include "orvex/orvex.h"
#include "tests/support/lab_test.h"

namespace test {

constexpr char kAnn[] = "Ann@Sales@Acme";
constexpr char kBob[] = "Bob@Sales@Acme";
constexpr char kJose[] = "Jos\xE9 \xC1lvarez@Sales@Acme";
constexpr char kSales[] = "Sales@Acme";

constexpr lab::Target kReadRecord{15, 0};
constexpr lab::Target kAddRecord{15, 3};
constexpr lab::Target kListNames{15, 6};
constexpr lab::Target kSetPassword{15, 11};
constexpr lab::Target kCompleteName{15, 15};
constexpr lab::Target kOpenSession{15, 28};
constexpr lab::Target kGroupOperation{15, 55};
constexpr lab::Target kReadAttribute{9004, 41};
constexpr lab::Target kWriteAttribute{9004, 42};
constexpr lab::Target kDeleteAttribute{9004, 43};

using Names = std::vector<std::string>;
using testing::ElementsAre;

class DirectoryTest : public AdminTest {
protected:
    DirectoryTest()
    {
        EXPECT_EQ(VevStartDvSession(nullptr, VEV_CHARSET_LATIN1, nullptr, session), VEV_OK);
        lab.ClearRequests();
    }

    void ActAs(const char* user)
    {
        lab.LogIn(user);
        VevEndDvSession(session);
    }

    /// The procedures called since the last time, in order.
    std::vector<int> TakeProcedures() const
    {
        std::vector<int> numbers;
        for (const lab::Request& request : lab.Requests())
            numbers.push_back(request.target.procedure);
        lab.ClearRequests();
        return numbers;
    }

    /// The latest request to a procedure, without its session id.
    lab::Bytes LastFields(lab::Target target) const
    {
        const auto requests = lab.Requests(target);
        const lab::Bytes& body = requests.at(requests.size() - 1).body;
        return {body.begin() + sizeof session->id, body.end()};
    }

    /// The full name, or the status in digits.
    std::string Complete(const char* name)
    {
        char full[VEV_NAME_SIZE];
        uint16_t size = sizeof full;
        const VEV_STATUS status = VevFormatSDvName(session, name, full, &size);
        return status ? std::to_string(status) : full;
    }

    static Names Collect(orvex::DirectoryListing listing, VEV_STATUS expected = VEV_OK)
    {
        Names names;
        for (const char* name : listing)
            names.push_back(name);
        EXPECT_EQ(listing.Status(), expected);
        return names;
    }

    VEV_DV_SESS sessionRecord{};
    VEV_DV_SESS* const session = &sessionRecord;
};

} // namespace test

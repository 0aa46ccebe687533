// What the tests of ZELDVDA's document and sheet share.
#pragma once

#include "tests/modules/service/service_test.h"

#include <map>

namespace test {

using namespace std::string_literals;

// The lab's master and satellite. Tests that set a revision use S1 for the former and S2 for the
// latter.
constexpr char kMaster[] = "Assistance@Sales@Acme";
constexpr char kSatellite[] = "Assistance@Support@Acme";
constexpr uint32_t kOldRevision = 70000;

// Interface and procedure number of the requests that tests count or cause to fail.
constexpr lab::Target kReadRecord{15, 0};
constexpr lab::Target kReplaceRecord{15, 1};
constexpr lab::Target kAddRecord{15, 3};
constexpr lab::Target kDescribeAttribute{9004, 45};
constexpr lab::Target kNotice{9002, 254};
constexpr lab::Target kRebuild{23, 2};
constexpr lab::Target kUpload{23, 12};

/// By names such as "5:13". The lab keeps a service's records as its attributes of vendor 1.
using StoredValues = std::map<std::string, std::string>;

// Holds a session separate from that of the document under test, so what a test sees is what the
// server has stored and not what the document remembers.
class DvdaTest : public ServiceTest {
protected:
    DvdaTest() { VevStartDvSession(nullptr, VEV_CHARSET_LATIN1, nullptr, &m_session); }
    ~DvdaTest() override { VevEndDvSession(&m_session); }

    std::optional<std::string> Stored(const char* service, VEV_ATTR_ID id)
    {
        // A value is asked for twice, first for its type and size and then for its bytes. A
        // missing attribute and a failed request both give nullopt. The result keeps terminators
        // and zeros, so expected texts have to spell them out.
        std::string bytes(8192, '\0');
        uint32_t type = 0, offset = 0, size = 0, count = 0, flags = 0;
        if (VevGetSDvAttrInfo(&m_session, service, VEV_CLASS_SERVICE, &id, &type, &size, &count) ||
            VevGetSDvAttr(&m_session, service, VEV_CLASS_SERVICE, &id, &type, &offset, &count, bytes.data(), &flags))
            return std::nullopt;
        return bytes.substr(0, size);
    }

    StoredValues Everything(const char* service)
    {
        // Covers vendor 1 up to attribute 99 of vendor 5, in one scan of at most 30 entries. The
        // description, 0:1, lies outside it and has to be read with Stored(). An attribute that is
        // listed but cannot be read shows up as "?".
        constexpr VEV_ATTR_ID kLowest{1, 0}, kHighest{5, 99};
        VEV_ATTR_ID cursor{}, ids[30];
        uint16_t count = std::size(ids);
        EXPECT_EQ(VevScanSDvAttr(&m_session, service, VEV_CLASS_SERVICE, &kLowest, &kHighest, &cursor, &count, ids), 0);
        StoredValues values;
        for (const VEV_ATTR_ID id : std::span(ids, count))
            values[base::Format("%u:%u", id.vendor, id.attribute)] = Stored(service, id).value_or("?");
        return values;
    }

    /// Stores the text with its terminator, in the type that the service would.
    void Store(const char* service, VEV_ATTR_ID id, const std::string& text)
    {
        // An existing value is replaced, so a test can store the same attribute repeatedly.
        uint32_t offset = 0, flags = VEV_ATTR_REPLACE;
        ASSERT_EQ(VevSetSDvAttr(&m_session, service, VEV_CLASS_SERVICE, &id,
                                id.vendor == 1 ? VEV_ATTR_BINARY : VEV_ATTR_STRING, &offset, text.size() + 1,
                                text.c_str(), &flags),
                  0);
    }

private:
    VEV_DV_SESS m_session{};
};

} // namespace test

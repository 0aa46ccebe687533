// A virtual-terminal service whose stored connections a test reads and writes as bytes.
#pragma once

#include "tests/modules/service/service_test.h"

namespace test {

constexpr lab::Target kReadRecord{15, 0};
constexpr lab::Target kReplaceRecord{15, 1};
constexpr lab::Target kAddRecord{15, 3};
constexpr lab::Target kDeleteAttribute{9004, 43};
constexpr VEV_ATTR_ID kOverflow{5, 10000};

class TerminalTest : public ServiceTest {
protected:
    void StoreRecord(std::string_view text)
    {
        VevDeleteDvAssocRecord(VEV_CLASS_SERVICE, 1, kTerminals);
        ASSERT_EQ(VevAddDvAssocRecord(1, kTerminals, VEV_CLASS_SERVICE, text.data(), text.size()), VEV_OK);
    }

    std::optional<std::string> Record()
    {
        VEV_ASSOC_RECORD record;
        char bytes[1024];
        uint16_t size = sizeof bytes;
        if (VevGetSDvAssocRecord(session, 1, kTerminals, VEV_CLASS_SERVICE, &record, nullptr, nullptr, bytes, &size))
            return std::nullopt;
        return std::string(bytes, size);
    }

    std::optional<std::string> Overflow()
    {
        std::string text;
        return dirvale::ValueIf(document.GetStringAttr(kOverflow, text) == VEV_OK, text);
    }

    OpenService document{kTerminals};
    VEV_DV_SESS* const session = document.GetDvSession();
};

} // namespace test

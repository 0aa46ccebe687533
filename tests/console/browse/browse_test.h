// Runs the browse dialog as a module would, on a thread of its own.
#pragma once

#include "console/browse/dv_browse.h"
#include "console/browse/resource.h"
#include "orvex/rpc.h"
#include "tests/support/lab_test.h"
#include "tests/support/window_driver.h"

namespace test {

constexpr char kBrowserTitle[] = "Choose a name";
constexpr char kManyViews[] = "C:\\Lab\\many_views.avd";
constexpr lab::Target kGetDvdaData{VEV_SERVICE_DVDA, 7};

struct SingleSelect {
    explicit SingleSelect(uint32_t categories = browse::kAllCategories, uint32_t flags = 0,
                          const char* avdPath = kManyViews)
        : run([=, this] {
              status = VevDlgBrowseDvdaSingleSelect1(categories, flags, kBrowserTitle, &result, name, &length, avdPath);
          })
    {
    }

    static Window Dialog() { return Window::Await(kBrowserTitle); }

    VEV_STATUS status = UINT16_MAX;
    int result = 0;
    // The old text shows whether the call writes the buffer even when no name is chosen.
    char name[VEV_NAME_SIZE] = "left over";
    // Going in, the size with room for the terminator; coming out, the length without it.
    uint32_t length = sizeof name;
    // Declared last, so that its thread starts only after the members it writes to have been set.
    // Join it before reading them.
    Background run;
};

class BrowseTest : public AdminTest {
protected:
    BrowseTest() { VevStartDvSession(nullptr, VEV_CHARSET_LATIN1, nullptr, &session); }
    ~BrowseTest() override { VevEndDvSession(&session); }

    // ASSERT_EQ leaves only this helper when the write fails; the test is marked as failed but
    // runs on.
    void SetAttribute(const char* user, VEV_ATTR_ID id, uint32_t type, const void* value, uint32_t count)
    {
        uint32_t offset = 0;
        uint32_t flags = VEV_ATTR_REPLACE;
        ASSERT_EQ(VevSetSDvAttr(&session, user, VEV_CLASS_USER, &id, type, &offset, count, value, &flags), VEV_OK);
    }

    void SetText(const char* user, VEV_ATTR_ID id, const std::string& text)
    {
        // The terminator is stored as part of the value, hence the + 1.
        SetAttribute(user, id, VEV_ATTR_STRING, text.c_str(), text.size() + 1);
    }

    VEV_DV_SESS session{};
};

} // namespace test

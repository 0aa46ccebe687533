// A session with directory assistance, and what the list box's tests and the dialogs' tests both ask of a list.
#pragma once

#include "orvex/dvda_dialogs.h"
#include "platform/base/strings.h"
#include "tests/support/lab_test.h"

namespace test {

constexpr lab::Target kGetNames{35, 3};
constexpr lab::Target kGetData{35, 7};
constexpr lab::Target kGetIndex{35, 8};

class AssistanceTest : public AdminTest {
protected:
    AssistanceTest()
    {
        WritePrivateProfileStringA("DVDA", nullptr, nullptr, "ORVEX.INI");
        EXPECT_EQ(VevStartDvdaSession(nullptr, &session), VEV_OK);
    }
    ~AssistanceTest() override { VevEndDvdaSession(session); }

    /// They are named as User gives them.
    void AddUsers(int count) const { lab.Command("directory.add-users", "Sales@Acme", count); }
    static std::string User(int number) { return base::Format("User%05d@Sales@Acme", number); }

    static std::string CaretOf(HWND list)
    {
        char name[VEV_NAME_SIZE] = "";
        SendMessageA(list, DLM_GETCARETTEXT, 0, reinterpret_cast<LPARAM>(name));
        return name;
    }

    /// The names from the caret on, as far as a key leads.
    static std::vector<std::string> Walk(HWND list, UINT key = VK_DOWN, size_t most = SIZE_MAX)
    {
        std::vector<std::string> names;
        while (names.size() < most && (names.empty() || names.back() != CaretOf(list))) {
            names.push_back(CaretOf(list));
            if (names.size() < most)
                SendMessageA(list, WM_KEYDOWN, key, 0);
        }
        return names;
    }

    VEV_DVDA_SESSION session = nullptr;
};

} // namespace test

// Calls the user module as the console does, and looks at the directory through objects of its own.
#pragma once

#include "automation/client/attribute_view_driver.h"
#include "modules/user/resource.h"
#include "tests/automation/object_test.h"
#include "tests/modules/module_host.h"
#include "tests/support/window_driver.h"

namespace test {

using testing::HasSubstr;
using testing::Not;

constexpr lab::Target kReplaceRecord{15, 1};

class UserModule : public ObjectTest {
protected:
    Window OpenSheet(const char* name, const std::string& tab = {}, int page = console::kDefaultPage)
    {
        host.Show("ShowProperties", name, page);
        const Window sheet = Window::Await(std::string("User Properties of ") + name);
        if (!tab.empty())
            sheet.ShowTab(tab);
        return sheet;
    }

    Window OpenWizard(const char* container = "Sales@Acme")
    {
        // The console does this for all objects of its process.
        m_attributeView.SetPathnameToFile("C:\\Lab\\orvex.avd");
        host.Show("ShowWizard", container);
        return Window::Await("New User");
    }

    /// Presses a button that is answered with a message.
    static std::string Refusal(const Window& window, UINT button = IDOK)
    {
        window.Click(button);
        return AnswerMessageBox();
    }

    static std::string ErrorText(int32_t status)
    {
        CDirvaleUserDriver object;
        object.SetObjectErrorCode(status);
        return object.ErrorString();
    }

    /// Sets security that is the user's own, or the group's.
    template <typename Driver>
    static void Secure(Driver object, const std::function<void(std::type_identity_t<Driver>&)>& change)
    {
        change(object);
        object.SetTypeOfSecurity(std::is_same_v<Driver, CDirvaleUserDriver> ? kUserSecurity : kGroupSecurity);
        ASSERT_TRUE(object.CommitChanges()) << object.ErrorString();
    }

    static Texts WeekOf(const char* name)
    {
        const auto user = User(name);
        Texts days;
        for (int16_t day = kSunday; day <= kSaturday; ++day)
            days.push_back(user.LoginTimes(day));
        return days;
    }

    static std::vector<LoginLocation> LocationsOf(const char* name)
    {
        auto user = User(name);
        std::vector<LoginLocation> places;
        while (const auto place = user.ReadNextLocRestriction())
            places.push_back(*place);
        return places;
    }

    static std::string ProfileOf(const char* name)
    {
        int16_t position = 0;
        return User(name).ReadProfileData(position, 2 * VEV_PROFILE_SIZE).value_or("unreadable");
    }

    std::string PasswordOf(const char* name) const { return lab.Command("directory.password", name); }

    size_t DirectoryWrites() const
    {
        size_t count = 0;
        for (const lab::Target write : {kReplaceRecord, kAddRecord, kDeleteRecord, kWriteAttribute})
            count += lab.Requests(write).size();
        return count;
    }

    ModuleHost host{"ZelUser"};

private:
    CAttrViewDefinitionDriver m_attributeView;
};

} // namespace test

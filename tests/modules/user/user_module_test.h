// Calls the user module as the console does, and looks at the directory through objects of its own.
#pragma once

#include "automation/client/attribute_view_driver.h"
#include "modules/user/resource.h"
#include "tests/modules/object_module_test.h"

namespace test {

// Base of the tests for the user module. The static readers build a new user object at each call,
// so they return what is stored and not what a sheet or an earlier object still holds.
class UserModule : public ObjectModuleTest {
protected:
    UserModule() : ObjectModuleTest("ZelUser") {}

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

    // Returns seven texts, from Sunday to Saturday. A day without times gives an empty text.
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
        // Each read moves the object on to its next restriction, so the object cannot be const and
        // a new one is needed to start from the first.
        auto user = User(name);
        std::vector<LoginLocation> places;
        while (const auto place = user.ReadNextLocRestriction())
            places.push_back(*place);
        return places;
    }

    static std::string ProfileOf(const char* name)
    {
        // The buffer is twice the usual size, so a profile that is too long can be read too. A
        // failed read gives a word of its own and cannot be taken for an empty profile.
        int16_t position = 0;
        return User(name).ReadProfileData(position, 2 * VEV_PROFILE_SIZE).value_or("unreadable");
    }

    std::string PasswordOf(const char* name) const { return lab.Command("directory.password", name); }

private:
    CAttrViewDefinitionDriver m_attributeView;
};

} // namespace test

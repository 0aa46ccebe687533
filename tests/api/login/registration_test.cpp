/*
 * Checks what a login records about the computer itself in the directory. The fixture puts the
 * name PC1 into the registry, the login completes and registers it, and Read and Write look at or
 * alter the attributes of that object. When the stored adapter is another machine's, the login
 * stops at a dialog, which the tests answer from a second thread of control. The session is
 * prepared before anyone has logged in, and is used only afterwards.
 */
#include "lab/shared/host_calls.h"
#include "lib/api/resources/resource.h"
#include "lib/wire/port.h"
#include "platform/base/registry.h"
#include "tests/api/login/login_test.h"
#include "tests/support/window_driver.h"

namespace {

using lab::kAdministrator;

constexpr char kComputer[] = "PC1@Sales@Acme";
constexpr VEV_ATTR_ID kProduct{18, 0};
constexpr VEV_ATTR_ID kAdapter{18, 2};
constexpr VEV_ATTR_ID kLoginTime{18, 7};
// Holds the user who registered the name: a later login on the same computer leaves it alone, and
// taking the name over replaces it.
constexpr VEV_ATTR_ID kLastUser{0, 4017};

class Registration : public test::LoginTest {
protected:
    Registration()
    {
        settings.WriteString("Name", "PC1");
        VevInitDvSession(VEV_CHARSET_LATIN1, nullptr, &session);
    }
    ~Registration() override { settings.DeleteValue("Name"); }

    // A failure of any kind reads as "none". The count is the size of the buffer on the way in and
    // the length of the value on the way out, so zero bytes inside the value are kept.
    std::string Read(VEV_ATTR_ID id, const char* computer = kComputer)
    {
        char value[300];
        uint32_t type = VEV_ATTR_BINARY, offset = 0, count = sizeof value, flags = 0;
        if (VevGetSDvAttr(&session, computer, VEV_CLASS_SERVICE, &id, &type, &offset, &count, value, &flags))
            return "none";
        return {value, count};
    }

    void Write(VEV_ATTR_ID id, std::string_view value)
    {
        uint32_t offset = 0, flags = VEV_ATTR_REPLACE;
        ASSERT_EQ(VevSetSDvAttr(&session, kComputer, VEV_CLASS_SERVICE, &id, VEV_ATTR_BINARY, &offset, value.size(),
                                value.data(), &flags),
                  VEV_OK);
    }

    /// Leaves the name registered by Ann for another adapter, and nobody logged in.
    void GiveTheNameAway()
    {
        ASSERT_EQ(LogIn(test::kAnn), VEV_OK);
        // The login has just stored this machine's adapter; replacing it makes the next login take
        // the name for another's.
        Write(kAdapter, "other!");
        ASSERT_EQ(VevPcLogout(), VEV_OK);
    }

    template <typename Answer>
    void LogInAndAnswer(const Answer& answer)
    {
        // The login waits for the dialog to be answered, so it runs in the background. It must be
        // over when this function returns, because the callers then read what it wrote.
        const test::Background login([&] { EXPECT_EQ(LogIn(kAdministrator), VEV_OK); });
        answer(test::Window::Await("Computer Name in Use"));
    }

    const base::RegistryKey settings = base::RegistryKey::Create(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar\\Computer");
    VEV_DV_SESS session;
};

TEST_F(Registration, DescribesANewComputerAndLaterOnlyNotesLogins)
{
    const VEV_PORT address = lab.PortOf("S1", 3);
    settings.Write("NetAddress", REG_BINARY, &address, sizeof address);
    ASSERT_EQ(LogIn(test::kAnn), VEV_OK);
    EXPECT_EQ(settings.ReadString("Name"), kComputer);

    uint16_t type = 0;
    ASSERT_EQ(VevGetSDvSvc(&session, kComputer, nullptr, nullptr, nullptr, nullptr, &type), VEV_OK);
    EXPECT_EQ(type, VEV_SVC_TYPE_PC_BASED);
    EXPECT_EQ(Read(kLastUser), test::kAnn);
    // The value has 260 bytes, and those from 43 on are zero.
    EXPECT_EQ(Read(kProduct).substr(43), std::string(217, '\0'));
    // The length is given because the zero bytes would otherwise end the text: four numbers of
    // four bytes and one more byte make 17.
    EXPECT_EQ(Read({18, 5}), std::string("\x08\0\0\0\x38\0\0\0\x32\0\0\0\xff\xff\xff\xff\0", 17));
    VEV_PORT recorded{};
    EXPECT_EQ(VevGetSSppPort(&session, kComputer, &recorded, nullptr, nullptr), VEV_OK);
    EXPECT_EQ(recorded, address);

    // A value of the wrong length shows whether the second login writes the time again; it is 48
    // bytes long afterwards, while the user stays the first one.
    Write(kLoginTime, "old");
    VevPcLogout();
    ASSERT_EQ(LogIn(kAdministrator), VEV_OK);
    EXPECT_EQ(Read(kLastUser), test::kAnn);
    EXPECT_EQ(Read(kLoginTime).size(), 48u);
}

TEST_F(Registration, LeavesAnotherMachinesNameOrTakesItOver)
{
    GiveTheNameAway();
    LogInAndAnswer([](const test::Window& dialog) {
        EXPECT_EQ(dialog.Text(IDC_COMPUTER_NAME), kComputer);
        EXPECT_EQ(dialog.Text(IDC_FORMER_USER), test::kAnn);
        EXPECT_FALSE(dialog.IsEnabled(IDC_USE_TYPED_NAME));
        dialog.Focus(IDC_TAKE_OVER);
        EXPECT_TRUE(dialog.IsVisible(IDC_TAKE_OVER_MARK));
        EXPECT_FALSE(dialog.IsVisible(IDC_LEAVE_MARK));
        dialog.Screenshot("computer_name_in_use");
        // Leaving the name changes nothing in the directory, which is why the next login asks the
        // same question again.
        dialog.CloseWith(IDC_LEAVE_NAME);
    });
    EXPECT_EQ(Read(kAdapter), "other!");
    EXPECT_EQ(Read(kLastUser), test::kAnn);

    VevPcLogout();
    LogInAndAnswer([](const test::Window& dialog) { dialog.CloseWith(IDC_TAKE_OVER); });
    EXPECT_NE(Read(kAdapter), "other!");
    EXPECT_EQ(Read(kLastUser), kAdministrator);
}

TEST_F(Registration, TriesATypedNameAtOnce)
{
    GiveTheNameAway();
    LogInAndAnswer([](const test::Window& dialog) {
        dialog.Type(IDC_COMPUTER_NAME, "PC2");
        dialog.CloseWith(IDC_USE_TYPED_NAME);
    });
    // The short name typed in the dialog is completed like the first one and registered within the
    // same login, while the old object keeps its user.
    EXPECT_EQ(settings.ReadString("Name"), "PC2@Sales@Acme");
    EXPECT_EQ(Read(kLastUser, "PC2@Sales@Acme"), kAdministrator);
    EXPECT_EQ(Read(kLastUser), test::kAnn);
}

TEST_F(Registration, DoesNotTouchAnObjectThatIsNoComputer)
{
    ASSERT_EQ(LogIn(kAdministrator), VEV_OK);
    // With another product the object no longer counts as a computer, so the next login succeeds
    // but leaves the old time standing and reports one event.
    Write(kProduct, "Service Object");
    Write(kLoginTime, "old");
    VevPcLogout();
    ASSERT_EQ(LogIn(kAdministrator), VEV_OK);
    EXPECT_EQ(Read(kLoginTime), "old");
    EXPECT_THAT(lab::HostCalls("event"), testing::ElementsAre(testing::HasSubstr("PC1@Sales@Acme :=1015")));
}

} // namespace

/*
 * Maps drives and printer ports as a logged-in user and compares three views of the result: the
 * toolkit's own answer, the letter that Windows knows, and the files behind it. The fixture logs
 * in before each test and out after it, and the logout is also what ends the mappings. Several
 * tests are about the two views drifting apart, as when files are open, the redirector has lost a
 * mapping or the credential has vanished.
 */
#include "orvex/print_backend.h"
#include "platform/base/files.h"
#include "tests/api/login/login_test.h"
#include "tests/support/fenced.h"

namespace {

// Drives are numbered from 1 for A, so C is 3 and F is 6.
constexpr uint32_t kDriveC = 3;
constexpr uint32_t kDriveF = 6;
constexpr char kDocs[] = "Docs@Sales@Acme";

// Asks for the device name only, so it finds a letter even when nothing behind it can be opened.
// The name is given without a backslash, and a result of zero means that there is no such letter.
bool HasLetter(const char* drive)
{
    char target[MAX_PATH];
    return QueryDosDeviceA(drive, target, sizeof target);
}

class Mappings : public test::LoginTest {
protected:
    // EXPECT is used because ASSERT returns from the function, which a constructor does not allow.
    Mappings() { EXPECT_EQ(LogIn(test::kAnn), VEV_OK); }
    ~Mappings() override { VevPcLogout(); }
};

TEST_F(Mappings, MakeDrivesThatOpenAndCanBeRemapped)
{
    ASSERT_EQ(VevSetDriveMapping(kDriveF, kDocs, "\\plans"), VEV_OK);
    ASSERT_TRUE(base::WriteWholeFile("F:\\plan.txt", "grow"));
    const test::Fenced<char> service(VEV_NAME_SIZE), root(VEV_DRIVE_ROOT_SIZE);
    ASSERT_EQ(VevGetDriveMapping(kDriveF, service, root), VEV_OK);
    EXPECT_STREQ(service, kDocs);
    EXPECT_STREQ(root, "\\plans");

    // Without a root the drive starts at the top of the service, so the file written as
    // F:\plan.txt is now found one folder down, in plans.
    ASSERT_EQ(VevSetDriveMapping(kDriveF, kDocs, nullptr), VEV_OK);
    EXPECT_EQ(base::ReadWholeFile("F:\\plans\\plan.txt"), "grow");

    ASSERT_EQ(VevDeleteDriveMapping(kDriveF, false), VEV_OK);
    EXPECT_FALSE(HasLetter("F:"));
    EXPECT_FALSE(base::FolderExists("F:\\"));
    EXPECT_NE(VevGetDriveMapping(kDriveF, service, root), VEV_OK);
}

TEST_F(Mappings, TakeTheHighestFreeDriveAndNoForeignOne)
{
    // Zero leaves the choice of the drive to the call, which writes its number back.
    uint32_t drive = 0;
    ASSERT_EQ(VevSetDriveMappingEx(&drive, "Orvex Files", "", false, VEV_MAPPING_SYSTEM_DRIVE), VEV_OK);
    EXPECT_EQ(drive, uint32_t{VEV_DRIVE_Z});
    VEV_PORT port;
    EXPECT_EQ(VevGetDriveZPort(&port), VEV_OK);

    EXPECT_EQ(VevSetDriveMapping(kDriveC, kDocs, ""), VEV_DRIVE_IN_USE);
    // An empty service asks for the end of a mapping. For a local disk that succeeds with nothing
    // done, while deleting the drive is refused even with true.
    EXPECT_EQ(VevSetDriveMapping(kDriveC, "", ""), VEV_OK);
    EXPECT_NE(VevDeleteDriveMapping(kDriveC, true), VEV_OK);
    EXPECT_TRUE(HasLetter("C:"));

    // A mapping that fails must not leave a letter behind.
    EXPECT_NE(VevSetDriveMapping(kDriveF, "Nothing@Sales@Acme", ""), VEV_OK);
    EXPECT_FALSE(HasLetter("F:"));
}

TEST_F(Mappings, WithOpenFilesKeepTheirLettersUntilLogout)
{
    ASSERT_EQ(VevSetDriveMapping(kDriveF, kDocs, ""), VEV_OK);
    ASSERT_EQ(VevSetDriveMappingProtection(kDriveF, true), VEV_OK);
    // Two files on F and one under the number 255 make the total of three that drive 0 reports.
    lab.Command("drives.open-files", kDriveF, 2);
    lab.Command("drives.open-files", 255, 1);
    EXPECT_EQ(VevGetOpenFileCount(0), 3u);

    uint32_t drive = kDriveF;
    EXPECT_EQ(VevDeleteDriveMapping(drive, false), VEV_DRIVE_HAS_OPEN_FILES);
    // Mapping to an empty name is another way to delete, and open files stop it just the same.
    EXPECT_EQ(VevSetDriveMappingEx(&drive, "", "", false, VEV_MAPPING_USUAL), VEV_DRIVE_HAS_OPEN_FILES);
    EXPECT_TRUE(HasLetter("F:"));

    ASSERT_EQ(VevPcLogout(), VEV_OK);
    EXPECT_FALSE(HasLetter("F:"));
    // Starts as 1, so the zero below shows that the call wrote it and that logging out ended the
    // protection.
    uint32_t isProtected = 1;
    EXPECT_EQ(VevGetDriveMappingProtection(kDriveF, &isProtected), VEV_OK);
    EXPECT_EQ(isProtected, 0u);
    EXPECT_NE(VevGetDriveMapping(kDriveF, nullptr, nullptr), VEV_OK);
}

TEST_F(Mappings, ThatTheRedirectorHasForgottenGiveTheirLetterBack)
{
    ASSERT_EQ(VevSetDriveMapping(kDriveF, kDocs, ""), VEV_OK);
    // The lab loses the mapping but Windows keeps the letter. Deleting then reports a failure and
    // still has to remove the letter.
    lab.Reset();
    EXPECT_TRUE(HasLetter("F:"));
    EXPECT_NE(VevDeleteDriveMapping(kDriveF, false), VEV_OK);
    EXPECT_FALSE(HasLetter("F:"));
}

TEST_F(Mappings, OfPrintersTakeEitherSpellingOfAPortAndEndAtLogout)
{
    // The test plays the print redirector, which has to take the back end's signals.
    constexpr uint32_t kSecondPort = 1;
    // The event is named after port number 2, while PsbGetSignal counts from zero and knows the
    // same port as 1.
    const auto eventName = base::Format(VEV_PSB_EVENT_FORMAT, 2);
    const base::KernelHandle wakeUp(CreateEventA(nullptr, FALSE, FALSE, eventName.c_str()));
    char queue[VEV_NAME_SIZE];
    uint32_t isProtected = 0;
    ASSERT_EQ(VevSetPrinterMapping("lpt2", "laser"), VEV_OK);
    EXPECT_EQ(PsbGetSignal(kSecondPort), uint32_t{VEV_PSB_SIGNAL_START});
    ASSERT_EQ(VevSetPrinterMappingProtection("lpt2", true), VEV_OK);
    ASSERT_EQ(VevGetPrinterMapping("LPT2:", queue), VEV_OK);
    EXPECT_STREQ(queue, "Laser@Sales@Acme");
    ASSERT_EQ(VevGetPrinterMappingProtection("LPT2:", &isProtected), VEV_OK);
    EXPECT_NE(isProtected, 0u);
    for (const char* port : {"LPT4", "LPT", "LPT22", "COM1"})
        EXPECT_EQ(VevGetPrinterMapping(port, queue), VEV_CLIENT_ERROR) << port;

    ASSERT_EQ(VevPcLogout(), VEV_OK);
    EXPECT_EQ(VevGetPrinterMapping("LPT2", queue), VEV_PRINTER_NOT_MAPPED);
    EXPECT_STREQ(queue, "");
}

TEST_F(Mappings, EndAtTheNextLoginWhenTheCredentialWasLost)
{
    ASSERT_EQ(VevSetDriveMapping(kDriveF, kDocs, ""), VEV_OK);
    ASSERT_EQ(VevSetDriveMappingProtection(kDriveF, true), VEV_OK);
    // 16 bytes are the 15 characters and the terminator.
    ASSERT_EQ(VevSetGlobalVar(VEV_VAR_MAIL_SETTING, "Mail@Sales@Acme", 16), VEV_OK);
    lab.LogOut();

    // The login of the next user has to clear what kAnn left, including the protected drive.
    ASSERT_EQ(LogIn(test::kSam), VEV_OK);
    EXPECT_NE(VevGetDriveMapping(kDriveF, nullptr, nullptr), VEV_OK);
    EXPECT_FALSE(HasLetter("F:"));
    char mail[VEV_NAME_SIZE];
    EXPECT_EQ(VevGetGlobalVar(VEV_VAR_MAIL_SETTING, mail, sizeof mail), VEV_OK);
    EXPECT_STREQ(mail, "");
}

} // namespace

/*
 * Works the property pages for network folders, files, services and printers, and checks the
 * outcome by reading rights lists or registry values back. The fixture maps F: to a file service
 * that holds one file; CountPages only counts the pages made for a path, while Properties shows
 * them in a sheet of their own, run in the background. Several tests spoil, delay or replace the
 * reply to a rights message after letting a given number pass. They therefore depend on how many
 * messages a page sends and in which order.
 */
#include "client/shell/property_sheets/resources/resource_ids.h"
#include "lab/hosts/shell/shell_host.h"
#include "lab/shared/drives.h"
#include "lab/shared/host_calls.h"
#include "orvex/devices.h"
#include "orvex/files.h"
#include "orvex/print.h"
#include "orvex/print_queues.h"
#include "platform/base/library.h"
#include "platform/base/wide_strings.h"
#include "tests/support/lab_test.h"
#include "tests/support/message_boxes.h"
#include "tests/support/staged_files.h"
#include "tests/support/window_driver.h"

#include <gmock/gmock.h>
#include <winnetwk.h>

namespace test {
namespace {

using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

// The message at which the spoiled, delayed and replaced replies of these tests are aimed.
constexpr lab::Target kRightsMessage{lab::kRedirectorInterface, VEV_RDR_ACCESS_RIGHTS};

// Drives count from 1 for A:, so F: is 6 and Y: is 25.
constexpr uint32_t kDriveF = 6;
constexpr uint32_t kDriveY = 25;
constexpr char kDocs[] = "Docs@Sales@Acme";
constexpr char kFolder[] = "F:\\plans";
constexpr char kFile[] = "F:\\plans\\q4\\budget.txt";
// Bits of a rights mask: 0x15, expected for the group below, holds both of these and 0x04.
constexpr uint32_t kRead = 0x01;
constexpr uint32_t kExecute = 0x10;

// A path that starts with two backslashes is selected as a network share. Anything else is
// selected as a file, printer names included.
lab::Selection Select(const std::string& path)
{
    return path.starts_with("\\\\") ? lab::SelectNetResource(lab::NetResourceBytes(RESOURCEDISPLAYTYPE_SHARE, path))
                                    : lab::SelectFile(path);
}

/// As the Properties command of the shell's menu does.
void OpenInShell(const std::string& path)
{
    // The child id found below points into this list and is not freed by itself, so the list has
    // to live until the menu has been made.
    const base::Handle<PIDLIST_ABSOLUTE, ILFree> item(ILCreateFromPathW(base::Widen(path).c_str()));
    appfw::ComPtr<IShellFolder> parent;
    PCUITEMID_CHILD child = nullptr;
    appfw::ComPtr<IContextMenu> menu;
    ASSERT_EQ(SHBindToParent(item.Get(), IID_IShellFolder, parent.ReceiveUntyped(), &child), S_OK);
    ASSERT_EQ(parent->GetUIObjectOf(nullptr, 1, &child, IID_IContextMenu, nullptr, menu.ReceiveUntyped()), S_OK);
    CMINVOKECOMMANDINFO command{.cbSize = sizeof command, .lpVerb = "properties"};
    menu->InvokeCommand(&command);
}

/// The sheet of the extension's pages alone.
class Properties : public Window {
public:
    // The window exists only once the background run has begun, so the base starts out empty and
    // is assigned in the body. The path is captured by value, because the argument may be a
    // temporary that is gone while the sheet is still open.
    explicit Properties(const std::string& path)
        : Window(nullptr), m_shell([path] { lab::ShowPages("Network", lab::CollectPages(Select(path))); })
    {
        Window::operator=(Await("Network Properties"));
    }

private:
    Background m_shell;
};

class PropertySheets : public AdminTest {
protected:
    PropertySheets()
    {
        PlaceFile(lab::VolumePath(kDocs, "plans\\q4\\budget.txt"), "");
        EXPECT_EQ(VevSetDriveMapping(kDriveF, kDocs, ""), VEV_OK);
        // Taken after F: is mapped and compared before F: is unmapped, so that any difference
        // comes from the test itself.
        m_drives = GetLogicalDrives();
    }

    ~PropertySheets() override
    {
        EXPECT_EQ(GetLogicalDrives(), m_drives) << "a temporary drive stayed behind";
        VevDeleteDriveMapping(kDriveF, TRUE);
    }

    static size_t CountPages(const std::string& path)
    {
        const appfw::OleApartment apartment;
        const auto pages = lab::CollectPages(Select(path));
        // Pages that were not handed to a sheet have to be destroyed by their collector.
        std::ranges::for_each(pages, DestroyPropertySheetPage);
        return pages.size();
    }

    // The list is zeroed first, so a failed read is reported with its path and then yields an
    // empty list instead of stray bytes.
    static VEV_ACCESS_RIGHTS_LIST ListOf(const char* path)
    {
        VEV_ACCESS_RIGHTS_LIST list{};
        EXPECT_EQ(VevGetAccessRightsList(path, VEV_VIEW_NATIVE, &list), VEV_OK) << path;
        return list;
    }

    /// A coming message to the file service gets a reply that makes no sense.
    void SpoilRightsMessage(uint32_t skip) const { lab.ReplaceNext(kRightsMessage, "00", {.skip = skip}); }

private:
    DWORD m_drives;
};

TEST_F(PropertySheets, AreOfferedForWhatBelongsToTheNetwork)
{
    // A folder has the two rights pages and the two for new files, and a file has the rights pages
    // alone. The root of a service gets one more, the page about the service, which is all that a
    // print service has. Win32 drops the trailing dot of "F:\plans.", so a careless lookup would
    // take it for the folder.
    const std::pair<const char*, size_t> kCases[] = {
        {kFolder, 4},
        {kFile, 2},
        {"F:\\", 5},
        {"\\\\Dirvale\\Docs@Sales@Acme", 5},
        {"\\\\Dirvale\\Docs@Sales@Acme\\plans", 4},
        {"\\\\Dirvale\\Laser@Sales@Acme", 1},
        {"\\\\Dirvale\\Sales@Acme", 0},
        {"F:\\missing", 0},
        {"F:\\plans.", 0},
        {"C:\\windows", 0},
        {"No such printer", 0},
    };
    for (const auto& [path, pages] : kCases)
        EXPECT_EQ(CountPages(path), pages) << path;

    // The user's rights take two messages, and then the list is read.
    for (const uint32_t skip : {0, 2}) {
        SpoilRightsMessage(skip);
        EXPECT_EQ(CountPages(kFolder), 0u) << skip;
    }
    // So does each question about the drive: a folder would lose the rights that an old one does not have.
    for (const uint32_t skip : {0, 1}) {
        lab.Command("rights.fail-level", skip);
        EXPECT_EQ(CountPages(kFolder), 0u) << skip;
    }
    // At this level the four pages of the folder shrink to two.
    lab.Command("rights.set-level", 40);
    EXPECT_EQ(CountPages(kFolder), 2u) << "on an old drive";
    // The pages counted above are all destroyed by now, so an object left behind by any of them
    // would show here as S_FALSE.
    EXPECT_EQ(base::FindExport<decltype(DllCanUnloadNow)>(LoadLibraryA("ORXPSH.DLL"), "DllCanUnloadNow")(), S_OK);
}

TEST_F(PropertySheets, InTheRealShellCopyAFoldersRightsBelowAndLeaveTheUsersDrivesAlone)
{
    // Y: plays a mapping of the user's own. It must come through the copying unchanged, whatever
    // temporary drives the sheet needs.
    ASSERT_EQ(VevSetDriveMapping(kDriveY, "Manuals@Support@Acme", ""), VEV_OK);
    {
        const Background shell([] { OpenInShell(kFolder); });
        const Window sheet = Window::Await("plans");
        // "General" comes from the shell itself; the other four are the extension's pages.
        EXPECT_THAT(sheet.Tabs(), ElementsAre("General", "Rights", "More Rights", "New Files", "New Files: More"));
        sheet.ShowTab("Rights");
        EXPECT_EQ(sheet.Text(IDC_OWNER), "AdminList@Sales@Acme");
        EXPECT_FALSE(sheet.IsEnabled(kApplyButton));
        sheet.Check(IDC_WORLD_READ);
        sheet.Check(IDC_COPY_BELOW);
        sheet.Screenshot("access-rights");
        sheet.CloseWith(IDOK);
    }
    char service[VEV_NAME_SIZE] = "";
    VevGetDriveMapping(kDriveY, service, nullptr);
    EXPECT_STREQ(service, "Manuals@Support@Acme");
    VevDeleteDriveMapping(kDriveY, TRUE);

    // The lab lets what has no list of its own follow its folder.
    VEV_ACCESS_RIGHTS_LIST folder = ListOf(kFolder);
    EXPECT_EQ(folder.worldRights.first, kRead);
    EXPECT_EQ(folder.groupRights.first, 0x15u) << "with the bit that the page does not show";
    // Taking the right from the folder again tells a copied list from one that merely follows the
    // folder. The subfolder and the file keep the read bit only if the sheet gave them lists of
    // their own.
    folder.worldRights = {};
    ASSERT_EQ(VevSetAccessRightsList(kFolder, &folder), VEV_OK);
    EXPECT_EQ(ListOf("F:\\plans\\q4").worldRights.first, kRead);
    EXPECT_EQ(ListOf(kFile).worldRights.first, kRead);
}

TEST_F(PropertySheets, EditOneListThroughAllPagesAndCheckOnlyEditedNames)
{
    ASSERT_EQ(VevAddDvUser("Ren\xE9@Sales@Acme", "secret", "", "", 1), VEV_OK);
    VEV_ACCESS_RIGHTS_LIST list = ListOf(kFolder);
    // This owner is never created here. The saves below can succeed only if a name that nobody
    // edited is passed on without a lookup.
    base::CopyText(list.owner, "Gone@Sales@Acme");
    ASSERT_EQ(VevSetAccessRightsList(kFolder, &list), VEV_OK);

    const Properties sheet(kFolder);
    sheet.ShowTab("More Rights");
    // Names are checked when their page is left. Each of these brings up a message that quotes the
    // name, and the sheet stays on the page: a name without its other parts, an unknown user, a
    // pattern that is too wide, an unknown group, and a service in place of a user.
    for (const char* refused : {"Ann", "Nobody@Sales@Acme", "*@*@*", "*@Nowhere@Acme", kDocs}) {
        sheet.Type(IDC_ENTRY(0), refused);
        sheet.ShowTab("Rights");
        EXPECT_THAT(AnswerMessageBox(), HasSubstr(base::Format("\n\t\"%s\"", refused)));
        EXPECT_EQ(sheet.CurrentTab(), "More Rights");
    }
    sheet.Type(IDC_ENTRY(0), "*@support@acme");
    // Slot 1 is left empty on purpose. The entries close up when the page is left, so this name
    // turns up in slot 1 of the next page, in the spelling of its account.
    sheet.Type(IDC_ENTRY(2), "ren\xE9@sales@acme");
    sheet.Check(IDC_ENTRY_READ(2));
    sheet.Type(IDC_ENTRY(3), "*@*@acme");
    sheet.Type(IDC_ENTRY(4), "everyone@sales@acme");
    sheet.ShowTab("New Files: More");
    EXPECT_EQ(sheet.Text(IDC_ENTRY(1)), "Ren\xE9@Sales@Acme");
    EXPECT_FALSE(sheet.IsChecked(IDC_ENTRY_READ(1)));
    // The box belongs to the rights for new files, so it must change the second mask of the entry
    // and leave the first alone.
    sheet.Check(IDC_ENTRY_FOURTH(1));
    sheet.Click(kApplyButton);
    sheet.Screenshot("access-rights-entries");

    const auto entries = [] {
        const VEV_ACCESS_RIGHTS_LIST stored = ListOf(kFolder);
        Texts texts;
        for (const VEV_RIGHTS_ENTRY& entry : std::span(stored.entries, stored.entryCount))
            texts.push_back(
                base::Format("%s %u %X %X", entry.name, entry.type, entry.rights.first, entry.rights.second));
        return texts;
    };
    // The numbers are the type, the rights and the rights for new files. The accented user has
    // type 1, read (1) from "More Rights" and 10 from the fourth box of "New Files: More". The
    // toolkit gives names in the OEM code page, where the accented letter is 82 and not E9.
    EXPECT_THAT(entries(), ElementsAre("*@Support@Acme 2 0 0", "Ren\x82@Sales@Acme 1 1 10", "*@*@Acme 4 0 0",
                                       "Everyone@Sales@Acme 8 0 0"));

    // An emptied name removes the whole entry, even on the page for new files, as all pages edit
    // one list.
    sheet.Type(IDC_ENTRY(0), "");
    SpoilRightsMessage(0);
    sheet.Click(IDOK);
    EXPECT_EQ(AnswerCaptionedMessageBox().caption, "SETARL");
    // The failed save left the sheet open with its changes, so a second OK has to store them.
    sheet.CloseWith(IDOK);
    EXPECT_THAT(entries(), ElementsAre("Ren\x82@Sales@Acme 1 1 10", StartsWith("*@*"), StartsWith("Everyone")));
    EXPECT_STREQ(ListOf(kFolder).owner, "Gone@Sales@Acme");
}

TEST_F(PropertySheets, WriteNothingWithoutAChangeAndAFilesEntriesWithOne)
{
    {
        const Properties sheet(kFile);
        // Set only after the sheet has read its list, this waits for the next rights message. The
        // box is checked and cleared again, so closing must send none, and the spoiled reply is
        // left for the direct call below.
        SpoilRightsMessage(0);
        sheet.Check(IDC_WORLD_READ);
        sheet.ShowTab("More Rights");
        sheet.ShowTab("Rights");
        sheet.Check(IDC_WORLD_READ, false);
        sheet.CloseWith(IDOK);
    }
    VEV_ACCESS_RIGHTS_LIST unused;
    EXPECT_NE(VevGetAccessRightsList(kFile, VEV_VIEW_NATIVE, &unused), VEV_OK) << "no message was sent before";

    const Properties sheet(kFile);
    EXPECT_FALSE(sheet.IsVisible(IDC_COPY_BELOW));
    sheet.ShowTab("More Rights");
    sheet.Type(IDC_ENTRY(0), "Ann@Sales@Acme");
    // The fourth box stands for bit 0x10, which is read back as kExecute.
    sheet.Check(IDC_ENTRY_FOURTH(0));
    sheet.CloseWith(IDOK);
    EXPECT_EQ(ListOf(kFile).entries[0].rights.first, kExecute);
}

TEST_F(PropertySheets, TakeBackARightThatWasStoredWithoutAnAnswer)
{
    const Properties sheet(kFolder);
    sheet.Check(IDC_WORLD_READ);
    // The redirector asks twice.
    lab.DelayNext(kRightsMessage, {.times = 2});
    sheet.Check(IDC_COPY_BELOW);
    sheet.Click(IDOK);
    // The folder itself got no answer, so copying has not begun, and the message must not speak of
    // files below.
    EXPECT_THAT(AnswerMessageBox(), Not(HasSubstr("below")));
    EXPECT_EQ(ListOf(kFolder).worldRights.first, kRead);
    // This brings the sheet back to the list it first read. Comparing with that list alone would
    // find nothing to write and leave the stored right in place, so an unanswered write has to
    // count as a possible change.
    sheet.Check(IDC_WORLD_READ, false);
    sheet.CloseWith(IDOK);
    EXPECT_EQ(ListOf(kFolder).worldRights.first, 0u);
}

TEST_F(PropertySheets, FinishACopyThatFailedHalfWay)
{
    // Writing back the same list gives the file one of its own. Otherwise it would follow its
    // folder and seem to have the new right without any copying.
    VEV_ACCESS_RIGHTS_LIST own = ListOf(kFile);
    ASSERT_EQ(VevSetAccessRightsList(kFile, &own), VEV_OK);
    const Properties sheet(kFolder);
    sheet.Check(IDC_WORLD_READ);
    sheet.Check(IDC_COPY_BELOW);
    sheet.ShowTab("New Files");
    // The folder takes one message, and each thing below it two.
    SpoilRightsMessage(3);
    sheet.Click(IDOK);
    EXPECT_THAT(AnswerMessageBox(), EndsWith("\nSome files and folders below may have them already."));
    // The three messages let through are the folder's one and the two for q4, so the failure
    // strikes at the file before its list changes.
    EXPECT_EQ(ListOf(kFile).worldRights.first, 0u);
    // Nothing was edited since the folder was stored, yet this OK must still do the part of the
    // copy that is missing.
    sheet.CloseWith(IDOK);
    EXPECT_EQ(ListOf(kFile).worldRights.first, kRead);
}

TEST_F(PropertySheets, CopyRightsOnlyToWhatIsBelowTheFolder)
{
    // To ANSI calls the first is "..\payroll", the second has no name but its short one, and the third is "q4".
    const std::wstring folder = L"\\\\?\\" + base::Widen(lab::VolumePath(kDocs, "plans\\"));
    CreateDirectoryW((folder + L"\xFF0E\xFF0E\xFF3Cpayroll").c_str(), nullptr);
    // This is where a walk with converted names would end up, since F:\plans\..\payroll is
    // F:\payroll.
    PlaceFile(lab::VolumePath(kDocs, "payroll\\salaries.txt"), "");
    Texts below{kFile};
    for (const wchar_t* name : {L"\x0434\x043E\x043C", L"q4."}) {
        wchar_t shortPath[MAX_PATH] = L"";
        CreateDirectoryW((folder + name).c_str(), nullptr);
        GetShortPathNameW((folder + name).c_str(), shortPath, MAX_PATH);
        // The toolkit takes ANSI paths, so these two folders are addressed by their short names;
        // "q4." by its long name would lead to q4.
        below.push_back(kFolder + ('\\' + base::FileNameOf(base::Narrow(shortPath))));
    }
    // With lists of their own these paths cannot pass the final check just by following the
    // folder.
    for (const std::string& path : below) {
        VEV_ACCESS_RIGHTS_LIST own = ListOf(path.c_str());
        ASSERT_EQ(VevSetAccessRightsList(path.c_str(), &own), VEV_OK);
    }

    const Properties sheet(kFolder);
    sheet.Check(IDC_WORLD_READ);
    sheet.Check(IDC_COPY_BELOW);
    sheet.CloseWith(IDOK);
    EXPECT_EQ(ListOf("F:\\payroll").worldRights.first, 0u);
    for (const std::string& path : below)
        EXPECT_EQ(ListOf(path.c_str()).worldRights.first, kRead) << path;
}

TEST_F(PropertySheets, StoreAndCopyAListThatWasSavedInNoKnownView)
{
    // The reply is written in hex digits, two for each byte, hence the doubled counts of zeros.
    const std::string list =
        "ff534d42 ff 0000 0000" + std::string(2 * 23, '0') + "00 a800 01 a500" + std::string(2 * 164, '0') + "00";
    // The sheet reads it with the third message and writes it with the fourth. The fifth reads what is copied.
    for (const uint32_t skip : {2, 3})
        lab.ReplaceNext(kRightsMessage, list, {.skip = skip});
    const Properties sheet(kFolder);
    sheet.Check(IDC_WORLD_READ);
    sheet.Check(IDC_COPY_BELOW);
    sheet.CloseWith(IDOK);
    EXPECT_EQ(ListOf(kFolder).worldRights.first, kRead);
}

TEST_F(PropertySheets, TakeARightAwayOnAnOldDrive)
{
    lab.Command("rights.set-level", 40);
    VEV_ACCESS_RIGHTS_LIST list{.entryCount = 2,
                                .entries = {{.rights = {0x1F, 0x1F}, .name = "Ann@Sales@Acme"},
                                            {.rights = {0x15, 0x15}, .name = "Bob@Sales@Acme"}}};
    ASSERT_EQ(VevSetAccessRightsList(kFolder, &list), VEV_OK);
    const Properties sheet(kFolder);
    // Clearing write takes 0x0A out of 0x1F and leaves 0x15. Clearing read for the second entry
    // takes the rest of its 0x15 along and leaves 0.
    sheet.Check(IDC_ENTRY_WRITE(0), false);
    sheet.Check(IDC_ENTRY_READ(1), false);
    sheet.CloseWith(IDOK);
    EXPECT_EQ(ListOf(kFolder).entries[0].rights.first, 0x15u);
    EXPECT_EQ(ListOf(kFolder).entries[1].rights.first, 0u);
}

TEST_F(PropertySheets, AreReadOnlyWithoutControlAndFindAnAccentedRoot)
{
    // The literal is split because b is a hex digit and would be read as part of the escape.
    PlaceFile(lab::VolumePath(kDocs, "\xFC"
                                     "bung\\a.txt"),
              "");
    VEV_ACCESS_RIGHTS_LIST list = ListOf(kFolder);
    base::CopyText(list.owner, "Bob@Sales@Acme");
    ASSERT_EQ(VevSetAccessRightsList("F:\\\xFC"
                                     "bung",
                                     &list),
              VEV_OK);
    // The mapping names the same folder in the OEM code page, where its first letter is 81 and not
    // FC.
    ASSERT_EQ(VevSetDriveMapping(kDriveF, kDocs,
                                 "\\\x81"
                                 "bung"),
              VEV_OK);
    // The login comes after the lists and the mapping are set up. The root now belongs to Bob, so
    // Ann can look at its rights without changing them.
    lab.LogIn("Ann@Sales@Acme");

    const Properties sheet("F:\\");
    EXPECT_EQ(sheet.Text(IDC_SERVICE_TYPE), "File service");
    sheet.ShowTab("Rights");
    EXPECT_EQ(sheet.Text(IDC_OWNER), "Bob@Sales@Acme");
    for (const int control : {IDC_OWNER, IDC_WORLD_READ, IDC_COPY_BELOW})
        EXPECT_FALSE(sheet.IsEnabled(control)) << control;
    sheet.CloseWith(IDOK);
}

TEST_F(PropertySheets, NameTheServerOfASilentService)
{
    constexpr uint16_t kDocsPort = 40;
    // The server stays up and only the port of the service is closed. The rights pages disappear,
    // but the service page still has to give the type and the server.
    lab.ClosePort("S1", kDocsPort);
    const Properties sheet("\\\\Dirvale\\docs@sales@acme");
    EXPECT_THAT(sheet.Tabs(), ElementsAre("ORVEX Service"));
    EXPECT_EQ(sheet.Text(IDC_SERVICE_NAME), kDocs);
    EXPECT_THAT(sheet.Text(IDC_STATUS_LABEL), HasSubstr("not responding"));
    EXPECT_EQ(sheet.Text(IDC_STATUS), "S1");
    EXPECT_EQ(sheet.Text(IDC_SERVICE_TYPE), "File service");
    sheet.CloseWith(IDOK);
}

TEST_F(PropertySheets, KeepAPrintersSettings)
{
    const auto printer =
        base::RegistryKey::Create(HKEY_LOCAL_MACHINE, "System\\CurrentControlSet\\control\\Print\\Printers\\Upstairs");
    printer.WriteString("Port", "\\\\Laser@Sales@Acme");
    // A port on the network is not enough; the location must also match before any page is
    // offered.
    printer.WriteString("Location", "Elsewhere");
    EXPECT_EQ(CountPages("Upstairs"), 0u);
    printer.WriteString("Location", "Tolmar ORVEX Network");
    // Opened anew on each call, so it also tells whether the key exists yet.
    const auto settings = [&] { return base::RegistryKey::Open(printer.Get(), "Tolmar"); };

    const Properties sheet("Upstairs");
    EXPECT_EQ(sheet.Text(IDC_QUEUING), "Yes");
    EXPECT_THAT(sheet.Text(IDC_DESCRIPTION), HasSubstr("Laser printers"));
    sheet.Screenshot("service-page");
    sheet.ShowTab("Print Settings");
    sheet.Screenshot("print-settings");
    EXPECT_FALSE(sheet.IsEnabled(kApplyButton));
    EXPECT_FALSE(sheet.IsEnabled(IDC_PRINT_TIME));
    sheet.Check(IDC_PRINT_AT_ONCE, false);
    // The time needs five characters from 00:00 to 23:59, with a blank allowed for a leading zero.
    // These have an hour too high, a missing place, a minute too high, and a blank in the wrong
    // place.
    for (const char* refused : {"24:00", "7:30", "12:60", "1 :30"}) {
        sheet.Type(IDC_PRINT_TIME, refused);
        sheet.Click(IDOK);
        EXPECT_THAT(AnswerMessageBox(), HasSubstr("23:59")) << refused;
    }
    EXPECT_FALSE(settings());
    sheet.Type(IDC_PRINT_TIME, " 7:30");
    // Zero is raised to the lowest value allowed, so 1 is stored.
    sheet.Type(IDC_DELETE_TIME, "0");
    // Apply is disabled once it has done its work. With the focus on it the keyboard would go
    // dead, so the focus must move on to a field.
    sheet.Focus(kApplyButton);
    sheet.Click(kApplyButton);
    EXPECT_TRUE(sheet.HasFocus(IDC_DELETE_TIME)) << "the disabled button took the keyboard with it";
    EXPECT_EQ(settings().ReadString("PrintTime"), " 7:30");
    EXPECT_EQ(settings().ReadDword("DelQTime"), 1u);

    const std::string format = sheet.Lines(IDC_PAPER_FORMAT).at(1);
    sheet.Choose(IDC_PAPER_FORMAT, format);
    sheet.Check(IDC_PRINT_BANNER, false);
    EXPECT_FALSE(sheet.IsEnabled(IDC_BANNER_TITLE));
    sheet.Item(IDC_PRINT_BANNER).Send(WM_CONTEXTMENU, reinterpret_cast<WPARAM>(sheet.Item(IDC_PRINT_BANNER).Handle()));
    EXPECT_THAT(lab::HostCalls("help"), ElementsAre(HasSubstr("help\\print.hlp")));
    sheet.CloseWith(IDOK);
    EXPECT_EQ(settings().ValueNames().size(), 8u);
    EXPECT_EQ(settings().ReadString("PaperFormat"), format);
    EXPECT_EQ(settings().ReadDword("PrintBanner"), 0u);
    EXPECT_EQ(settings().ReadDword("PrintImmediate"), 0u);
}

TEST_F(PropertySheets, KeepAPaperFormatThatABrokenOffListLacks)
{
    VEV_PRINT_SESS session;
    ASSERT_EQ(VevStartPrintSession("Laser@Sales@Acme", &session), VEV_OK);
    VEV_PAPER_FORMAT format{};
    // Enough forms to make the list run to more than one request. After the loop, format still
    // holds the last name added, which becomes the printer's saved choice.
    for (int i = 1; i <= VEV_PAPER_FORMAT_PAGE; ++i) {
        base::CopyText(format.name, base::Format("Form %d", i));
        ASSERT_EQ(VevAddPaperFormat(&session, &format), VEV_OK);
    }
    const auto printer = base::RegistryKey::Create(HKEY_LOCAL_MACHINE,
                                                   "System\\CurrentControlSet\\control\\Print\\Printers\\Downstairs");
    printer.WriteString("Port", "\\\\Laser@Sales@Acme");
    printer.WriteString("Location", "Tolmar ORVEX Network");
    const auto settings = base::RegistryKey::Create(printer.Get(), "Tolmar");
    settings.WriteString("PaperFormat", format.name);

    // The first request for the list passes and the next one fails, so the page gets a list that
    // breaks off.
    lab.FailNext({5007, 166}, VEV_DV_UNAVAILABLE, {.skip = 1});
    const Properties sheet("Downstairs");
    sheet.ShowTab("Print Settings");
    // An unrelated change makes the sheet write its settings; the format that it could not find in
    // the list must survive that.
    sheet.Check(IDC_STATUS_MESSAGES, false);
    sheet.CloseWith(IDOK);
    EXPECT_EQ(settings.ReadDword("StatusMsg"), 0u);
    EXPECT_EQ(settings.ReadString("PaperFormat"), format.name);
}

} // namespace
} // namespace test

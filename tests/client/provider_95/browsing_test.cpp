// The provider of Windows 95: its start, and where its connections and browsing differ from those of Windows NT.
#include "client/redirector/requests.h"
#include "tests/client/provider_95/windows_95.h"

namespace {

using namespace test;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

const std::string kDocs = "\\\\Dirvale\\Docs@Sales@Acme";
const std::string kPatterns = "86f697a0-0e82-11d1-a1ae-00001b27fc8c";

// Each test begins with a login made by the lab, not by a Windows logon, and switches browsing
// features on through the registry.
class Network95 : public Windows95Test {
protected:
    Network95() { lab.LogIn(); }

    // The value is a binary list of service types to be treated as file services. Writing it
    // replaces the former list by this one type.
    void AddFileCategory(DWORD type) const { client.Write("FileCategories", REG_BINARY, &type, sizeof type); }

    const base::RegistryKey browsing = base::RegistryKey::Create(HKEY_CURRENT_USER, "Software\\Tolmar\\Network");
};

TEST_F(Network95, LoadingItIntroducesTheDrivers)
{
    // The number of a registered window message is assigned at run time, so it is looked up
    // instead of being written down.
    EXPECT_THAT(introduction,
                ElementsAre(base::Format("driver stack notifies %u", RegisterWindowMessageA("OXM_SOCKETNOTIFY")),
                            "driver redirector text 0 Orvex File Redirector", StartsWith("driver redirector text 1"),
                            StartsWith("driver redirector text 2"), "driver stack text 0 Orvex Communications",
                            StartsWith("driver stack text 1")));
    // The position in the table is the index passed to NPGetCaps: index 1 must answer 0x50001, and
    // index 14, the last, 0x36.
    const DWORD expected[] = {0, 0x50001, 0x40000, 0x400, 1, 0, 7, 0, 0x980, 0, 0, 7, 1, 0, 0x36};
    for (DWORD index = 0; index < std::size(expected); ++index)
        EXPECT_EQ(network.Call("NPGetCaps", index), expected[index]) << index;
}

TEST_F(Network95, DrivesAreNeverReplacedOrForced)
{
    // Must exist before LPT1: is connected below and until it is cancelled.
    const PrintRedirectorStandIn printRedirector(1);
    // A name with the "Dirvale" prefix needs its leading backslashes, or the answer is 67, a bad
    // network name. A bare service name with a folder after a space is accepted.
    EXPECT_EQ(network.Connect("F:", "Dirvale\\Docs@Sales@Acme"), 67u);
    ASSERT_EQ(network.Connect("F:", "Docs@Sales@Acme \\a"), 0u);
    // 85 means that the device is already assigned. The list below shows that F: has kept its
    // folder.
    EXPECT_EQ(network.Connect("F:", kDocs), 85u);
    ASSERT_EQ(network.Connect("LPT1:", "\\\\Laser@Sales@Acme", kPrinter), 0u);
    const std::string printer = "LPT1: Laser@Sales@Acme 2/3/1";
    EXPECT_THAT(network.List(RESOURCE_CONNECTED, kAnyType), ElementsAre("F: " + kDocs + "\\a 1/3/1", printer));
    EXPECT_THAT(network.List(RESOURCE_CONNECTED, kPrinter), ElementsAre(printer));

    lab.Command("drives.open-files", 6, 2);
    // Even a forced cancel fails while two files are open.
    EXPECT_EQ(network.Cancel("F:", TRUE), 2250u);
    VEV_RDR_REQUEST request{.TolCmd = VEV_RDR_OPEN_FILES};
    // Asks the redirector itself, to show that the refused cancel left both files open.
    EXPECT_EQ(redirector::RedirRequest(VEV_RDR_COMMAND, VEV_RDR_FILE_SERVICE, request), 0u);
    EXPECT_EQ(request.openFiles.count, 2);
    lab.Command("drives.open-files", 6, 0);
    EXPECT_EQ(network.Cancel("F:"), 0u);
    EXPECT_EQ(network.Cancel("LPT1:"), 0u);
}

TEST_F(Network95, TheDirectoryIsATreeOfOrganizationsGroupsAndServices)
{
    browsing.WriteDword("DirvaleBrowse", 1);
    EXPECT_THAT(network.List(RESOURCE_GLOBALNET, kAnyType), ElementsAre("\\\\Acme 0/0/2", "\\\\Servers 0/0/2"));
    EXPECT_THAT(network.List(RESOURCE_GLOBALNET, kAnyType, "\\\\Acme"),
                ElementsAre("\\\\Sales@Acme 0/0/2", "\\\\Support@Acme 0/0/2"));
    EXPECT_THAT(network.List(RESOURCE_GLOBALNET, kAnyType, "\\\\Sales@Acme"),
                ElementsAre("\\\\Laser@Sales@Acme 2/3/1", kDocs + " 1/3/5"));
    // The buffer is too small for the first record, so no record comes back, just the size needed.
    EXPECT_THAT(network.List(RESOURCE_GLOBALNET, kDisk, "\\\\Acme", 2700), ElementsAre("needs 2715"));
    // 1207 means "not a container": a service that is named as connectable cannot be opened for
    // listing.
    EXPECT_THAT(network.List(RESOURCE_GLOBALNET, kDisk, kDocs, 4096, RESOURCEUSAGE_CONNECTABLE),
                ElementsAre("error 1207"));

    // The 20 new services and Docs make 21. Laser is left out because BrowseTypes admits disks
    // only, although the call asks for any type. Type 77 counts as a disk through the file
    // category.
    AddServices("Vault", 20, 77);
    AddFileCategory(77);
    browsing.WriteDword("BrowseTypes", kDisk);
    // Pages without entries must not be taken for the end of the listing.
    lab.Command("directory.empty-pages");
    EXPECT_EQ(network.List(RESOURCE_GLOBALNET, kAnyType, "\\\\Sales@Acme").size(), 21u);

    EXPECT_EQ(network.Parent(kDocs), "\\\\Sales@Acme 0/5/2");
    // A group at this level has no parent to offer, which shows as an empty record.
    EXPECT_EQ(network.Parent("\\\\Sales@Acme"), "0/0/0");
    // Inside a listing the name is shortened to its last part.
    EXPECT_EQ(network.Format(kDocs + "\\a", WNFMT_INENUM), "a");
    EXPECT_EQ(network.Format(kDocs, 0, kDocs.size()), Failure(WN_MORE_DATA, kDocs.size() + 1));
}

TEST_F(Network95, SearchPatternsAndLoginGroupsAreTheWaysIn)
{
    // Without DirvaleBrowse the root offers the search pattern instead of the organizations.
    EXPECT_THAT(network.List(RESOURCE_GLOBALNET, kAnyType), ElementsAre("*@*@* 0/0/2"));
    EXPECT_THAT(network.List(RESOURCE_CONTEXT, kAnyType), IsEmpty());
    browsing.WriteDword("DirvaleBrowse", 1);
    client.WriteString("LoginSearchGroup1", "Sales@Acme");
    // Number 2 is left out on purpose: the gap must not end the reading of the groups.
    client.WriteString("LoginSearchGroup3", "Support@Acme");
    EXPECT_THAT(network.List(RESOURCE_CONTEXT, kAnyType),
                ElementsAre("\\\\Sales@Acme 0/0/2", "\\\\Support@Acme 0/0/2", kPatterns + " 0/10/2"));
    // The patterns' container has an identifier as its remote name, and only formatting turns it
    // into readable text.
    EXPECT_EQ(network.Format(kPatterns, 0), "Dirvale Search Patterns");
    EXPECT_THAT(network.List(RESOURCE_GLOBALNET, kAnyType, kPatterns), ElementsAre("*@*@* 0/0/2"));

    AddServices("Vault", 1, 77);
    AddFileCategory(77);
    // A search returns the services' descriptions as comments, which the listing of a group does
    // not.
    EXPECT_THAT(network.List(RESOURCE_GLOBALNET, kAnyType, "*@Sales@Acme"),
                ElementsAre("\\\\Laser@Sales@Acme 2/3/1 Laser printers, second floor",
                            kDocs + " 1/3/5 Proposals, price lists and contracts",
                            "\\\\Dirvale\\Vault10@Sales@Acme 1/3/5"));
    EXPECT_THAT(network.List(RESOURCE_GLOBALNET, kDisk, "*@*@*", 3000), ElementsAre("needs 3059"));
    // Type 2 is listed as a disk although the file categories name only 77.
    AddServices("Archive", 14, 2);
    EXPECT_EQ(network.List(RESOURCE_GLOBALNET, kDisk, "Ar*@Sales@Acme").size(), 14u);
}

} // namespace

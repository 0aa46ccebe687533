#include "orvex/convert.h"
#include "orvex/login.h"
#include "orvex/mappings.h"
#include "orvex/print_backend.h"
#include "orvex/workstation.h"
#include "orvex/workstation_service.h"
#include "tests/client/dos_box/dos_test.h"
#include "tests/support/program_output.h"

namespace test {
namespace {

using namespace std::literals;
using testing::ElementsAre;
using testing::HasSubstr;

class DosServices : public DosTest {
protected:
    uint16_t Main(lab::Registers registers) { return program.Call("ORXVTolInt", registers).ax; }
    uint16_t Printer(uint16_t function, uint16_t buffer, uint16_t port = 2, uint16_t second = 0)
    {
        return Main({.dx = program.PutRecord(std::array{function, port, buffer, second}), .gs = 5});
    }
    /// A block of the file service that starts with these bytes.
    uint16_t Block(const std::string& hex)
    {
        std::array<uint8_t, 110> block{};
        std::ranges::copy(FromHex(hex), block.begin());
        return program.PutRecord(block);
    }
    std::string FarHex(uint16_t offset) const
    {
        const uint32_t address = program.Far(offset).Packed();
        return lab::ToHex({reinterpret_cast<const uint8_t*>(&address), sizeof address});
    }
    std::string Redirection(uint16_t entry)
    {
        const uint16_t local = program.Reserve(16), target = AtEnd(128);
        const auto answer = program.Call("ORXVInt21", {.bx = entry, .dx = 0x5F02, .si = local, .di = target});
        if (answer.carry)
            return "error " + std::to_string(answer.ax);
        const std::string name = program.TextAt(target);
        return std::to_string(answer.bx) + ' ' + program.TextAt(local) + name + ' ' +
               program.TextAt(target + name.size() + 1);
    }
};

TEST_F(DosServices, TheLabsProgramRunsAndOnlyTheFirstBoxStartsTheTranslator)
{
    const size_t translators = lab::HostCalls("run ORXMAP.DLL").size();
    EXPECT_THAT(OutputOf("ntvdm"), testing::ContainsRegex("G: is Docs@Sales@Acme .BX 4.\nVersion 8.56\n"
                                                          "Interrupt for request 1000:....: ping\n"));
    EXPECT_EQ(lab::HostCalls("run ORXMAP.DLL").size(), translators);
    VevDeleteDriveMapping(7, TRUE);
}

TEST_F(DosServices, RedirectsAndListsDrivesThenPrinters)
{
    const base::KernelHandle redirector(CreateEventA(nullptr, FALSE, FALSE, "VevPopprint_LPT2"));
    const auto redirect = [&](uint16_t function, const char* local, std::string_view target = "") {
        const auto answer =
            program.Call("ORXVInt21", {.dx = function, .si = program.Put(local), .di = AtEnd(128, target)});
        PsbGetSignal(1);
        EXPECT_EQ(answer.carry, answer.ax != 0);
        return answer.ax;
    };
    ASSERT_EQ(redirect(0x5F03, "LPT2", "Laser\0"sv), 0);
    EXPECT_EQ(Redirection(0), "3 LPT2:Laser@Sales@Acme ");
    ASSERT_EQ(VevSetDriveMapping(8, "Docs", std::string(120, 'p').c_str()), 0);
    ASSERT_EQ(redirect(0x5F03, "g:", "Docs@Sales@Acme\0Offers\0"sv), 0);
    EXPECT_THAT((std::array{Redirection(0), Redirection(1), Redirection(2), Redirection(3)}),
                ElementsAre("4 G:Docs@Sales@Acme Offers", "4 H:Docs@Sales@Acme " + std::string(111, 'p'),
                            "3 LPT2:Laser@Sales@Acme ", "error 18"));
    EXPECT_NE(redirect(0x5F03, "I:"), 0) << "a name without an end";
    for (const char* local : {"G:", "H:", "LPT2:"})
        EXPECT_EQ(redirect(0x5F04, local), 0);
    EXPECT_EQ(Redirection(0), "error 18");
}

TEST_F(DosServices, PrinterSettingsStayWithinTheirSmallBuffers)
{
    const struct {
        uint16_t set, get;
        std::string given, read;
    } kCases[] = {
        {528, 524, "Sixteen letters!", "Sixteen letters\0"s},
        {531, 527, "\x07\x01", "\x07\x01"},
        {560, 549, "\x09\x00"s, "\x09\x00"s},
        {533, 532, "\x01\0\0\0"s, "\x01\0\0\0"s},
        {561, 550, "x", "\0"s},
        {530, 526, "Caf\x82" + std::string(60, 'e'), "Caf\x82" + std::string(59, 'e') + '\0'},
    };
    for (const auto& [set, get, given, read] : kCases) {
        EXPECT_EQ(Printer(set, AtEnd(given.size(), given)), 0);
        EXPECT_EQ(Printer(get, AtEnd(read.size())), 0);
        EXPECT_EQ(BytesAt(-read.size(), read.size()), read) << get;
    }
    char printer[VEV_PSB_TEXT_SIZE];
    PsbPsFunction(1, VEV_PSB_GET_PRINTER, printer);
    EXPECT_THAT(printer, testing::StartsWith("Caf\xE9"));

    EXPECT_EQ(Printer(0, program.Put("Batch"), VEV_PSB_ENV_BANNER) | Printer(256, AtEnd(64), VEV_PSB_ENV_BANNER), 0);
    EXPECT_STREQ(program.TextAt(-64), "Batch");
    EXPECT_EQ(Printer(517, AtEnd(4), 1, -2), 0);
    EXPECT_EQ(BytesAt(-4, 4), "\0\0\0\0"s);
    EXPECT_EQ(Printer(513, 0, 0), VEV_PSB_BAD_PORT);
    EXPECT_EQ(Printer(536, program.Put("Nothing"), '1'), 1013);

    PsbSetCounter(1, 9);
    PsbSetCounter(2, 9);
    EXPECT_EQ(Printer(551, AtEnd(1)), 0);
    program.Call("ORXVInt17", {.cx = 9, .dx = 2});
    EXPECT_EQ(BytesAt(-1, 1), "#");
    EXPECT_EQ(PsbCountDown(1) + PsbCountDown(2), 0u);
}

TEST_F(DosServices, TellsOfTheClientAndTheMachine)
{
    base::RegistryKey::Create(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar\\VDD").WriteDword("TolvInterrupt", 0x6F);
    EXPECT_EQ(program.Call("ORXVInt2F", {.dx = 0xD701}).bx, 0x6F);
    ASSERT_EQ(Main({.cx = 300, .di = AtEnd(300), .gs = 0x500}), 0);
    EXPECT_STREQ(program.TextAt(-300), "8.56");
    EXPECT_EQ(BytesAt(-300 + 22, 13), "\x6F\0Sales@Acme\0"s);
    EXPECT_EQ(BytesAt(-300 + 250, 50), "\x3C\0\x64\0\x3C\0\0\0\x64\0\x0C\0\x06\0USA"s + std::string(33, '\0'));
    ASSERT_EQ(Main({.cx = 2, .si = 0xFFFF, .di = AtEnd(2), .gs = 0x500}), 0);
    EXPECT_EQ(program.Near<uint16_t>(-2), 0);

    EXPECT_EQ(Main({.dx = AtEnd(2), .gs = 0x200}), 0);
    EXPECT_EQ(program.Near<uint16_t>(-2), 32272);
    EXPECT_EQ(Main({.dx = AtEnd(2), .gs = 0x400}) | Main({.dx = AtEnd(4), .gs = 0x800}), 0);
    EXPECT_EQ(Main({.dx = AtEnd(4), .gs = 0x700}), 0);
    EXPECT_EQ(program.Near<uint32_t>(-4), VevGetClientVersionNumber());

    EXPECT_EQ(program.Call("ORXVInt2F", {.dx = 0xD720}).ax, GetOEMCP());
    VevSetDriveMapping(7, "Docs", "");
    lab.Command("rights.set-level", 56);
    const auto level = program.Call("ORXVInt2F", {.bx = 2, .cx = 'g', .dx = 0xD720});
    EXPECT_EQ(std::pair(level.ax, level.bx), std::pair(uint16_t{2}, uint16_t{56}));
    VevDeleteDriveMapping(7, TRUE);
    EXPECT_EQ(program.Call("ORXVInt2F", {.ax = 77, .dx = 0x1100}).ax, 77);
}

TEST_F(DosServices, TheMailSettingLosesWhatStandsBeforeItsName)
{
    for (const auto& [stored, read] :
         {std::pair("MAIL=> Post@A@B", "Post@A@B"), {"Post@A@B", "Post@A@B"}, {"M=\0xyz", ""}}) {
        VevSetGlobalVar(VEV_VAR_MAIL_SETTING, stored, std::strlen(stored) + 1);
        ASSERT_EQ(Main({.bx = 11, .di = AtEnd(128), .gs = 6}), 0);
        EXPECT_STREQ(program.TextAt(-128), read);
        ASSERT_EQ(Main({.dx = Block("1300 0B00 2000" + FarHex(AtEnd(32))), .gs = 4}), 0);
        EXPECT_STREQ(program.TextAt(-32), read);
    }
}

TEST_F(DosServices, FileAndDirectoryRequestsReachTheRedirector)
{
    ASSERT_EQ(
        Main({.dx = Block("1100 07 00 446F6373" + std::string(120, '0') + FarHex(program.Put("Offers"))), .gs = 4}), 0);
    const uint16_t mapping = Block("0200 07");
    ASSERT_EQ(Main({.dx = mapping, .gs = 4}), 0);
    EXPECT_STREQ(program.TextAt(mapping + 19), "Docs@Sales@Acme");
    ASSERT_EQ(Main({.dx = Block("1200 07" + std::string(130, '0') + FarHex(AtEnd(256))), .gs = 4}), 0);
    EXPECT_STREQ(program.TextAt(-256), "Offers");
    const uint16_t drive = program.Put("G:");
    const uint16_t protection = Block("1C00 0100 0000 0000 0400" + FarHex(drive));
    ASSERT_EQ(Main({.dx = protection, .gs = 4}), 0);
    EXPECT_EQ(program.Near<uint32_t>(protection + 10), program.Far(drive).Packed());
    uint32_t isProtected = 0;
    VevGetDriveMappingProtection(7, &isProtected);
    EXPECT_TRUE(isProtected);
    VevDeleteDriveMapping(7, TRUE);
    EXPECT_EQ(Main({.dx = Block("1300 6300 0400" + FarHex(AtEnd(4))), .gs = 4}), 51) << "no such variable";

    const uint16_t plain = Block("0500 41");
    EXPECT_EQ(Main({.dx = plain, .gs = 4}) | Main({.dx = plain, .gs = 0x109}), 0);
    EXPECT_EQ(BytesAt(plain, 3), "\x05\0C"s);
    EXPECT_EQ(Main({.bx = 1, .dx = program.Put("Ann"), .di = AtEnd(16), .gs = 7}), 0);
    EXPECT_EQ(Main({.bx = 4, .dx = program.Put("Ann"), .di = AtEnd(87), .gs = 7}), 0);
    EXPECT_EQ(Main({.bx = 7, .dx = program.PutRecord(std::array{uint16_t{3}, drive, AtEnd(64)}), .gs = 7}), 0);
    const uint16_t listing = program.PutRecord(std::array<uint16_t, 10>{5, drive, 2, 0, 0, AtEnd(960)});
    EXPECT_EQ(Main({.bx = 8, .dx = listing, .gs = 7}), 0);
    EXPECT_EQ(program.Near<uint16_t>(listing), 6);
    EXPECT_THAT(lab::HostCalls("driver redirector"),
                ElementsAre(HasSubstr("request 0 4 84"), HasSubstr("request 1 9 5"), HasSubstr("directory 10 1 Ann|"),
                            HasSubstr("directory 4 0 Ann|"), testing::EndsWith("7 3 G:|" + std::string(63, '#')),
                            HasSubstr("directory 8 2 G:|")));

    EXPECT_EQ(Main({.bx = 5, .dx = AtEnd(64), .gs = 7}), 0);
    EXPECT_STREQ(program.TextAt(-64), lab::kAdministrator);
    const auto sessionAfter = [&](const std::function<void()>& change, const char* session) {
        VevSetGlobalVar(VEV_VAR_DIRECTORY_SESSION, session, 4);
        change();
        EXPECT_EQ(Main({.bx = 2, .di = AtEnd(4), .gs = 6}), 0);
        return BytesAt(-4, 4);
    };
    EXPECT_EQ(sessionAfter([&] { Main({.gs = 7}); }, "abcd"), "abcd");
    EXPECT_EQ(sessionAfter([] {}, "efgh"), "abcd");
    EXPECT_EQ(sessionAfter([&] { lab.LogIn("Ann@Sales@Acme"); }, "ijkl"), "ijkl");
    // One without a session is asked for again.
    EXPECT_EQ(sessionAfter([&] { Main({.gs = 7}); }, "\0\0\0"), std::string(4, '\0'));
    EXPECT_EQ(sessionAfter([] {}, "uvwx"), "uvwx");
    for (const auto& [message, session] : {std::pair(VEV_LOGIN_LOGOUT_MESSAGE, "mnop"), {OXM_STOP, "qrst"}}) {
        const UINT announced = RegisterWindowMessageA(message);
        const auto announce = [&] { SendMessageA(FindWindowA("ORXVDD_LISTEN", nullptr), announced, 0, 0); };
        EXPECT_EQ(sessionAfter(announce, session), session);
    }
}

TEST_F(DosServices, RefusesMemoryThatIsNotTheProgramsAndShowsUnknownRequests)
{
    const lab::Registers kOutside[] = {
        {.dx = 0xFFFF, .gs = 0x200},
        {.dx = 0, .ds = 0xA000, .gs = 0x700},
        {.cx = 3, .di = 0xFFFE, .gs = 0x500},
        {.dx = uint16_t(-109), .gs = 4},
        {.dx = Block("1300 0400 4000" + FarHex(-63)), .gs = 4},
        {.dx = Block("1500 07" + FarHex(-256)), .gs = 4},
        {.dx = Block("1B00 07 00" + FarHex(0) + "0100" + FarHex(-9) + "0A00"), .gs = 4},
        {.bx = 4, .di = uint16_t(-127), .gs = 6},
        {.bx = 2, .di = uint16_t(-86), .gs = 7},
    };
    for (const lab::Registers& registers : kOutside)
        EXPECT_EQ(Main(registers), 51) << &registers - kOutside;
    EXPECT_EQ(Printer(526, -63), 51);
    EXPECT_THAT((std::array{Main({.gs = 3}), Main({.gs = 18})}), ElementsAre(1, 2));

    const struct {
        lab::Registers registers;
        std::string text;
        uint16_t result;
    } kShown[] = {
        {{.dx = Block("0400"), .gs = 4}, "VUDCall called with cmd = 4", 51},
        {{.dx = Block("0302"), .gs = 5}, "VDDPrinterTolv called with cmd = 515", 51},
        {{.bx = 3, .gs = 7}, "DVACCESS called with cmd = 3", 0},
        {{.bx = 1, .dx = AtEnd(100), .gs = 8}, std::string(80, '#'), 0},
    };
    for (const auto& [registers, text, result] : kShown) {
        const ExpectedMessageBox box;
        EXPECT_EQ(Main(registers), result);
        EXPECT_EQ(box.Text(), text);
    }
}

} // namespace
} // namespace test

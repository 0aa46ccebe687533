/*
 * Checks how terminal connections are turned into lines and back, and how a list of them is kept
 * in the directory. Lines fill the record first and go on in an overflow attribute, so a save may
 * take two writes. The tests for lines need no server, while those for storage load a list, make
 * single requests fail and compare both places with what was added.
 */
#include "modules/vt/connections/connection_list.h"
#include "tests/modules/vt/terminal_test.h"

namespace test {
namespace {

using namespace vt;

/// A line as it is written once the connection has been changed, here by a longer name.
std::string Rewritten(std::string_view line)
{
    const auto connection = CVTConnection::Parse(line);
    // An unchanged connection returns the very line it was read from. Changing the name forces the
    // line to be put together from its fields.
    connection->name += '+';
    // The added sign is the last character of the name, so it is taken out at that place: "Dev+"
    // has size 4, and index 3 is erased.
    return connection->Format().erase(connection->name.size() - 1, 1);
}

TEST(ConnectionLine, IsWrittenAsItIsRead)
{
    const std::pair<const char*, Kind> lines[] = {
        {"Console1|con:ed=Main console:te=VT100:kon:al=AdminList@S1@Servers:", Kind::Console},
        {"Dev:pty=:", Kind::Toolkit},
        {"Pad1:x29=21|311|||:", Kind::X29},
        {"Pad8:sf=a.sct:x29=:6|a|b|c|d:al=Ops:", Kind::X29},
        {"Line3:al=Ops@Org:dc=21|9600&1|0|8|N:du=555|2400&1,9600&2|0|8:", Kind::Serial},
        {"Two:dc=:2|300&2|E|7|Y:dc=31|110&1|1|8|N:du=9,555||2|7:du=1|1&1,2&2,3&1,4&2|1|7:", Kind::Serial},
        {"total=1:ed=site=HQ:", Kind::Serial},
        {":", Kind::Serial},
    };
    for (const auto& [line, kind] : lines) {
        EXPECT_EQ(CVTConnection::Parse(line)->GetKind(), kind) << line;
        EXPECT_EQ(Rewritten(line), line);
    }
}

TEST(ConnectionLine, FillsInWhatIsMissingButOnlyOnceItIsChanged)
{
    const std::pair<const char*, const char*> lines[] = {
        {"Old:dc=2|9600&1|N|8|N:", "Old:dc=20|9600&1|N|8|N:"},
        {"Short:dc=21:du=555:", "Short:dc=21|0&1|0|8|N:du=555||0|8:"},
        {"Many:du=5|1&1,2&1,3&1,4&1,5&1|2|7:", "Many:du=5|1&1,2&1,3&1,4&1|2|7:"},
        {"Cut|alias", "Cut:"},
        {"Odd:xy=1:kon:ed=open", "Odd:kon:"},
        {"Pad:x29=", "Pad:x29=21||||:"},
    };
    for (const auto& [line, rewritten] : lines) {
        // Incomplete or unknown fields survive as long as nothing is changed.
        EXPECT_EQ(CVTConnection::Parse(line)->Format(), line);
        // Once changed, a line gets defaults for missing values, as in "21" for an empty x29
        // field. It loses a fifth rate, unknown fields and a last field without its colon.
        EXPECT_EQ(Rewritten(line), rewritten);
    }
}

class StoredConnections : public TerminalTest {
protected:
    // EXPECT is used because ASSERT returns from the function, which a constructor does not allow.
    StoredConnections() { EXPECT_EQ(list.Load(kTerminals, session), VEV_OK); }

    /// Adds a connection whose line, with its line feed, is so long, and returns that line.
    std::string Add(char letter, size_t length)
    {
        // The colon and the line feed take up two characters, so a length of 24 needs a name of
        // 22.
        const std::string name(length - 2, letter);
        list.AddConnection(name, "", "", Kind::Serial, Terminal::Tty);
        return name + ":\n";
    }

    void RemoveFirst()
    {
        list.RemoveConnection(list.All().front().get());
        // The list is marked as changed by hand, as Save would otherwise have no sign that there
        // is something to store.
        list.SetChanged(true);
    }

    CVTConnList list;
};

TEST_F(StoredConnections, GoOnInTheAttributeAndLeaveNothingBehind)
{
    list.RemoveAll();
    // A record holds 1024 bytes. The second line does not fit after the first 1000, and the third
    // has to follow it although its 24 bytes would, or the order would be lost.
    const std::string a = Add('a', 1000), b = Add('b', 500), c = Add('c', 24);
    ASSERT_EQ(list.Save(), VEV_OK);
    EXPECT_EQ(Record(), a);
    EXPECT_EQ(Overflow(), b + c);

    ASSERT_EQ(list.Load(kTerminals, session), VEV_OK);
    RemoveFirst();
    ASSERT_EQ(list.Save(), VEV_OK);
    // The remaining 524 bytes fit into the record, so the overflow has to be emptied. Lines left
    // there would be read twice.
    EXPECT_EQ(Record(), b + c);
    EXPECT_EQ(Overflow(), "");

    list.RemoveAll();
    list.SetChanged(true);
    lab.DelayNext({9004, 43}, {.times = 2});
    EXPECT_EQ(list.Save(), VEV_ATTR_GONE) << "the overflow may be deleted";
    // The second round saves an empty list when nothing is stored any more, which must succeed
    // too.
    for (int time = 0; time < 2; ++time) {
        list.SetChanged(true);
        EXPECT_EQ(list.Save(), VEV_OK);
    }
    EXPECT_FALSE(Record() || Overflow());
}

TEST_F(StoredConnections, AlsoFitAnOldServer)
{
    lab.SetRevision("S1", 50000);
    list.RemoveAll();
    const std::string a = Add('a', 1000);
    ASSERT_EQ(list.Save(), VEV_OK);
    EXPECT_EQ(Record(), a);

    const std::string b = Add('b', 500);
    ASSERT_EQ(list.Save(), VEV_OK);
    // The first line stays in the record, and only the one that does not fit goes to the overflow.
    EXPECT_EQ(Overflow(), b);
    ASSERT_EQ(list.Load(kTerminals, session), VEV_OK);
    EXPECT_EQ(list.All().size(), 2u);
}

TEST_F(StoredConnections, SurviveASaveThatFails)
{
    list.RemoveAll();
    // The first line fills the record exactly, and the other two share the overflow. Without the
    // first, the second moves to the record, so both places have to change.
    const std::string a = Add('a', 1024), b = Add('b', 600), c = Add('c', 600);
    ASSERT_EQ(list.Save(), VEV_OK);
    RemoveFirst();
    // The second is carried out, but its answer cannot be read.
    const std::function<void()> faults[] = {[&] { lab.FailNext(kWriteAttribute, VEV_DV_ACCESS_DENIED); },
                                            [&] { lab.CutNext(kReplaceRecord, 2); }};
    for (const auto& cause : faults) {
        cause();
        EXPECT_NE(list.Save(), VEV_OK);
        // The record is replaced before the overflow is written. When either step fails, the old
        // record is put back, so the three stored connections can still be read.
        EXPECT_EQ(Record(), a);
        CVTConnList stored;
        ASSERT_EQ(stored.Load(kTerminals, session), VEV_OK);
        EXPECT_EQ(stored.All().size(), 3u);
    }
    lab.FailNext(kWriteAttribute, VEV_DV_ACCESS_DENIED);
    // The first replacement passes and the second, which would put the old record back, fails. The
    // status then tells that stored connections may be lost.
    lab.FailNext(kReplaceRecord, VEV_DV_ACCESS_DENIED, {.skip = 1});
    EXPECT_EQ(list.Save(), VEV_ATTR_GONE) << "the record could not be put back";

    // The list in memory is still complete and marked as changed, so saving again repairs what the
    // failure left.
    ASSERT_EQ(list.Save(), VEV_OK);
    EXPECT_EQ(Record(), b);
    RemoveFirst();
    // One byte more than a record can hold. Save finds this before it writes, and both places keep
    // their content.
    Add('d', 1025);
    EXPECT_EQ(list.Save(), VEV_DV_RECORD_TOO_LONG);
    EXPECT_EQ(Record(), b);
    EXPECT_EQ(Overflow(), c);
}

TEST_F(StoredConnections, AreNotOverwrittenUnlessAllWereRead)
{
    const std::pair<std::function<void()>, Status> faults[] = {
        {[&] { lab.FailNext(kReadRecord, VEV_DV_ACCESS_DENIED); }, VEV_DV_ACCESS_DENIED},
        {[&] { lab.FailNext(kReadAttribute, VEV_DV_ACCESS_DENIED); }, VEV_DV_ACCESS_DENIED},
        {[&] { document.SetStringAttr(kOverflow, "Cut:ed=sh"); }, VEV_ATTR_BAD_RECORD},
    };
    StoreRecord("One:\n");
    ASSERT_EQ(document.SetStringAttr(kOverflow, "Two:\n"), VEV_OK);
    // The first two faults hit one request each. The third changes the stored overflow for good,
    // to a line that breaks off without a line feed, so it has to come last.
    for (const auto& [cause, status] : faults) {
        cause();
        EXPECT_EQ(list.Load(kTerminals, session), status);
        // Gives the list something to save, so that the refusal below cannot be due to an
        // unchanged list.
        Add('n', 10);
        // The list remembers why it could not be loaded and returns that status, since saving
        // would erase the connections it has not read.
        EXPECT_EQ(list.Save(), status);
        EXPECT_EQ(Record(), "One:\n");
    }
}

} // namespace
} // namespace test

// The four kinds of document: reading, editing, saving, files.
#include "tests/attredit/window/running_editor.h"

#include <commctrl.h>

#include <filesystem>

namespace attredit {
namespace {

// Adds the number of the 256-byte block to the index, so that neighbouring blocks differ and a
// lost or swapped block shows. Byte 255 is 255, byte 256 is 0 + 1 = 1, byte 257 is 2. The pattern
// repeats after 65,536 bytes.
std::string EveryByte(size_t size)
{
    std::string bytes(size, '\0');
    for (size_t at = 0; at < size; ++at)
        bytes[at] = at + at / 256;
    return bytes;
}

/// Types over the row that is being edited.
HWND TypeInteger(const Window& frame, const char* text)
{
    const HWND list = frame.Item(IDC_INTEGERS).Handle();
    HWND editor = nullptr;
    // The edit control appears some time after the click that opens it, so the lambda asks again
    // until the list returns a handle, and keeps that handle for the caller.
    test::Await("a row to be edited",
                [&] { return editor = reinterpret_cast<HWND>(SendMessageA(list, LVM_GETEDITCONTROL, 0, 0)); });
    SendMessageA(editor, WM_SETTEXT, 0, reinterpret_cast<LPARAM>(text));
    return editor;
}

/// The same, and presses Enter.
void EnterInteger(const Window& frame, const char* text)
{
    const HWND editor = TypeInteger(frame, text);
    // Posted rather than sent, so that the key goes through the editor's own message loop. Refused
    // text ends this edit control too, and the correction is typed into a new one.
    PostMessageA(editor, WM_KEYDOWN, VK_RETURN, 1);
    test::Await("the edit to end", [&] { return !IsWindow(editor); });
}

// The terminator is part of the stored value but not of the shown text: "hello" is stored as six
// bytes, and "bye" as four.
TEST_F(Editor, AStringIsSavedWithItsTerminator)
{
    constexpr VEV_ATTR_ID kText{5, 18};
    Store({kString, "hello\0"s}, kText);
    Start("/v:5 /a:18 /t:s");
    EXPECT_EQ(frame.Text(), "Dirvale Attribute Editor - Ann@Sales@Acme - <5:18> - String attribute");
    EXPECT_EQ(Shown(), "hello");
    // The empty text must still be stored as one zero byte, and it takes the way through Save As.
    // The last text has Latin-1 letters and a line break.
    for (const std::string text : {"bye", "", "Jos\xE9\r\n\xC1lvarez"}) {
        Type(text);
        frame.Command(text.empty() ? ID_FILE_SAVE_AS : ID_FILE_SAVE);
        EXPECT_EQ(Stored(kText), Value(kString, text + '\0'));
    }
    EXPECT_THAT(frame.StatusPanes()[0], HasSubstr("has been saved."));
    // A key press is what takes the message of the save out of the status bar.
    frame.Press(VK_END);
    test::Await("the word of the save to go", [this] { return frame.StatusPanes()[0] == "Ready"; });
}

// Begins with a single line of 100,000 characters and goes on with short lines to at least
// 200,000, so that both the length of a line and that of the whole are tried.
TEST_F(Editor, ALongTextSurvivesEditingExportAndImport)
{
    std::string text = std::string(100'000, 'w') + "\r\n";
    while (text.size() < 200'000)
        text += base::Format("Line %zu of a long caf\xE9 menu, with all that is on it today\r\n", text.size());
    Store({kString, text + '\0'});
    Start("");
    // Compared inside the macro, because EXPECT_EQ would print both long strings on a mismatch.
    ASSERT_TRUE(Shown() == text);
    // The insertion goes to the caret, which is still at the start of the text; therefore the
    // expected value begins with '>'.
    SendMessageA(frame.Item(IDC_VALUE_PANE).Handle(), EM_REPLACESEL, TRUE, reinterpret_cast<LPARAM>(">"));
    frame.Command(ID_FILE_SAVE);
    const std::string edited = '>' + text + '\0';
    EXPECT_TRUE(Export("long", ".Txt") == edited);

    // An empty file becomes a string of no bytes at all, without the terminator that typing an
    // empty text would store.
    Import("");
    EXPECT_EQ(Stored(), Value(kString, ""));
    EXPECT_EQ(Export("empty.txt"), "");
    // The imported bytes already end in a zero, and no second one may be added.
    Import(edited);
    EXPECT_TRUE(Stored() == Value(kString, edited));
}

TEST_F(Editor, LookingAtAMissingAttributeDoesNotCreateIt)
{
    // The new document shows a default, such as the row "0" of an integer attribute, but saving it
    // untouched must not write that default.
    for (const char* type : {"/t:s", "/t:i"}) {
        Start(type);
        frame.Command(ID_FILE_SAVE);
        Exit();
        EXPECT_EQ(Stored(), kAbsent) << type;
    }
}

TEST_F(Editor, ANewAsn1ValueKeepsItsTypeAndItsZeros)
{
    Start("/t:a");
    // The s suffix keeps the zero in the middle of the literal. Six bytes must arrive, neither cut
    // at the zero nor given a terminator.
    Import("\x30\x03\x02\x01\0\xFF"s);
    EXPECT_EQ(Stored(), Value(kAsn1, "\x30\x03\x02\x01\0\xFF"s));
}

TEST_F(Editor, RawDataIsImportedEditedAndExported)
{
    std::string bytes = EveryByte(5000);
    Start("/t:r");
    Import(bytes);
    frame.Screenshot("attribute_editor_raw");
    // The offset lies far beyond the 5,000 bytes, so the save is refused with a message and the
    // value stays as imported.
    Type("ffffffff: 41");
    frame.Command(ID_FILE_SAVE);
    EXPECT_THAT(test::AnswerMessageBox(), HasSubstr("offset"));

    // A typed row changes the bytes that it names and leaves the rest. Enter makes the pane show
    // the result again, in small letters and with the untouched 01 and 02 after the new byte.
    Type("00000000  : AB");
    frame.Item(IDC_VALUE_PANE).Send(WM_CHAR, '\r');
    EXPECT_THAT(Shown(), testing::StartsWith("00000000  : ab 01 02 "));
    frame.Command(ID_FILE_SAVE);
    Exit();

    // The expectation is the import with its first byte replaced, still 5,000 bytes long.
    bytes[0] = '\xAB';
    Start("");
    EXPECT_TRUE(Export("out", ".Raw") == bytes);
    EXPECT_TRUE(Stored() == Value(kRaw, bytes));
}

TEST_F(Editor, IntegersAreImportedEditedAndExported)
{
    Start("/t:i");
    EXPECT_THAT(frame.Column(IDC_INTEGERS), ElementsAre("0"));
    // The import replaces what nobody has to correct any more.
    frame.Click(IDC_EDIT_INTEGER);
    // The open edit holds text that would be refused. No message about it may come before the one
    // about the file, or the next answer would go to the wrong box.
    TypeInteger(frame, "5x");
    // The stray x is reported and skipped, while the digits after it still count, which gives 300.
    BeginImport("1,-2,x300");
    EXPECT_THAT(test::AnswerMessageBox(), HasSubstr("-'x'"));
    AwaitTransfer();
    EXPECT_THAT(frame.Column(IDC_INTEGERS), ElementsAre("1", "-2", "300"));
    EXPECT_EQ(Stored(), Integers({1, -2, 300}));
    EXPECT_EQ(Export("out.csv"), "1,-2,300,");
    // A file without a number leaves the stored value as it was, rather than emptying it.
    BeginImport("\r\n");
    EXPECT_EQ(test::AnswerMessageBox(), "There is no number in the file.");
    AwaitTransfer();
    EXPECT_EQ(Stored(), Integers({1, -2, 300}));

    frame.SelectRow(IDC_INTEGERS, "-2");
    // No search by typing, which would select another row.
    frame.Item(IDC_INTEGERS).Send(WM_CHAR, '7');
    frame.Click(IDC_REMOVE_INTEGER);
    frame.Click(IDC_ADD_INTEGER);
    // The refused text puts its row back into editing after the message, so the second call finds
    // an edit control without another click.
    EnterInteger(frame, "--5");
    EXPECT_EQ(test::AnswerMessageBox(), "Value entered is not an integer value!");
    EnterInteger(frame, "-5");
    frame.Command(ID_FILE_SAVE);
    EXPECT_EQ(Stored(), Integers({1, 300, -5}));

    // No row is selected between the clicks, so the list has to keep a selection after a removal.
    // The empty list is then saved as an integer value of no bytes, which is not the same as an
    // absent attribute.
    for (int left = 3; left > 0; --left)
        frame.Click(IDC_REMOVE_INTEGER);
    frame.Command(ID_FILE_SAVE);
    EXPECT_EQ(Stored(), Integers({}));
}

// The row with the bad text belongs to the first window, while the save is asked for in the
// second. The editor has to bring the first window forward, since the correction is looked for in
// the active one.
TEST_F(Editor, ARefusedIntegerIsCorrectedInItsOwnWindow)
{
    Start("/t:i");
    frame.Click(IDC_ADD_INTEGER);
    TypeInteger(frame, "5x");
    frame.Command(ID_WINDOW_NEW);
    frame.Command(ID_FILE_SAVE);
    EXPECT_EQ(test::AnswerMessageBox(), "Value entered is not an integer value!");
    EnterInteger(frame, "5");
    test::Await("the first window's title", [&] { return frame.Text().ends_with("Integer attribute:1"); });
    // The refused save has written nothing. After the correction the value has two elements: the 0
    // that a new attribute starts with and the added 5.
    EXPECT_EQ(Stored(), kAbsent);
    frame.Command(ID_FILE_SAVE);
    EXPECT_EQ(Stored(), Integers({0, 5}));
}

TEST_F(Editor, ABooleanIsItsAttributesPresence)
{
    Start("/t:b");
    EXPECT_THAT(frame.SelectedLines(IDC_BOOLEAN_VALUE), ElementsAre("FALSE"));
    EXPECT_TRUE(frame.HasFocus(IDC_BOOLEAN_VALUE));
    // Starts with FALSE on a missing attribute, which must stay missing; TRUE then creates it with
    // no content, and the second FALSE deletes it.
    for (const bool value : {false, true, false}) {
        frame.Choose(IDC_BOOLEAN_VALUE, value ? "TRUE" : "FALSE");
        frame.Command(ID_FILE_SAVE);
        EXPECT_EQ(Stored(), value ? Value(kBoolean, "") : kAbsent);
    }
    Exit();

    // A text that is there keeps its type, and loses its content.
    Store({kString, "text\0"s});
    LaunchOn("/t:b");
    test::AnswerMessageBox(IDYES);
    AwaitDocument();
    frame.Command(ID_FILE_SAVE);
    EXPECT_EQ(Stored(), Value(kString, ""));

    frame.Choose(IDC_BOOLEAN_VALUE, "TRUE");
    // The first refusal hits the new value, the second the attempt to put the old one back. One
    // refusal alone would leave the old value in place and give another message.
    lab.FailNext(kWriteAttribute, VEV_DV_ACCESS_DENIED, {.times = 2});
    frame.Command(ID_FILE_SAVE);
    EXPECT_THAT(test::AnswerMessageBox(), HasSubstr("The former value may be gone"));
    frame.Command(ID_FILE_SAVE);
    EXPECT_EQ(Stored(), Value(kBoolean, ""));
}

TEST_F(Editor, AConversionIsConfirmedAndAFailedSaveLosesNothing)
{
    const Value text{kString, "12 34\0"s};
    Store(text);
    LaunchOn("/t:i");
    // After No, the attribute opens with its own type, and the text is shown unconverted.
    EXPECT_THAT(test::AnswerMessageBox(IDNO), HasSubstr("opening a String attribute as a Integer attribute."));
    AwaitDocument();
    EXPECT_EQ(Shown(), "12 34");
    Exit();

    LaunchOn("/t:i");
    test::AnswerMessageBox(IDYES);
    AwaitDocument();
    // Nothing has been typed, but the conversion itself counts as a change, so leaving asks to
    // save. The single refusal is spent on the new value, the old text can be written back, and
    // the editor stays open.
    lab.FailNext(kWriteAttribute, VEV_DV_ACCESS_DENIED);
    frame.Command(ID_EXIT);
    EXPECT_EQ(test::AnswerMessageBox(IDYES), "Save changes to Ann@Sales@Acme - <9:100>?");
    EXPECT_THAT(test::AnswerMessageBox(), HasSubstr("while saving \"Ann@Sales@Acme - <9:100> - Integer attribute\""));
    EXPECT_EQ(Stored(), text);

    // The value is deleted, but the answer cannot be read.
    lab.CutNext(kDeleteAttribute, 0);
    frame.Command(ID_FILE_SAVE);
    test::AnswerMessageBox();
    EXPECT_EQ(Stored(), text);

    // The earlier failures have kept the document changed, so closing asks once more. This time
    // the save goes through, and "12 34" becomes two integers.
    frame.Command(ID_FILE_CLOSE);
    test::AnswerMessageBox(IDYES);
    test::AwaitActions();
    EXPECT_EQ(Stored(), Integers({12, 34}));
    EXPECT_EQ(frame.Text(), "Dirvale Attribute Editor");
}

TEST_F(Editor, ALostValueIsNotCalledAnOrdinaryFailure)
{
    std::string text;
    // 3,000 numbers make 12,000 bytes, too much for one write request, so that a save can fail
    // halfway.
    for (int count = 0; count < 3000; ++count)
        text += "7 ";
    Store({kString, text + '\0'});
    LaunchOn("/t:i");
    test::AnswerMessageBox(IDYES);
    AwaitDocument();
    // The first piece of the new value arrives, and cannot be deleted again.
    lab.FailNext(kWriteAttribute, VEV_DV_ACCESS_DENIED, {.skip = 1});
    // The first deletion removes the old text and must succeed. The second, which would clear away
    // the partial new value, is the one refused.
    lab.FailNext(kDeleteAttribute, VEV_DV_ACCESS_DENIED, {.skip = 1});
    frame.Command(ID_FILE_SAVE);
    EXPECT_THAT(test::AnswerMessageBox(), HasSubstr("The former value may be gone"));
    // The document still holds its numbers after the warning, so another save writes them
    // completely: 3,000 * 4 = 12,000 bytes.
    frame.Command(ID_FILE_SAVE);
    EXPECT_EQ(Stored().second.size(), 3000 * sizeof(int32_t));
}

TEST_F(Editor, ARefusedSaveLeavesWhatSomebodyElseHasStored)
{
    Start("/t:s");
    Type("mine");
    const Value theirs{kString, "stored by a colleague\0"s};
    Store(theirs);
    // As if it had been stored right after the editor looked.
    for (const uint16_t describe : {60, 45})
        lab.FailNext({9004, describe}, VEV_ATTR_NOT_FOUND);
    lab.FailNext(kWriteAttribute, VEV_DV_ACCESS_DENIED);
    frame.Command(ID_FILE_SAVE);
    // The editor has deleted nothing, so its message must not speak of a possible loss. It must
    // also not clean up by deleting, since that would take the colleague's value.
    EXPECT_THAT(test::AnswerMessageBox(), Not(HasSubstr("may")));
    EXPECT_EQ(Stored(), theirs);
    frame.Command(ID_FILE_SAVE);
    EXPECT_EQ(Stored(), Value(kString, "mine\0"s));
}

TEST_F(Editor, SavingPutsBackWhatAnImportHasLost)
{
    Store({kRaw, "old"});
    Start("");
    // Both the imported bytes and the write that would restore "old" are refused. The open
    // document is then the last copy, and saving it must write although nothing was typed.
    lab.FailNext(kWriteAttribute, VEV_DV_ACCESS_DENIED, {.times = 2});
    BeginImport("new");
    EXPECT_THAT(test::AnswerMessageBox(), HasSubstr("The former value may be gone"));
    AwaitTransfer();
    frame.Command(ID_FILE_SAVE);
    EXPECT_EQ(Stored(), Value(kRaw, "old"));
}

TEST_F(Editor, ADeletionWhoseAnswerIsLateIsNoFailure)
{
    Store({kString, "12\0"s});
    LaunchOn("/t:i");
    test::AnswerMessageBox(IDYES);
    AwaitDocument();
    // Saving under another type deletes the former value first. An answer that comes late must not
    // stop the new value from being written.
    lab.DelayNext(kDeleteAttribute);
    frame.Command(ID_FILE_SAVE);
    EXPECT_EQ(Stored(), Integers({12}));

    lab.DelayNext(kDeleteAttribute);
    frame.Command(ID_DELETE_ATTRIBUTE);
    test::AnswerMessageBox(IDYES);
    test::Await("the document to close", [this] { return frame.Text() == "Dirvale Attribute Editor"; });
    EXPECT_EQ(Stored(), kAbsent);
}

TEST_F(Editor, AValueThatWasNotReadWholeCannotBeEditedOrExported)
{
    constexpr uint32_t kPiecesThatArrive = 20;
    const Value value{kRaw, EveryByte(200'000)};
    Store(value);
    // Forgets what storing the value has requested, so that the count below covers the opening
    // alone.
    lab.ClearRequests();
    Start("");
    const uint32_t reads = lab.Requests(kReadAttribute).size();
    EXPECT_TRUE(Export("whole.raw") == value.second);
    Exit();

    // The complete opening tells how many reads there are, which places the failure shortly before
    // their end. If it took 60 reads, 40 would pass and the 41st would be refused.
    lab.FailNext(kReadAttribute, VEV_DV_ACCESS_DENIED, {.skip = reads - kPiecesThatArrive});
    LaunchOn("");
    EXPECT_NE(test::AnswerMessageBox(), "");
    AwaitDocument();
    EXPECT_FALSE(frame.IsEnabled(IDC_VALUE_PANE));
    for (const UINT command : {ID_EXPORT, ID_PROPAGATE, ID_FILE_SAVE})
        frame.Command(command);
    // A modal dialog would disable the main window, so this shows that none of the three commands
    // has opened one. An export or a save from here would pass on a value with its end missing.
    EXPECT_TRUE(IsWindowEnabled(frame.Handle()));
    EXPECT_TRUE(Stored() == value);
}

TEST_F(Editor, ACancelledOrFailedImportChangesNothing)
{
    Store({kRaw, "old"});
    Start("");
    // Far too long to be read before the button is pressed; being all zeros, it takes no room.
    base::WriteWholeFile(PathOf("huge.raw"), "");
    // Resizing needs a file that exists, which is why an empty one is written first.
    std::filesystem::resize_file(PathOf("huge.raw"), 1'000'000'000);
    ChooseFile(ID_IMPORT, "Open", "huge.raw");
    const Window progress = Window::Await("Import Progress...");
    // The same button first aborts the transfer and then closes the window, as the changed title
    // shows in between.
    progress.Click(IDC_TRANSFER_CANCEL);
    EXPECT_EQ(progress.Text(), "Aborted!");
    progress.Screenshot("attribute_editor_progress");
    progress.CloseWith(IDC_TRANSFER_CANCEL);

    // 10,000 bytes need more than one write. The first passes and the second is refused, so a
    // partial value has to be replaced by the old one.
    lab.FailNext(kWriteAttribute, VEV_DV_ACCESS_DENIED, {.skip = 1});
    BeginImport(EveryByte(10'000));
    test::AnswerMessageBox();
    AwaitTransfer();
    EXPECT_EQ(Stored(), Value(kRaw, "old"));
    EXPECT_EQ(Shown(), "00000000  : 6f 6c 64 \r\n");
}

TEST_F(Editor, TwoWindowsShowOneValueUntilItIsDeleted)
{
    Store({kString, "one\0"s});
    Start("");
    // Fetched before the second window opens, because from then on the frame's lookup finds the
    // pane of the new window.
    const Window first = frame.Item(IDC_VALUE_PANE);
    Type("two");
    frame.Command(ID_WINDOW_NEW);
    EXPECT_THAT(frame.Text(), testing::EndsWith("String attribute:2"));
    EXPECT_EQ(Shown(), "two");
    Type("three");
    // Puts the caret between "tw" and "o". The save refreshes this pane with "three" and must not
    // move the caret to the start.
    first.Send(EM_SETSEL, 2, 2);
    frame.Command(ID_FILE_SAVE);
    EXPECT_EQ(first.Text(), "three");
    EXPECT_EQ(LOWORD(SendMessageA(first.Handle(), EM_GETSEL, 0, 0)), 2) << "typing goes on where it was";
    EXPECT_EQ(Stored(), Value(kString, "three\0"s));

    Window(GetParent(first.Handle())).Send(WM_SYSCOMMAND, SC_MAXIMIZE);
    test::Await("the title of the maximised window", [this] {
        return frame.Text() == "Dirvale Attribute Editor - [Ann@Sales@Acme - <9:100> - String attribute:1]";
    });
    Type("unsaved");
    // Deleting asks one question only: the unsaved text goes with the attribute, and both windows
    // close.
    frame.Command(ID_DELETE_ATTRIBUTE);
    EXPECT_THAT(test::AnswerMessageBox(IDYES), HasSubstr("delete the attribute Ann@Sales@Acme <9:100>,"));
    first.AwaitClosed();
    EXPECT_EQ(frame.Text(), "Dirvale Attribute Editor");
    EXPECT_EQ(Stored(), kAbsent);
}

TEST_F(Editor, AnEditOutlivesTheWindowInWhichItWasTyped)
{
    Store({kString, "one\0"s});
    Start("");
    const Window first(GetParent(frame.Item(IDC_VALUE_PANE).Handle()));
    frame.Command(ID_WINDOW_NEW);
    const Window second(GetParent(frame.Item(IDC_VALUE_PANE).Handle()));
    // Minimised, so that the save below has to work when the one remaining window is not open on
    // the screen.
    first.Send(WM_SYSCOMMAND, SC_MINIMIZE);
    second.Type(IDC_VALUE_PANE, "two");
    second.Close();
    frame.Command(ID_FILE_SAVE);
    EXPECT_EQ(Stored(), Value(kString, "two\0"s));
}

TEST_F(Editor, TheUsersRightsDecideWhatCanBeDone)
{
    Store({kString, "notice\0"s}, {9, 210000});
    lab.LogIn("Henrik Lund@Sales@Acme");
    Start("/a:210000");
    const Texts panes = frame.StatusPanes();
    // The third of these panes stays empty, as this user may search and read but has no further
    // right shown there.
    EXPECT_THAT(Texts(panes.begin() + 1, panes.begin() + 4), ElementsAre("Search", "Read", ""));
    Type("changed");
    frame.Command(ID_FILE_SAVE);
    // Exit succeeds only if no question about unsaved changes holds the editor up, so the typing
    // must not have left any.
    Exit();

    // Start would wait for a document with the right to read, which does not come here. The frame
    // has to be looked up again, since the old one went with the previous editor.
    LaunchOn("/a:250000");
    EXPECT_EQ(test::AnswerMessageBox(), "You do not have read access to this attribute!");
    frame = Window::Await("Dirvale Attribute Editor");
    test::Await("the document to close", [this] { return frame.Text() == "Dirvale Attribute Editor"; });
}

} // namespace
} // namespace attredit

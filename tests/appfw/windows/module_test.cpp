/*
 * Checks the services that a program uses besides its frames and dialogs: texts and pictures from
 * libraries, the clipboard, dragging, the file chooser and questions asked on threads. Choosers
 * and thread questions block, so they run on another thread, and their results are read after it
 * has ended. The library cases undo the environment variable and the language library they set,
 * because later cases run in the same process.
 */
#include "platform/appfw/automation/com_object.h"
#include "platform/appfw/data_transfer.h"
#include "platform/appfw/file_chooser.h"
#include "platform/appfw/graphics.h"
#include "platform/appfw/message_box.h"
#include "platform/appfw/threads.h"
#include "platform/appfw/window.h"
#include "platform/base/scope_exit.h"
#include "tests/appfw/windows/resource.h"
#include "tests/support/window_driver.h"

#include <gmock/gmock.h>

namespace appfw {
namespace {

constexpr char kSampleLibrary[] = "appfw_sample.dll";

// First, because a library that has started stays loaded.
TEST(Module, ALibraryThatCannotStartDoesNotLoad)
{
    SetEnvironmentVariableA("SAMPLE_REFUSES", "yes");
    EXPECT_FALSE(base::Library(LoadLibraryA(kSampleLibrary)));
    SetEnvironmentVariableA("SAMPLE_REFUSES", nullptr);
}

TEST(Module, ALibraryUsesItsOwnTextsAndTitle)
{
    const base::Library library(LoadLibraryA(kSampleLibrary));
    const auto showGreeting = base::FindExport<void()>(library.Get(), "ShowGreeting");
    ASSERT_TRUE(showGreeting);

    // Must exist before the call below, which does not return until its message box is answered.
    const test::ExpectedMessageBox box;
    showGreeting();
    EXPECT_EQ(box.Text(), "Hello from the library");
    EXPECT_EQ(box.Shown().caption, "Sample");
    EXPECT_EQ(LoadText(IDS_GREETING), "Hello from the program");
}

TEST(Module, ALanguageLibraryComesFirstAndNeedNotBeComplete)
{
    EXPECT_FALSE(ThisModule().UseResourceLibrary("missing.dll"));
    ASSERT_TRUE(ThisModule().UseResourceLibrary(kSampleLibrary));
    const base::ScopeExit restore([] {
        // Comes before FreeLibrary, so that no text is looked up in a library that has been
        // unloaded.
        ThisModule().Reset();
        FreeLibrary(GetModuleHandleA(kSampleLibrary));
    });

    EXPECT_EQ(LoadText(IDS_GREETING), "Hello from the library");
    EXPECT_EQ(FormatText(IDS_COUNT, 3, std::string("many")), "3 of many");
    // The library lacks this text, so the program's own is used. The first argument is itself "%2"
    // and comes out unchanged: inserted text is not searched for further marks.
    EXPECT_EQ(SubstituteText(IDS_ONLY_IN_PROGRAM, "%2", std::string("two")), "two before %2, 100%");
    EXPECT_TRUE(ThisModule().Icon(IDR_FRAME));
}

TEST(Images, ADrawingKeepsItsTransparencyInAnImageList)
{
    constexpr int kSize = 22;
    constexpr COLORREF kBackground = RGB(255, 255, 0);
    EXPECT_TRUE(ThisModule().Cursor(IDR_FRAME));
    CImageList images(kSize, kSize);
    EXPECT_EQ(images.Add(CBitmap::Load(IDB_BUTTONS).Get()), 0);
    EXPECT_EQ(images.Count(), 2);

    const base::Handle<HDC, DeleteDC> memory(CreateCompatibleDC(nullptr));
    const CBitmap surface(CreateBitmap(kSize, kSize, 1, 32, nullptr));
    const Canvas canvas(memory.Get());
    // A new memory DC holds a monochrome bitmap of one pixel, so colours can be drawn and read
    // back only after this.
    SelectObject(canvas.Get(), surface.Get());
    canvas.Fill({0, 0, kSize, kSize}, kBackground);
    ImageList_Draw(images.Get(), 1, canvas.Get(), 0, 0, ILD_TRANSPARENT);
    EXPECT_EQ(GetPixel(canvas.Get(), 0, 0), kBackground);
    EXPECT_EQ(GetPixel(canvas.Get(), kSize / 2, 4), RGB(0x2F, 0x6F, 0xB5));
}

TEST(Clipboard, KeepsATextAfterItsWindowHasGone)
{
    {
        CWnd owner;
        ASSERT_TRUE(owner.Create({.style = WS_POPUP}));
        ASSERT_TRUE(CopyToClipboard("Ann@Sales@Acme", owner));
    }
    ASSERT_TRUE(OpenClipboard(nullptr));
    // The handle still belongs to the clipboard, so it is locked for reading and not freed.
    const HANDLE text = GetClipboardData(CF_TEXT);
    EXPECT_STREQ(static_cast<const char*>(GlobalLock(text)), "Ann@Sales@Acme");
    GlobalUnlock(text);
    CloseClipboard();
}

/// Takes a text that is dropped on its window.
class TextTarget : public ComObject<IDropTarget> {
public:
    STDMETHODIMP DragEnter(IDataObject*, DWORD keys, POINTL at, DWORD* effect) override
    {
        return DragOver(keys, at, effect);
    }
    // Leaves copying as the only effect. When the source offers copy and link, copy remains, and
    // DragText returns it.
    STDMETHODIMP DragOver(DWORD, POINTL, DWORD* effect) override
    {
        *effect &= DROPEFFECT_COPY;
        return S_OK;
    }
    STDMETHODIMP DragLeave() override { return S_OK; }
    STDMETHODIMP Drop(IDataObject* data, DWORD keys, POINTL at, DWORD* effect) override
    {
        FORMATETC format{CF_TEXT, nullptr, DVASPECT_CONTENT, -1, TYMED_HGLOBAL};
        if (STGMEDIUM medium; data->GetData(&format, &medium) == S_OK) {
            // GetData leaves the block to the caller, so this owner frees it after the text has
            // been copied.
            const base::GlobalMemory block(medium.hGlobal);
            text = static_cast<const char*>(GlobalLock(block.Get()));
        }
        return DragOver(keys, at, effect);
    }

    std::string text;
};

TEST(Dragging, HandsItsTextToTheWindowUnderTheMouse)
{
    // Drag and drop needs OLE on this thread. Declared first, it ends after the window and the
    // target have gone.
    const OleApartment apartment;
    CWnd window;
    ASSERT_TRUE(window.Create({.style = WS_POPUP | WS_VISIBLE, .bounds = {0, 0, 200, 200}}));
    const auto target = MakeObject<TextTarget>();
    ASSERT_EQ(RegisterDragDrop(window, target.Get()), S_OK);
    // Lies inside the window, which covers 0 to 200 in both directions, so the drop finds the
    // target.
    SetCursorPos(100, 100);

    // The button is up already, so the drag ends at its first step.
    EXPECT_EQ(COleDropSource().DragText("Ann@Sales@Acme", DROPEFFECT_COPY | DROPEFFECT_LINK), DROPEFFECT_COPY);
    EXPECT_EQ(target->text, "Ann@Sales@Acme");
    RevokeDragDrop(window);
}

TEST(FileChooser, AddsTheDefaultExtension)
{
    std::optional<std::string> path;
    const test::Background run([&] {
        path = ChooseFileToSave({.filter = "Logs|*.log",
                                 .defaultExtension = "log",
                                 .path = "report",
                                 .folder = "C:\\",
                                 .title = "Save Log"});
    });
    test::Window::Await("Save Log").CloseWith(IDOK);
    run.Join();
    EXPECT_EQ(path, "C:\\report.log");
}

struct AskingThread : MessageThread {
    explicit AskingThread(std::function<void()> question) : ask(std::move(question)) {}
    bool InitInstance() override
    {
        ask();
        // Ends the thread without a message loop, so it lasts just as long as its question.
        return false;
    }
    std::function<void()> ask;
};

TEST(Questions, AreRefusedWhenTheThreadOrTheOwnerEndsFirst)
{
    std::optional<std::string> path;
    const auto choosing = std::make_shared<AskingThread>(
        [&] { path = ChooseFileToSave({.path = "report.log", .folder = "C:\\", .title = "Save Log"}); });
    ASSERT_TRUE(choosing->Start());
    test::Window::Await("Save Log");
    // Waits without a time limit, so it returns only if stopping the thread also closes the open
    // chooser.
    EXPECT_TRUE(choosing->Stop(INFINITE));
    EXPECT_EQ(path, std::nullopt);

    int answer = 0;
    const auto ask = [&] { answer = ShowMessage("Go on?", MB_OKCANCEL, "Question"); };
    const auto awaitQuestion = [] {
        test::Await("the question", [] { return IsWindowVisible(FindWindowA(nullptr, "Question")); });
    };
    CWnd owner;
    ASSERT_TRUE(owner.Create({.style = WS_POPUP | WS_VISIBLE}));
    const auto stopped = std::make_shared<AskingThread>(ask);
    stopped->SetMainWindow(owner);
    ASSERT_TRUE(stopped->Start());
    awaitQuestion();
    // The owner belongs to the test's thread and is disabled while the question is open. Stopping
    // the asking thread has to enable it again.
    EXPECT_FALSE(IsWindowEnabled(owner));
    EXPECT_TRUE(stopped->Stop(INFINITE));
    EXPECT_TRUE(IsWindowEnabled(owner));
    // Sets the answer back to 0, so that the IDCANCEL at the end must come from the second
    // question.
    EXPECT_EQ(std::exchange(answer, 0), IDCANCEL);

    const auto closed = std::make_shared<AskingThread>([&] {
        CWnd own;
        own.Create({.style = WS_POPUP | WS_VISIBLE});
        // Set before the question is asked, so once the question is visible the test can read the
        // main window and close it.
        MessageThread::Current()->SetMainWindow(own);
        ask();
    });
    ASSERT_TRUE(closed->Start());
    awaitQuestion();
    PostMessageA(closed->MainWindow(), WM_CLOSE, 0, 0);
    EXPECT_TRUE(closed->Wait(INFINITE));
    EXPECT_EQ(answer, IDCANCEL);
}

} // namespace
} // namespace appfw

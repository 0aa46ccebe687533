// The console as an OLE server, and as a container.
#include "platform/appfw/automation/com_ptr.h"
#include "platform/base/files.h"
#include "tests/console/running_console.h"
#include "tests/console/window/container.h"

namespace console {
namespace {

class Embedding : public RunningConsole {
protected:
    Embedding()
    {
        process = base::StartProcess(std::string(kProgram) + " /init");
        AwaitExit();
    }

    /// Hidden ones too.
    static int Consoles()
    {
        int count = 0;
        for (HWND window = nullptr; (window = FindWindowExA(nullptr, window, "OrvexWindow", nullptr));)
            count += GetMenu(window) != nullptr;
        return count;
    }

    /// The console that has the document which is active in ours.
    base::KernelHandle ServerOfEmbedded() const
    {
        for (HWND window = nullptr; (window = FindWindowExA(nullptr, window, "OrvexWindow", nullptr));) {
            DWORD owner = 0;
            if (GetWindowThreadProcessId(window, &owner) && owner != GetProcessId(process.Get()))
                return base::KernelHandle(OpenProcess(SYNCHRONIZE, FALSE, owner));
        }
        return {};
    }

    static appfw::ComPtr<IOleObject> CreateDocument()
    {
        CLSID id{};
        appfw::ComPtr<IOleObject> object;
        EXPECT_EQ(CLSIDFromProgID(L"DirvaleZeldesk.Document", &id), S_OK);
        EXPECT_EQ(CoCreateInstance(id, nullptr, CLSCTX_LOCAL_SERVER, IID_IOleObject, object.ReceiveUntyped()), S_OK);
        return object;
    }

    const appfw::OleApartment apartment;
};

TEST_F(Embedding, AClientGetsTheDocumentAndTheConsoleEndsWithIt)
{
    for (const bool opens : {false, true}) {
        appfw::ComPtr<IOleObject> object = CreateDocument();
        ASSERT_TRUE(object);
        EXPECT_TRUE(object.As<IDispatch>());
        SIZEL extent{};
        EXPECT_EQ(object->GetExtent(DVASPECT_CONTENT, &extent), S_OK);
        EXPECT_THAT(extent, testing::FieldsAre(3000, 3000));
        EXPECT_FALSE(test::Window::Find("Browsing - "));

        if (opens) {
            RECT position{};
            EXPECT_EQ(object->DoVerb(OLEIVERB_OPEN, nullptr, nullptr, 0, nullptr, &position), S_OK);
            test::Window::Await("Browsing - ").Screenshot("console_embedded");
            object->Close(OLECLOSE_NOSAVE);
        }
        object.Reset();
        AWAIT_THAT(Consoles(), 0);
    }
}

TEST_F(Embedding, OneConsoleBecomesActiveInsideAnother)
{
    Start();
    Open(kSales, kMembersOfSales);
    frame.Command(ID_INSERT_OBJECT);
    const auto chooser = test::Window::Await("Insert Object");
    constexpr UINT kObjectTypes = 1000;
    chooser.Choose(kObjectTypes, "Dirvale Zeldesk Document");
    chooser.CloseWith(IDOK);
    const HWND tree = frame.Item(IDC_TREE_PANE).Handle();
    AWAIT_THAT(IsWindowVisible(GetDlgItem(tree, ID_RESIZE_BAR)), true);

    // The first is the object's, and does not ask about the group.
    const base::KernelHandle server = ServerOfEmbedded();
    frame.Press(VK_DELETE);
    frame.Press(VK_ESCAPE);
    // Until the process has ended, the container is still letting go of the object, and cannot open it again.
    AWAIT_THAT(WaitForSingleObject(server.Get(), 0), WAIT_OBJECT_0);
    EXPECT_EQ(Consoles(), 1);
    EXPECT_FALSE(GetDlgItem(tree, ID_RESIZE_BAR));

    frame.Command(ID_PRINT_PREVIEW);
    const auto preview = test::Window::Await("Print Preview");
    preview.Screenshot("console_print_preview");
    preview.CloseWith(IDCANCEL);

    constexpr UINT kOpenVerb = 1;
    frame.Command(ID_OBJECT_VERB + kOpenVerb);
    AWAIT_THAT(Consoles(), 2);
}

TEST_F(Embedding, InPlaceItsToolbarTakesAnEdgeOfTheContainerAndExplainsItself)
{
    const auto container = appfw::MakeObject<Container>();
    const test::Window window(container->window.Get());
    appfw::ComPtr<IOleObject> object = CreateDocument();
    ASSERT_EQ(object->DoVerb(OLEIVERB_SHOW, nullptr, container.Get(), 0, window.Handle(), &Container::kPosition), S_OK);
    EXPECT_GT(container->border.top, 0);

    const HWND toolbar = window.Item(ID_IN_PLACE_TOOLBAR).Handle();
    PostMessageA(toolbar, TB_SETHOTITEM, 0, 0);
    AWAIT_THAT(container->statusText, L"Cuts the selection.");

    const test::Window inPlace = window.Item(ID_RESIZE_BAR);
    inPlace.Command(ID_IN_PLACE_TOOLBAR);
    AWAIT_THAT(container->border.top, 0);
    object->Close(OLECLOSE_NOSAVE);
    object.Reset();
    AWAIT_THAT(Consoles(), 0);
}

TEST_F(Embedding, ASavedCopyOpensAgainAndNoOtherFileDoes)
{
    appfw::ComPtr<IOleObject> object = CreateDocument();
    RECT position{};
    ASSERT_EQ(object->DoVerb(OLEIVERB_OPEN, nullptr, nullptr, 0, nullptr, &position), S_OK);
    test::Window::Await("Browsing - ").Command(ID_SAVE_COPY_AS);
    const auto chooser = test::Window::Await("Save");
    constexpr UINT kFileName = 1148;
    chooser.Focus(kFileName);
    SendMessageA(chooser.Item(kFileName).Handle(), WM_SETTEXT, 0, reinterpret_cast<LPARAM>("C:\\copy.zel"));
    chooser.CloseWith(IDOK);
    AWAIT_THAT(base::FileExists("C:\\copy.zel"), true);
    object->Close(OLECLOSE_NOSAVE);
    object.Reset();
    AWAIT_THAT(Consoles(), 0);

    const base::KernelHandle refused = base::StartProcess(std::string(kProgram) + " C:\\Lab\\acme.json");
    EXPECT_THAT(test::AnswerMessageBox(), testing::StartsWith("Failed to open C:\\Lab\\acme.json"));
    EXPECT_NE(base::WaitForExit(refused.Get()), 0u);

    process = base::StartProcess(std::string(kProgram) + " C:\\copy.zel");
    frame = test::Window::Await("Browsing - ");
}

} // namespace
} // namespace console

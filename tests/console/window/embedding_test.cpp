// The console as an OLE server, and as a container.
#include "platform/appfw/automation/com_ptr.h"
#include "tests/console/running_console.h"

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

    const appfw::OleApartment apartment;
};

TEST_F(Embedding, AClientGetsTheDocumentAndTheConsoleEndsWithIt)
{
    CLSID id{};
    ASSERT_EQ(CLSIDFromProgID(L"DirvaleZeldesk.Document", &id), S_OK);
    for (const bool opens : {false, true}) {
        appfw::ComPtr<IOleObject> object;
        ASSERT_EQ(CoCreateInstance(id, nullptr, CLSCTX_LOCAL_SERVER, IID_IOleObject, object.ReceiveUntyped()), S_OK);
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
    frame.Command(ID_INSERT_OBJECT);
    const auto chooser = test::Window::Await("Insert Object");
    constexpr UINT kObjectTypes = 1000;
    chooser.Choose(kObjectTypes, "Dirvale Zeldesk Document");
    chooser.CloseWith(IDOK);
    const HWND tree = frame.Item(IDC_TREE_PANE).Handle();
    AWAIT_THAT(IsWindowVisible(GetDlgItem(tree, ID_RESIZE_BAR)), true);

    frame.Command(ID_CANCEL_EMBEDDED_EDIT);
    AWAIT_THAT(Consoles(), 1);
    EXPECT_FALSE(GetDlgItem(tree, ID_RESIZE_BAR));
}

} // namespace
} // namespace console

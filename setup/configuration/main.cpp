// The control panel of the installed client. It accepts /DEBUG like the other setup programs, and has nothing to add.
#include "client/programs/common/program.h"
#include "orvex/client_common.h"
#include "orvex/client_support.h"
#include "platform/base/guarded.h"
#include "setup/common/window_class.h"
#include "setup/configuration/areas.h"
#include "setup/configuration/panel.h"
#include "setup/configuration/resources/resource_ids.h"

#include <windowsx.h>

#include <cstdlib>

namespace configuration {
namespace {

constexpr char kHelpFile[] = "ORXSETUP.HLP";

std::optional<Panel> g_panel;

HICON ProgramIcon()
{
    return LoadIconA(GetModuleHandleA(nullptr), "TolmarSetup");
}

void OnCommand(HWND window, UINT command)
{
    if (command - ID_FIRST_AREA < Areas().size())
        Areas()[command - ID_FIRST_AREA].edit(window);
    else if (command == ID_HELP_CONTENTS)
        OrvexHelp(window, kHelpFile, HELP_CONTENTS, 0);
    else if (command == ID_HELP_ON_HELP)
        OrvexHelp(window, kHelpFile, HELP_HELPONHELP, 0);
    else if (command == ID_ABOUT)
        AboutBox(window, GetModuleHandleA(nullptr), programs::Resources(), ProgramIcon());
    else if (command == ID_EXIT)
        SendMessageA(window, WM_CLOSE, 0, 0);
}

void OpenSelection(HWND window)
{
    PostMessageA(window, WM_COMMAND, ID_FIRST_AREA + g_panel->Selection(), 0);
}

void OnPaint(HWND window)
{
    PAINTSTRUCT painting;
    BeginPaint(window, &painting);
    base::Guarded([&] { g_panel->Paint(painting.hdc); });
    EndPaint(window, &painting);
}

LRESULT OnMessage(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    switch (message) {
    case WM_CREATE:
        g_panel.emplace(window);
        return 0;
    case WM_PAINT:
        OnPaint(window);
        return 0;
    case WM_LBUTTONDOWN:
    case WM_LBUTTONDBLCLK:
        if (g_panel->SelectAt({GET_X_LPARAM(lParam), GET_Y_LPARAM(lParam)}) && message == WM_LBUTTONDBLCLK)
            OpenSelection(window);
        return 0;
    case WM_KEYDOWN:
        wParam == VK_RETURN ? OpenSelection(window) : g_panel->MoveSelection(wParam);
        return 0;
    case WM_COMMAND:
        OnCommand(window, LOWORD(wParam));
        return 0;
    case WM_DESTROY:
        OrvexHelpQuit(window, kHelpFile);
        PostQuitMessage(EXIT_SUCCESS);
        return 0;
    default:
        return DefWindowProcA(window, message, wParam, lParam);
    }
}

LRESULT CALLBACK WindowProcedure(HWND window, UINT message, WPARAM wParam, LPARAM lParam)
{
    return base::Guarded<LRESULT>(-1, [&] { return OnMessage(window, message, wParam, lParam); });
}

int Run()
{
    const setup::WindowClass windowClass({.style = CS_HREDRAW | CS_VREDRAW | CS_DBLCLKS,
                                          .lpfnWndProc = WindowProcedure,
                                          .hIcon = ProgramIcon(),
                                          .hbrBackground = GetStockBrush(WHITE_BRUSH),
                                          .lpszClassName = "ClientcfgClass"});
    // It is the user who destroys it.
    const HWND window =
        windowClass.Create("ORVEX\xAE Setup", WS_OVERLAPPEDWINDOW, IconGrid::WindowSize(Areas().size())).Release();
    if (!window)
        return EXIT_FAILURE;
    SetMenu(window, LoadMenuA(programs::Resources(), "ClientcfgMenu"));
    ShowWindow(window, SW_SHOWDEFAULT);

    MSG message;
    while (GetMessageA(&message, nullptr, 0, 0) > 0) {
        TranslateMessage(&message);
        DispatchMessageA(&message);
    }
    return message.wParam;
}

} // namespace
} // namespace configuration

int WINAPI WinMain(HINSTANCE, HINSTANCE, char*, int)
{
    return programs::RunProgram("clientcfgr.dll", configuration::Run);
}

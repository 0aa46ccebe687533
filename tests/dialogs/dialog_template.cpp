/*
 * Opens a dialog for its looks alone. Creation fails when a control's class is unknown, so the
 * constructor first walks through the raw template and registers a blank class for such names,
 * then creates the dialog with a procedure that handles nothing. The walk has to follow the
 * template's variable lengths exactly, as one misread field shifts all that come after it.
 */
#include "tests/dialogs/dialog_template.h"

#include <commctrl.h>

#include <string>

namespace test {
namespace {

// Stands before a number in a name field, and is the second word of an extended template.
constexpr WORD kOrdinalMark = 0xFFFF;

/// The sizes, in words, in which the two formats of a template differ.
struct TemplateFormat {
    size_t styleAt;
    size_t countAt;
    size_t head;
    size_t fontNumbers;
    size_t controlHead;
};

// Style and extended style take 2 words each, the count 1, position and size 4: a head of 9.
constexpr TemplateFormat kPlain{0, 4, 9, 1, 9};
constexpr TemplateFormat kExtended{6, 8, 13, 3, 12};

/// Passes a field that is a text or a number; a number reads as empty.
std::wstring TakeName(const WORD*& at)
{
    if (*at == kOrdinalMark) {
        at += 2;
        return {};
    }
    std::wstring name = reinterpret_cast<const wchar_t*>(at);
    at += name.size() + 1;
    return name;
}

void EnsureClass(const std::wstring& name, WNDPROC procedure, int extraBytes = 0)
{
    WNDCLASSW known{};
    if (name.empty() || GetClassInfoW(nullptr, name.c_str(), &known))
        return;
    // CS_GLOBALCLASS lets the dialog find the class although it is created under the instance of
    // another binary.
    const WNDCLASSW blank{.style = CS_GLOBALCLASS,
                          .lpfnWndProc = procedure,
                          .cbWndExtra = extraBytes,
                          .hInstance = GetModuleHandleA(nullptr),
                          .hbrBackground = GetSysColorBrush(COLOR_WINDOW),
                          .lpszClassName = name.c_str()};
    RegisterClassW(&blank);
}

/// Registers the classes that a template names and nobody has, and returns its style.
DWORD PrepareFor(const WORD* at)
{
    const TemplateFormat& format = at[1] == kOrdinalMark ? kExtended : kPlain;
    const DWORD style = MAKELONG(at[format.styleAt], at[format.styleAt + 1]);
    const int controls = at[format.countAt];

    at += format.head;
    [[maybe_unused]] const auto menu = TakeName(at);
    // DefDlgProc keeps its state in the window's extra bytes, which a dialog class must therefore
    // reserve.
    EnsureClass(TakeName(at), DefDlgProcW, DLGWINDOWEXTRA);
    [[maybe_unused]] const auto title = TakeName(at);
    if (style & DS_SETFONT)
        TakeName(at += format.fontNumbers);

    for (int control = 0; control < controls; ++control) {
        // Each control starts on a DWORD boundary, at most one word away.
        const bool aligned = reinterpret_cast<uintptr_t>(at) % sizeof(DWORD) == 0;
        at += format.controlHead + !aligned;
        EnsureClass(TakeName(at), DefWindowProcW);
        [[maybe_unused]] const auto text = TakeName(at);
        const WORD extraBytes = *at++;
        // Rounds up to whole words: 3 bytes take 2.
        at += (extraBytes + 1) / sizeof(WORD);
    }
    return style;
}

INT_PTR CALLBACK Ignore(HWND, UINT, WPARAM, LPARAM)
{
    return FALSE;
}

} // namespace

OpenTemplate::OpenTemplate(HMODULE resources, const char* name)
{
    // Has to precede the walk, or common controls could be taken for unknown classes and left
    // blank.
    constexpr INITCOMMONCONTROLSEX kEveryControl{sizeof kEveryControl, 0xFFFF};
    InitCommonControlsEx(&kEveryControl);

    const void* const content = LockResource(LoadResource(resources, FindResourceA(resources, name, RT_DIALOG)));
    // A child dialog cannot be created without a parent.
    if (PrepareFor(static_cast<const WORD*>(content)) & WS_CHILD)
        m_host.Reset(CreateWindowA(WC_STATICA, "", WS_POPUP | WS_VISIBLE, 0, 0, GetSystemMetrics(SM_CXSCREEN),
                                   GetSystemMetrics(SM_CYSCREEN), nullptr, nullptr, nullptr, nullptr));
    m_dialog.Reset(CreateDialogIndirectA(resources, static_cast<const DLGTEMPLATE*>(content), m_host.Get(), Ignore));
    ShowWindow(m_dialog.Get(), SW_SHOW);
}

} // namespace test

/*
 * Finds faults in an open dialog by measuring its windows. LayoutFaults describes the children one
 * by one in the dialog's coordinates, holds each against the client area, against the room its
 * text needs and against the children before it, and collects a line per fault. Whether two
 * controls may share a place depends on their classes and styles, as does the way in which a text
 * is measured.
 */
#include "tests/dialogs/layout_faults.h"

#include "platform/base/strings.h"
#include "tests/support/window_access.h"

#include <commctrl.h>

#include <optional>

namespace test {
namespace {

/// The pixels of a control's width that are not for its text.
constexpr int kCheckMarkRoom = 17;
constexpr int kButtonEdgeRoom = 8;
constexpr int kGroupCornerRoom = 16;

struct Control {
    HWND window;
    DWORD style;
    RECT bounds;
    std::string text;

    bool Is(const char* className) const { return HasClass(window, className); }
    std::string Name() const
    {
        // The cast shows the id 65535, which labels commonly have, as -1. Long texts are cut to 30
        // characters.
        return base::Format("%d \"%.30s\"", static_cast<short>(GetDlgCtrlID(window)), text.c_str());
    }
};

struct TextPlace {
    int reserved = 0;
    UINT format = 0;
};

Control Describe(HWND window)
{
    Control control{window, StyleOf(window), {}, TextOfWindow(window)};
    GetWindowRect(window, &control.bounds);
    // From screen to parent coordinates, the ones in which GetClientRect gives the dialog's area.
    MapWindowPoints(HWND_DESKTOP, GetParent(window), reinterpret_cast<POINT*>(&control.bounds), 2);
    return control;
}

bool Encloses(const RECT& outer, const RECT& inner)
{
    return outer.left <= inner.left && outer.top <= inner.top && inner.right <= outer.right &&
           inner.bottom <= outer.bottom;
}

bool IsContainer(const Control& control)
{
    // The same style bits mean different things to buttons and statics, so each test of them below
    // goes with one of the class.
    const DWORD kind = control.style & SS_TYPEMASK;
    const bool frame = (SS_BLACKRECT <= kind && kind <= SS_WHITEFRAME) || kind == SS_ETCHEDFRAME;
    return (control.Is(WC_BUTTONA) && (control.style & BS_TYPEMASK) == BS_GROUPBOX) ||
           (control.Is(WC_STATICA) && frame) || control.Is(WC_TABCONTROLA);
}

// The order matters: a control may lie wholly within a frame, group box or tab control, and a spin
// control on its edit field, but not the reverse. Overlap therefore asks both ways.
bool MayLieOn(const Control& upper, const Control& lower)
{
    return (IsContainer(lower) && Encloses(lower.bounds, upper.bounds)) ||
           (upper.Is(UPDOWN_CLASSA) && lower.Is(WC_EDITA));
}

bool Overlap(const Control& one, const Control& other)
{
    // Right and bottom edges lie outside a rectangle, so a control that ends at 50 and one that
    // starts at 50 do not intersect.
    RECT common;
    return (one.style & other.style & WS_VISIBLE) && IntersectRect(&common, &one.bounds, &other.bounds) &&
           !MayLieOn(one, other) && !MayLieOn(other, one);
}

std::optional<TextPlace> PlaceInStatic(DWORD style)
{
    const DWORD kind = style & SS_TYPEMASK;
    const bool wraps = kind == SS_LEFT || kind == SS_CENTER || kind == SS_RIGHT;
    // Icons, pictures and owner-drawn statics have no text to measure, and one with an ellipsis is
    // meant to be shortened.
    if ((!wraps && kind != SS_SIMPLE && kind != SS_LEFTNOWORDWRAP) || (style & SS_ELLIPSISMASK))
        return std::nullopt;
    const UINT lines = wraps && !(style & SS_CENTERIMAGE) ? DT_WORDBREAK : 0;
    return TextPlace{0, lines | DT_EXPANDTABS | (style & SS_NOPREFIX ? DT_NOPREFIX : 0)};
}

std::optional<TextPlace> PlaceInButton(DWORD style)
{
    const DWORD kind = style & BS_TYPEMASK;
    if ((style & (BS_ICON | BS_BITMAP)) || kind == BS_OWNERDRAW)
        return std::nullopt;
    const bool pushes = kind == BS_PUSHBUTTON || kind == BS_DEFPUSHBUTTON || (style & BS_PUSHLIKE);
    // A check box drawn as a push button has no mark, so it loses 8 pixels and not 17.
    const int reserved = kind == BS_GROUPBOX ? kGroupCornerRoom : pushes ? kButtonEdgeRoom : kCheckMarkRoom;
    return TextPlace{reserved, static_cast<UINT>(style & BS_MULTILINE ? DT_WORDBREAK : DT_SINGLELINE)};
}

/// How many pixels the control lacks for its text, across and down.
SIZE Shortfall(const Control& control)
{
    const auto place = control.Is(WC_STATICA)   ? PlaceInStatic(control.style)
                       : control.Is(WC_BUTTONA) ? PlaceInButton(control.style)
                                                : std::nullopt;
    if (!place || control.text.empty())
        return {};

    RECT room{};
    GetClientRect(control.window, &room);
    room.right -= place->reserved;
    // DrawText starts from this width. With word breaks it keeps the width and moves the bottom
    // down; on a single line it moves the right edge. A line of 95 pixels in a room of 80 lacks
    // 15.
    RECT needed = room;
    const HDC context = GetDC(control.window);
    // A fresh context has the system font, whose measures would be wrong for the control.
    SelectObject(context, reinterpret_cast<HFONT>(SendMessageA(control.window, WM_GETFONT, 0, 0)));
    DrawTextA(context, control.text.c_str(), -1, &needed, place->format | DT_CALCRECT);
    ReleaseDC(control.window, context);
    return {std::max(needed.right - room.right, 0L), std::max(needed.bottom - room.bottom, 0L)};
}

} // namespace

std::vector<std::string> LayoutFaults(HWND dialog)
{
    RECT area{};
    GetClientRect(dialog, &area);

    std::vector<std::string> faults;
    std::vector<Control> earlier;
    for (const HWND window : ChildrenOf(dialog)) {
        const Control control = Describe(window);
        if (!Encloses(area, control.bounds))
            faults.push_back(control.Name() + " leaves the dialog");
        if (const SIZE lack = Shortfall(control); lack.cx || lack.cy)
            faults.push_back(control.Name() + base::Format(" cuts its text by %ld x %ld pixels", lack.cx, lack.cy));
        // Looking only at earlier controls reports each pair once.
        for (const Control& other : earlier) {
            if (Overlap(control, other))
                faults.push_back(control.Name() + " overlaps " + other.Name());
        }
        earlier.push_back(control);
    }
    return faults;
}

} // namespace test

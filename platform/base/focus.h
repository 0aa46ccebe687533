// Where the keyboard goes when a control can no longer have it.
#pragma once

#include <windows.h>

namespace base {

/// Takes the focus off a control that is about to be disabled, since it would leave the keyboard dead there. It goes
/// back to the list or field that a button acts on, not on to the next button: whoever presses Space or Enter once more
/// does not mean that one.
void ReleaseFocus(HWND control);

/// Lets the arrow keys move only among neighbours of one kind: radio buttons, check boxes or push buttons. In a
/// template only labels start a group, so that they would lead from a button into the field before it.
void KeepArrowKeysAmongLikes(HWND dialog);

} // namespace base

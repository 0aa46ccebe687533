// Text for the clipboard and for dragging.
#pragma once

#include <windows.h>

#include <ole2.h>

#include <map>
#include <string_view>

namespace appfw {

/// The text stays on the clipboard when the program ends.
bool CopyToClipboard(std::string_view text, HWND owner);

/// The source of a drag with the left button.
class COleDropSource {
public:
    /// The cursor for a DROPEFFECT_, in place of the system's.
    void UseCursor(DWORD effect, HCURSOR cursor) { m_cursors[effect] = cursor; }

    /// Returns when the button is released, with the effect that the target chose among those allowed.
    DWORD DragText(std::string_view text, DWORD allowedEffects) const;

private:
    std::map<DWORD, HCURSOR> m_cursors;
};

} // namespace appfw

// A row of picture buttons, each for a command of its frame.
#pragma once

#include "platform/appfw/graphics.h"
#include "platform/appfw/window.h"

namespace appfw {

/// Buttons are enabled, pressed and explained as the frame's commands say.
class Toolbar : public CWnd {
public:
    /// `id` is also the command that shows and hides it, once it is docked.
    bool Create(HWND frame, UINT id, const Text& caption, SIZE imageSize);

    /// Copies the image; null gives a blank button.
    bool AddButton(UINT command, HBITMAP image);
    void AddSeparator();
    int ButtonCount() const { return Send(TB_BUTTONCOUNT); }

    /// Keeps it from being docked at the left and right.
    void KeepHorizontal() { m_horizontalOnly = true; }
    bool IsHorizontalOnly() const { return m_horizontalOnly; }
    /// Lays the buttons out in a column or a row, and returns the room that they take.
    SIZE Arrange(bool vertical) const;
    /// The same in rows of at most this width.
    SIZE Wrap(int width) const;

    void Update(CommandTarget& target) const;

private:
    TBBUTTON ButtonAt(int index) const;

    CImageList m_images;
    bool m_horizontalOnly = false;
};

} // namespace appfw

// Opens a dialog template without the code that belongs to it.
#pragma once

#include "platform/base/handle.h"

namespace test {

/// The dialog shows its controls as the template has them. A control of a class that only its own program registers
/// is a blank window.
class OpenTemplate {
public:
    OpenTemplate(HMODULE resources, const char* name);

    /// Null when the template is faulty.
    HWND Dialog() const { return m_dialog.Get(); }

private:
    using OwnedWindow = base::Handle<HWND, DestroyWindow>;

    /// The parent of a page.
    OwnedWindow m_host;
    OwnedWindow m_dialog;
};

} // namespace test

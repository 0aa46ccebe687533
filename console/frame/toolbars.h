// The main window's three toolbars.
#pragma once

#include "console/types/type_list.h"
#include "platform/appfw/toolbar.h"

namespace console {

/// A New button for each type in the directory that can be created.
class CAdminToolBar : public appfw::Toolbar {
public:
    bool Create(HWND frame, const CTypeList& types);
};

/// Browse All, and a button for each type of member.
class CBrowseToolBar : public appfw::Toolbar {
public:
    bool Create(HWND frame, const CTypeList& types);
};

/// The Stop button.
class CSearchToolBar : public appfw::Toolbar {
public:
    bool Create(HWND frame);
};

} // namespace console

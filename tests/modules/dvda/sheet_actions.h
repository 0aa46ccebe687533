// What a user does on ZELDVDA's pages, wherever the sheet was opened.
#pragma once

#include "modules/dvda/resource.h"
#include "tests/support/staged_files.h"
#include "tests/support/window_driver.h"

#include <dlgs.h>

namespace test {

// Import() writes this file before it opens the dialog, and exports are saved to it by default, so
// a test that needs to keep one must use another path.
constexpr char kListFile[] = "C:\\list.txt";

/// Answers the file dialog that is about to open.
inline void ChooseFile(const char* title, const std::string& path = kListFile)
{
    // Call this after the click that opens the dialog, since it waits for the title to appear. The
    // path goes straight into the file name box, cmb13 of the common dialog.
    const Window chooser = Window::Await(title);
    SetWindowTextA(chooser.Item(cmb13).Handle(), path.c_str());
    chooser.CloseWith(IDOK);
}

inline void Import(const Window& sheet, UINT button, std::string_view content)
{
    PlaceFile(kListFile, content);
    sheet.Click(button);
    ChooseFile("Open");
}

inline void AddExclusion(const Window& sheet, const char* item, const char* group, const char* organization)
{
    // The same button opens different dialogs on different pages, so the Exclusions page must be
    // showing, with its exclusions chosen and not the exceptions.
    sheet.Click(IDC_NEW_ENTRY);
    const Window dialog = Window::Await("Add New Exclusions");
    dialog.Type(IDC_ITEM, item);
    dialog.Type(IDC_GROUP, group);
    dialog.Type(IDC_ORGANIZATION, organization);
    dialog.CloseWith(IDOK);
}

inline void AddSortKey(const Window& sheet, const char* nameClass, UINT radio)
{
    sheet.Click(IDC_NEW_ENTRY);
    const Window dialog = Window::Await("Add A New Sort Keyword");
    dialog.Choose(IDC_CLASS, nameClass);
    // The radio button sets position and direction together, as IDC_SECOND_FORWARD does.
    dialog.Click(radio);
    dialog.CloseWith(IDOK);
}

} // namespace test

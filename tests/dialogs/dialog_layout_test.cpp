// Every dialog of every staged binary. Their pictures go to the build's screenshots/dialogs folder.
#include "platform/base/files.h"
#include "platform/base/library.h"
#include "platform/base/strings.h"
#include "tests/dialogs/dialog_template.h"
#include "tests/dialogs/layout_faults.h"
#include "tests/dialogs/resource.h"
#include "tests/support/screenshot.h"

#include <gmock/gmock.h>

namespace test {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::StartsWith;

// Goes down the folders depth first and appends to the caller's list, so that several roots can
// share one. A folder that does not exist adds nothing.
void CollectFiles(const std::string& folder, std::vector<std::string>& files)
{
    WIN32_FIND_DATAA entry;
    const base::FindHandle search(FindFirstFileA(base::JoinPath(folder, "*").c_str(), &entry));
    // The first entry comes with the search handle, so FindNextFile is called only after a turn of
    // the loop.
    for (bool more = static_cast<bool>(search); more; more = FindNextFileA(search.Get(), &entry)) {
        const std::string path = base::JoinPath(folder, entry.cFileName);
        // Folders whose names begin with a dot are passed over; "." and ".." are among them and
        // would make the recursion endless.
        if (!(entry.dwFileAttributes & FILE_ATTRIBUTE_DIRECTORY))
            files.push_back(path);
        else if (entry.cFileName[0] != '.')
            CollectFiles(path, files);
    }
}

BOOL CALLBACK CollectName(HMODULE, const char*, char* name, LONG_PTR names)
{
    // A resource's number can be given as a text too.
    reinterpret_cast<std::vector<std::string>*>(names)->push_back(
        IS_INTRESOURCE(name) ? base::Format("#%u", LOWORD(reinterpret_cast<ULONG_PTR>(name))) : name);
    // FALSE would end the enumeration after the first dialog.
    return TRUE;
}

void CheckDialogsOf(const std::string& path)
{
    // Loaded as data, the binary runs none of its code. A file that is no binary gives a null
    // handle and so an empty list of names.
    const base::Library binary(LoadLibraryExA(path.c_str(), nullptr, LOAD_LIBRARY_AS_DATAFILE));
    std::vector<std::string> names;
    if (binary)
        EnumResourceNamesA(binary.Get(), RT_DIALOG, CollectName, reinterpret_cast<LONG_PTR>(&names));

    for (const std::string& name : names) {
        const OpenTemplate open(binary.Get(), name.c_str());
        // Dialog #101 gets a label that ends in -101, which names its picture too.
        const std::string label = base::FileNameOf(path) + "-" + std::string(base::Trim(name, "#"));
        if (!open.Dialog()) {
            ADD_FAILURE() << label << " cannot be opened";
            continue;
        }
        for (const std::string& fault : LayoutFaults(open.Dialog()))
            ADD_FAILURE() << label << ": control " << fault;
        SaveScreenshot(open.Dialog(), "dialogs\\" + label);
    }
}

TEST(DialogLayout, NoControlOverlapsLeavesItsDialogOrCutsItsText)
{
    std::vector<std::string> files;
    CollectFiles("C:\\Orvex", files);
    CollectFiles("C:\\Orvex95", files);
    // An empty stage must not pass for one without faults.
    ASSERT_THAT(files, testing::Not(IsEmpty()));
    for (const std::string& path : files)
        CheckDialogsOf(path);
}

TEST(DialogLayout, TheCheckTellsSoundFromFaulty)
{
    const OpenTemplate sound(base::ThisModule(), MAKEINTRESOURCEA(IDD_SOUND));
    ASSERT_TRUE(sound.Dialog());
    EXPECT_THAT(LayoutFaults(sound.Dialog()), IsEmpty());

    const OpenTemplate faulty(base::ThisModule(), MAKEINTRESOURCEA(IDD_FAULTY));
    // Faults come in the order of the controls. The overlap is listed once, under the later of the
    // two controls.
    EXPECT_THAT(LayoutFaults(faulty.Dialog()),
                ElementsAre(StartsWith("10 \"Needs two lines\" cuts"), StartsWith("11 \"No room for the box\" cuts"),
                            "13 \"Over\" overlaps 12 \"\"", "14 \"Out\" leaves the dialog"));
}

} // namespace
} // namespace test

// What DVBROWSE exports: dialogs in which the user picks directory names through directory assistance. Callers load
// the library and bind by name:
//
//     base::FindExport<decltype(VevDlgBrowseDvdaSetLang)>(library, "VevDlgBrowseDvdaSetLang")
//
// The dialogs run on the calling thread, owned by its active window. A null title or an empty path keeps the default.
#pragma once

#include "orvex/dvda.h"
#include "platform/appfw/texts.h"

#include <initializer_list>

namespace browse {

constexpr char kLibraryFile[] = ".\\DvBrowse.Dll";

constexpr VEV_STATUS kNoNameBuffer = 57;

/// A category word holds a bit for each category that "Look in" offers, and above those the one that it starts with.
constexpr int kStartCategoryShift = 28;
constexpr uint32_t kAllCategories = 0;

/// Of the categories VEV_DVDA_USERS to VEV_DVDA_NICKNAMES. When none is offered, all are.
constexpr uint32_t CategoryWord(uint16_t start, std::initializer_list<uint16_t> offered = {})
{
    uint32_t word = uint32_t{start} << kStartCategoryShift;
    for (const uint16_t category : offered)
        word |= 1u << category;
    return word;
}

// Button flags
constexpr uint32_t kNoViewAttributes = 0x1;
constexpr uint32_t kNoFindByAttribute = 0x2;

/// Gets IDOK, or IDCANCEL also when no service could be reached.
using Callback = void __cdecl(uint32_t userData, int code);

} // namespace browse

// `dialogResult` may be null. It receives IDOK, IDCANCEL, the status of a connection that the user gave up on, or -1
// when the dialog could not be made.
extern "C" {

/// Chooses the language library that the registry names for a language other than English.
VEV_STATUS __cdecl VevDlgBrowseDvdaSetLang(LANGID language);

/// `*length` is the size of `name` on entry, at least VEV_NAME_SIZE, and on return the length of the name, which is
/// empty unless the user confirmed. kNoNameBuffer or VEV_DV_NAME_CUT, without a dialog, when the buffer will not do.
VEV_STATUS __cdecl VevDlgBrowseDvdaSingleSelect1(uint32_t categories, uint32_t flags, const char* title,
                                                 int* dialogResult, char* name, uint32_t* length, const char* avdPath);
/// The same with every category and both attribute buttons.
VEV_STATUS __cdecl VevDlgBrowseDvdaSingleSelect(HWND unused, const char* title, int* dialogResult, char* name,
                                                uint32_t* length, const char* avdPath);

/// `names` receives the names in the order in which they were selected; none unless the user confirmed.
VEV_STATUS __cdecl VevDlgBrowseDvdaMultiSelect1(uint32_t categories, uint32_t flags, const char* title,
                                                int* dialogResult, appfw::CStringList* names, const char* avdPath);
/// Returns at once and leaves the dialog to the caller's message loop. `callback` runs once, when the dialog ends;
/// `names` must last until then, and the library must stay loaded until the window is gone.
VEV_STATUS __cdecl VevDlgBrowseDvdaMultiSelectModeless(uint32_t categories, uint32_t flags, const char* title,
                                                       appfw::CStringList* names, const char* avdPath,
                                                       uint32_t userData, browse::Callback* callback);
}

// The contract between the console and an administration module: what the module exports, and how it announces itself.
#pragma once

#include "platform/appfw/threads.h"

#include <cstdint>

namespace console {

class CDvdaClient;

/// The kinds of object. Those of a group's members are bits, so that several make a mask.
enum TypeId : int32_t {
    kUnknownType = -1,
    kNoType = 0,
    kUserType = 1,
    kListType = 2,
    kNicknameType = 4,
    kServiceType = 8,
    kGroupType = 0x10,
    kOrganizationType = 0x20,
    kFileServiceType = 0x80,   ///< in masks only
    kPrintServiceType = 0x100, ///< in masks only
    kAllMemberTypes = 0x200F,
    kServerType = 0x4000,
    kServerPatternType = 0x8000,
    kDirectoryPatternType = 0x10000,
    kDirectoryRootType = 0x80000,
    kServersRootType = 0x100000,
};

/// A category refines a type: it is a service's program, or marks a special list. Users and ordinary lists have 0.
constexpr int32_t kAnyCategory = -1;
constexpr int32_t kPlainCategory = 0;
constexpr int32_t kMailCategory = 4;
constexpr int32_t kLdapCategory = 55;
constexpr int32_t kAdminListCategory = 100;

/// The values of a module's record, which is the subkey of kModulesKey that bears the module's name.
namespace record {

/// The module's file. The installer writes it, and VevRegisterDLL adds the rest only where it exists.
constexpr char kPath[] = "Path";
constexpr char kTypeId[] = "VevTypeID";
/// A text: decimal numbers with commas between them.
constexpr char kCategories[] = "ServiceCategory";
/// The type's name, in the singular.
constexpr char kDescription[] = "Description";
// The ids of bitmaps in the module; see orvex_add_type_images. 0 means that the type cannot be created, or browsed.
constexpr char kCreatable[] = "Creatable";
constexpr char kBrowseable[] = "Browseable";
constexpr char kSmallImage[] = "SmallImage";
constexpr char kLargeImage[] = "LargeImage";

} // namespace record

/// The page number that leaves the choice of the first page to the sheet.
constexpr int kDefaultPage = -1;

} // namespace console

// A module exports those that it offers. They always get two arguments, so they must not be WINAPI. Names are in full.
// The console calls them on its main thread, but those that delete, rename or move on a thread of their own, since a
// silent server can hold them up.
//
// The Show functions return the thread that shows the window, or null. It must have been started, and must go on after
// its window has closed, until WM_QUIT: the console takes a share of it, raises its main window, and stops it.
extern "C" {

appfw::MessageThread* __cdecl ShowProperties(const char* name, int page);
/// `container` is where the new object goes; it may be empty, or the name of a pattern or root.
appfw::MessageThread* __cdecl ShowWizard(const char* container, int reserved);
appfw::MessageThread* __cdecl ShowCommInfo(const char* server, int page);
appfw::MessageThread* __cdecl ShowStatistics(const char* server, int page);
/// `client` may be null. It stays the console's and outlives the thread, but may be disconnected at any time.
appfw::MessageThread* __cdecl ShowNicknames(const char* name, console::CDvdaClient* client);

/// Asks first. IDOK or IDYES when the object is gone; 0, IDCANCEL or IDNO when it is not.
int __cdecl DeleteDirvaleItem(const char* name, int reserved);
/// These two answer IDOK when it was done, and IDCANCEL when not. The console reports 0 as a module that did not load.
int __cdecl RenameDirvaleItem(const char* name, int reserved);
int __cdecl MoveDirvaleGroup(const char* group, int reserved);

/// Writes the module's record. `key` is kModulesKey, with its final backslash.
void __cdecl VevRegisterDLL(const char* key, int reserved);
}

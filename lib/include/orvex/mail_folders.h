/* The folders of a mailbox and their field indexes. The listings accept any mailbox with administrator access. */
#pragma once

#include "orvex/mail_values.h"

VEV_BEGIN_DECLARATIONS

/* The service's own folders */
#define VEV_MAIL_GENERAL_FOLDER "General"
#define VEV_MAIL_WASTEBASKET "Wastebasket"

#define VEV_MAIL_LONG_NAME_SIZE 256

typedef struct VEV_MAIL_FOLDER_SUMMARY {
    char name[VEV_MAIL_FOLDER_SIZE];
    int16_t messages;
} VEV_MAIL_FOLDER_SUMMARY;
VEV_ASSERT_SIZE(VEV_MAIL_FOLDER_SUMMARY, 16);

typedef struct VEV_MAIL_FOLDER {
    char name[VEV_MAIL_FOLDER_SIZE];
    char longName[VEV_MAIL_LONG_NAME_SIZE]; /**< not terminated when it fills the field */
    uint16_t values[3];
} VEV_MAIL_FOLDER;
VEV_ASSERT_SIZE(VEV_MAIL_FOLDER, 276);

typedef struct VEV_MAIL_HIER_FOLDER {
    VEV_MAIL_FOLDER folder;
    char parent[VEV_MAIL_FOLDER_SIZE];
    uint16_t fourthValue;
} VEV_MAIL_HIER_FOLDER;
VEV_ASSERT_SIZE(VEV_MAIL_HIER_FOLDER, 292);

/** Creates a folder. */
VEV_STATUS WINAPI VevCreateMailFolder(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder);
/** Changes a folder's short name. */
VEV_STATUS WINAPI VevRenameMailFolder(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                      const char* newName);
/** Deletes a folder with its messages. */
VEV_STATUS WINAPI VevDeleteMailFolder(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder);
/** Sets a folder's long name. */
VEV_STATUS WINAPI VevSetMailFolderName(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                       const char* longName);
/** Lists up to `maximum` folders from position `start`. */
VEV_STATUS WINAPI VevListMailFolders(VEV_MAIL_SESSION* session, const char* mailbox, VEV_MAIL_FOLDER_SUMMARY* folders,
                                     uint16_t start, uint16_t maximum, int16_t* count, int16_t* total);
/** Lists folders with their long names; a non-empty `code` selects by a field's value. `state` is the service's. */
VEV_STATUS WINAPI VevGetMailFolders(VEV_MAIL_SESSION* session, const char* mailbox, const char* code,
                                    const VEV_MAIL_VALUE* value, uint16_t start, uint16_t maximum, int16_t* count,
                                    uint16_t* state, VEV_MAIL_FOLDER* folders);

/* Folders in a tree, whose root is the empty name. The flags and values are the service's. */

/** Creates a folder; `created` receives the short name that the service gave it. */
VEV_STATUS WINAPI VevCreateMailHierFldr(VEV_MAIL_SESSION* session, const char* mailbox, const char* longName,
                                        const char* shortName, uint16_t value, char created[VEV_MAIL_FOLDER_SIZE]);
/** Deletes a folder; `flags` is 0 to 3. */
VEV_STATUS WINAPI VevDeleteMailHierFldr(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                        uint16_t flags);
/** Gives a folder another parent and long name. */
VEV_STATUS WINAPI VevMoveMailHierFldr(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                      const char* parent, const char* longName);
/** Empties a folder; `flags` is 0 or 2, and 2 for the root. */
VEV_STATUS WINAPI VevEmptyMailHierFldr(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                       uint16_t flags);
/** Lists the folders in `parent`. A status from the service ends the list and is not a failure. */
VEV_STATUS WINAPI VevGetMailHierFldrs(VEV_MAIL_SESSION* session, const char* mailbox, const char* parent,
                                      uint16_t start, uint16_t value, uint16_t maximum, int16_t* count,
                                      VEV_MAIL_HIER_FOLDER* folders);

/* Field indexes speed up queries. Changing those of another user's mailbox is for the service's administrators. */
#define VEV_MAIL_MAX_INDEXES 16

typedef struct VEV_MAIL_INDEX_FIELD {
    char type; /**< used only when the code is a plain name */
    char code[VEV_MAIL_FIELD_CODE_SIZE + 1];
} VEV_MAIL_INDEX_FIELD;
VEV_ASSERT_SIZE(VEV_MAIL_INDEX_FIELD, 34);

typedef struct VEV_MAIL_INDEX_KEY {
    uint32_t flags;
    uint8_t reserved;
    uint8_t kind;
    char locale[16];
} VEV_MAIL_INDEX_KEY;
VEV_ASSERT_SIZE(VEV_MAIL_INDEX_KEY, 22);

typedef struct VEV_MAIL_INDEX_ENTRY {
    char code[VEV_MAIL_FIELD_CODE_SIZE];
    uint32_t type;
    uint16_t width;
    VEV_MAIL_INDEX_KEY key;
    uint16_t state;
} VEV_MAIL_INDEX_ENTRY;
VEV_ASSERT_SIZE(VEV_MAIL_INDEX_ENTRY, 62);

/** Adds an index up to 80 bytes wide. `key` must be {0, 0, 1 or 2, "USA"}; its locale is cleared. */
VEV_STATUS WINAPI VevAddMailFieldIndex(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                       const VEV_MAIL_INDEX_FIELD* field, uint16_t width, VEV_MAIL_INDEX_KEY* key);
/** Removes the index of a field. */
VEV_STATUS WINAPI VevRemoveMailFieldIndex(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                          const char* code);
/** Lists a folder's indexes; `indexes` must have room for VEV_MAIL_MAX_INDEXES. */
VEV_STATUS WINAPI VevListMailFieldIndex(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                        VEV_MAIL_INDEX_ENTRY* indexes, uint16_t* count);
/** Resets a folder's indexes. */
VEV_STATUS WINAPI VevResetMailFieldIndex(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder);

VEV_END_DECLARATIONS

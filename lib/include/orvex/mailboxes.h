/*
 * Whole mailboxes, users' mail settings and notices of change. Mailboxes and settings are changed only by the members
 * of the list "Adminlist" in the mail service's group; others get VEV_MAIL_NOT_ADMINISTRATOR.
 */
#pragma once

#include "orvex/mail_sessions.h"

VEV_BEGIN_DECLARATIONS

/** A mailbox's or folder's statistics, as the service reports them. */
typedef struct VEV_MAIL_MAILBOX_INFO {
    uint16_t folders;
    uint16_t messages;
    uint16_t unread;
    uint16_t otherCounts[6];
    uint32_t size;
} VEV_MAIL_MAILBOX_INFO;
VEV_ASSERT_SIZE(VEV_MAIL_MAILBOX_INFO, 22);

typedef struct VEV_MAIL_MAILBOX_INFO2 {
    VEV_MAIL_MAILBOX_INFO info; /**< from revision 6, `folders` and `size` are 0 */
    uint32_t measuredSize;      /**< 0 below revision 6 */
} VEV_MAIL_MAILBOX_INFO2;
VEV_ASSERT_SIZE(VEV_MAIL_MAILBOX_INFO2, 26);

/** Lists up to `maximum` of the service's mailboxes from position `start`. */
VEV_STATUS WINAPI VevListMailboxes(VEV_MAIL_SESSION* session, char (*names)[VEV_NAME_SIZE], uint16_t start,
                                   uint16_t maximum, int16_t* count, int16_t* total);
/** The statistics of any mailbox, or with a non-empty `folder` of that folder. */
VEV_STATUS WINAPI VevGetMailboxStats(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                     VEV_MAIL_MAILBOX_INFO* statistics);
/** The same in the second form, which may take the service minutes. */
VEV_STATUS WINAPI VevGetMailboxStats2(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                      VEV_MAIL_MAILBOX_INFO2* statistics);
/** Deletes all messages of any mailbox. */
VEV_STATUS WINAPI VevEmptyMailbox(VEV_MAIL_SESSION* session, const char* mailbox);
/** Renames any mailbox. */
VEV_STATUS WINAPI VevRenameMailbox(VEV_MAIL_SESSION* session, const char* mailbox, const char* newName);
/** Moves any mailbox to another mail service. */
VEV_STATUS WINAPI VevMoveMailbox(VEV_MAIL_SESSION* session, const char* mailbox, const char* service);
/** The service's three values on the session's last move. `mailbox` is not used. */
VEV_STATUS WINAPI VevVerifyMailboxMove(VEV_MAIL_SESSION* session, const char* mailbox, uint16_t* a, uint16_t* b,
                                       uint16_t* c);

/* A user's mail settings. A lower message limit than the least is stored as the least. */
#define VEV_MAIL_LEAST_LIMIT 10
#define VEV_MAIL_HIGHEST_LIMIT 16380

typedef struct VEV_MAIL_USER_INFO {
    int16_t messageLimit;
    int16_t flagA; /**< set stands for class 0 of the second form, clear for class 2 */
    int16_t flagB;
    int16_t flagC;
} VEV_MAIL_USER_INFO;
VEV_ASSERT_SIZE(VEV_MAIL_USER_INFO, 8);

typedef struct VEV_MAIL_USER_INFO2 {
    int16_t messageLimit;
    int16_t priorityClass; /**< 0, 1 or 2 */
    int16_t flagB;
    int16_t flagC;
    int16_t value; /**< 0 to 126; '3' unless it has been set */
} VEV_MAIL_USER_INFO2;
VEV_ASSERT_SIZE(VEV_MAIL_USER_INFO2, 10);

/** Reads a user's settings from the login service. */
VEV_STATUS WINAPI VevGetUserMailInfo(VEV_MAIL_SESSION* session, const char* user, VEV_MAIL_USER_INFO* settings);
VEV_STATUS WINAPI VevGetUserMailInfo2(VEV_MAIL_SESSION* session, const char* user, VEV_MAIL_USER_INFO2* settings);
/** Writes them into the user's security record. */
VEV_STATUS WINAPI VevSetUserMailInfo(VEV_MAIL_SESSION* session, const char* user, const VEV_MAIL_USER_INFO* settings);
VEV_STATUS WINAPI VevSetUserMailInfo2(VEV_MAIL_SESSION* session, const char* user, const VEV_MAIL_USER_INFO2* settings);

/** Tests and clears the workstation's flag that mail has arrived. */
VEV_STATUS WINAPI VevIsAnyMailChanges(VEV_MAIL_SESSION* session, const char* mailbox, int16_t* changed);
/** Takes one of the workstation's 32 watcher slots (VEV_MAIL_NO_HANDLE when none is free), or with 0 frees `*slot`. */
VEV_STATUS WINAPI VevRegisterAnyMailChanges2(VEV_MAIL_SESSION* session, const char* mailbox, int16_t take,
                                             uint32_t* slot);
/** Tests and clears one watcher's flag. */
VEV_STATUS WINAPI VevIsAnyMailChanges2(VEV_MAIL_SESSION* session, const char* mailbox, uint32_t slot, int16_t* changed);

#define VEV_MAIL_CHANGES_PER_CALL 5

typedef struct VEV_MAIL_CHANGE_RECORD {
    uint32_t sequence;
    char id[VEV_MAIL_ID_SIZE];
    char folder[VEV_MAIL_FOLDER_SIZE];
    uint16_t kind;
    uint32_t time;
} VEV_MAIL_CHANGE_RECORD;
VEV_ASSERT_SIZE(VEV_MAIL_CHANGE_RECORD, 38);

/** Reads the changes from `*position` on. When the service names another position instead, only that is stored. */
VEV_STATUS WINAPI VevGetMailChangeRecords(VEV_MAIL_SESSION* session, const char* mailbox, uint32_t* position,
                                          VEV_MAIL_CHANGE_RECORD records[VEV_MAIL_CHANGES_PER_CALL], int16_t* count);

VEV_END_DECLARATIONS

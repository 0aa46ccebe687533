/*
 * The directory, Dirvale: sessions, names, objects, their records, passwords and ports.
 *
 * A function with an S after its verb works on the caller's session. Its twin without the S works on the process's
 * implicit session, and takes buffers for names of VEV_NAME_SIZE bytes.
 *
 * Where a buffer comes with a pointer to its size, the size is the buffer's on entry and what the whole text needs,
 * terminator included, on return. A text that does not fit is delivered cut, with VEV_DV_NAME_CUT or VEV_DV_VALUE_CUT.
 * A null buffer is skipped.
 */
#pragma once

#include "orvex/directory_records.h"

VEV_BEGIN_DECLARATIONS

/* Sessions */

/* The character set of the caller's strings. Any other value converts nothing. */
#define VEV_CHARSET_ASCII 0
#define VEV_CHARSET_LATIN1 1
#define VEV_CHARSET_ANSI 2 /**< the same as Latin-1 */
#define VEV_CHARSET_PC 3
#define VEV_CHARSET_RAW 4

/**
 * Belongs to the caller, and to one thread at a time. A call opens it when it is closed, and again when it is lost or,
 * unless it has a credential of its own, when another user has logged in.
 */
typedef struct VEV_DV_SESS {
    VEV_PORT port;
    uint8_t id[4];
    uint16_t option; /**< VEV_CHARSET_... */
    uint16_t open;
    const VEV_NONCE* credential; /**< must outlive the session; null for the logged-in user's */
} VEV_DV_SESS;
VEV_ASSERT_SIZE(VEV_DV_SESS, 28);

/** Prepares a closed session, without any request. */
VEV_STATUS WINAPI VevInitDvSession(uint16_t option, const VEV_NONCE* credential, VEV_DV_SESS* session);
/**
 * Opens a session with the directory service at `port`. Without a port it uses the workstation's last one, else that of
 * its own server, else searches; the null port does the same and receives the port found.
 */
VEV_STATUS WINAPI VevStartDvSession(VEV_PORT* port, uint16_t option, const VEV_NONCE* credential, VEV_DV_SESS* session);
/** Ends a session if it is open. It is closed afterwards whatever the status. */
VEV_STATUS WINAPI VevEndDvSession(VEV_DV_SESS* session);
/**
 * The process's implicit session, opened if need be. Any number of threads may make calls on it at once, but one that
 * has logged in with VevLoginServiceUser has another for itself.
 */
VEV_STATUS WINAPI VevGetImplicitDvSession(VEV_DV_SESS** session);
/** The character set of the implicit session; at first Latin-1. */
VEV_STATUS WINAPI VevGetIntl(uint16_t* option);
VEV_STATUS WINAPI VevSetIntl(uint16_t option);
/** Whether the servers involved can handle a name's accents: VEV_DV_OLD_SERVER or VEV_DV_OLD_GROUP_SERVER if not. */
VEV_STATUS WINAPI VevVerifySRouteRev(VEV_DV_SESS* session, const char* name);
VEV_STATUS WINAPI VevVerifyRouteRev(const char* name);

/* Names */

#define VEV_LEVEL_ORG 100
#define VEV_LEVEL_GROUP 200
#define VEV_LEVEL_ITEM 300

/** Completes an object's name from the user's own, as the directory spells it. A nickname yields its target. */
VEV_STATUS WINAPI VevFormatSDvName(VEV_DV_SESS* session, const char* name, char* fullName, uint16_t* size);
VEV_STATUS WINAPI VevFormatDvName(char name[VEV_NAME_SIZE]);
/** Completes a group's name. */
VEV_STATUS WINAPI VevFormatSDvGroup(VEV_DV_SESS* session, const char* name, char* fullName, uint16_t* size);
VEV_STATUS WINAPI VevFormatDvGroup(char name[VEV_NAME_SIZE]);
/** Completes an organization's name. */
VEV_STATUS WINAPI VevFormatSDvOrg(VEV_DV_SESS* session, const char* name, char* fullName, uint16_t* size);
VEV_STATUS WINAPI VevFormatDvOrg(char name[VEV_NAME_SIZE]);

/**
 * Splits a copy of a name, made in `buffer`, at each "@". `count` is the capacity of `parts` on entry and the number
 * of parts on return; VEV_DV_BAD_NAME when the name has more.
 */
VEV_STATUS WINAPI VevBreakDvName(const char* name, char* buffer, uint16_t* size, char** parts, uint16_t* count);
/** Checks a name's length and characters. Accented letters need an option other than ASCII; "*" needs `allowStar` 1. */
VEV_STATUS WINAPI VevValidateDvName(uint16_t option, const char* name, uint16_t allowStar);
/** The hash by which nicknames are found from their target. Different names may well share one. */
uint16_t WINAPI VevHashDvName(const char* name);

/** All zeros for no filter; {0, 1, {hash}} for the nicknames whose target has that hash. */
typedef struct VEV_LIST_FILTER {
    uint16_t first;
    uint16_t count;
    uint16_t values[5];
} VEV_LIST_FILTER;
VEV_ASSERT_SIZE(VEV_LIST_FILTER, 14);

/**
 * One page of the names that match a pattern. Start with cursor 0 and pass on the one returned. The listing is over
 * with VEV_DV_NO_MORE or VEV_DV_NO_MATCH, or after a page that returns cursor 0. A page may be empty.
 */
VEV_STATUS WINAPI VevListSDvNames(VEV_DV_SESS* session, const char* pattern, uint16_t level, uint16_t objectClass,
                                  const VEV_LIST_FILTER* filter, uint16_t* cursor, VEV_ASSOC_RECORD* page);
VEV_STATUS WINAPI VevListDvNames(const char* pattern, uint16_t level, uint16_t objectClass,
                                 const VEV_LIST_FILTER* filter, uint16_t* cursor, VEV_ASSOC_RECORD* page);
/** One page of the nicknames that match a pattern and whose target hashes like `target`. Keep `hash` between calls. */
VEV_STATUS WINAPI VevListSDvNicknames(VEV_DV_SESS* session, const char* target, const char* pattern, uint16_t* cursor,
                                      uint16_t* hash, VEV_ASSOC_RECORD* page);

#define VEV_GROUPS_PER_PAGE 25

typedef struct VEV_SVR_GROUPS {
    uint16_t next;
    uint16_t count;
    char names[VEV_GROUPS_PER_PAGE][VEV_GROUP_NAME_SIZE];
} VEV_SVR_GROUPS;
VEV_ASSERT_SIZE(VEV_SVR_GROUPS, 804);

typedef struct VEV_SVR_ALL_GROUPS {
    uint32_t value;
    uint16_t next;
    uint16_t count;
    char server[VEV_NAME_SIZE];
    char continuation[VEV_GROUP_NAME_SIZE];
    char names[VEV_GROUPS_PER_PAGE][VEV_GROUP_NAME_SIZE];
} VEV_SVR_ALL_GROUPS;
VEV_ASSERT_SIZE(VEV_SVR_ALL_GROUPS, 904);

/** The next of a server's first 25 groups, or VEV_DV_NO_MORE. Set `*start` to 1 before the first call. */
VEV_STATUS WINAPI VevListSDvSvrGroups(VEV_DV_SESS* session, const char* server, uint16_t* start, VEV_SVR_GROUPS* state,
                                      char* name, uint16_t size);
/** The same for all its groups. `value` is the directory's to interpret; pass 0. */
VEV_STATUS WINAPI VevListSDvSvrAllGroups(VEV_DV_SESS* session, const char* server, uint16_t* start,
                                         VEV_SVR_ALL_GROUPS* state, char* name, uint16_t size, uint32_t value);
/** Exchanges two texts, of at most 47 characters going out, about an object's local name. */
VEV_STATUS WINAPI VevGetSDvLocalName(VEV_DV_SESS* session, uint16_t firstValue, const char* name,
                                     char firstText[VEV_NAME_SIZE], char secondText[VEV_NAME_SIZE],
                                     uint16_t secondValue);

/* Objects */

/** Creates a user with a login profile. `profileSize` cuts the profile to that many bytes, terminator included. */
VEV_STATUS WINAPI VevAddSDvUser(VEV_DV_SESS* session, const char* name, const char* password, const char* description,
                                const char* profile);
VEV_STATUS WINAPI VevAddDvUser(const char* name, const char* password, const char* description, const char* profile,
                               uint16_t profileSize);
/** Creates an empty list. */
VEV_STATUS WINAPI VevAddSDvList(VEV_DV_SESS* session, const char* name, const char* description);
VEV_STATUS WINAPI VevAddDvList(const char* name, const char* description);
/** Creates another name for `target`. */
VEV_STATUS WINAPI VevAddSDvNickname(VEV_DV_SESS* session, const char* nickname, const char* target);
VEV_STATUS WINAPI VevAddDvNickname(const char* nickname, const char* target);
/** Creates a group on a server. Only 15 characters of `administeringGroup` reach the directory. */
VEV_STATUS WINAPI VevAddSDvGroup(VEV_DV_SESS* session, const char* group, const char* server,
                                 const char* administeringGroup);

/** Each deletes an object of its class, with all its records and attributes. */
VEV_STATUS WINAPI VevDeleteSDvUser(VEV_DV_SESS* session, const char* name);
VEV_STATUS WINAPI VevDeleteDvUser(const char* name);
VEV_STATUS WINAPI VevDeleteSDvList(VEV_DV_SESS* session, const char* name);
VEV_STATUS WINAPI VevDeleteDvList(const char* name);
VEV_STATUS WINAPI VevDeleteSDvNickname(VEV_DV_SESS* session, const char* name);
VEV_STATUS WINAPI VevDeleteDvNickname(const char* name);
VEV_STATUS WINAPI VevDeleteSDvSvc(VEV_DV_SESS* session, const char* name);
VEV_STATUS WINAPI VevDeleteSDvGroup(VEV_DV_SESS* session, const char* group);

/** Renames an object. */
VEV_STATUS WINAPI VevRenameSDvObj(VEV_DV_SESS* session, uint16_t objectClass, const char* oldName, const char* newName);
/** Moves a group to another server, which may take four minutes. `value` is the directory's to interpret; pass 0. */
VEV_STATUS WINAPI VevMoveSDvGroup(VEV_DV_SESS* session, const char* group, const char* server, uint32_t value);
/** The name of a group's own server. */
VEV_STATUS WINAPI VevGetSDvGroup(VEV_DV_SESS* session, const char* group, char* server, uint16_t* size);
/** A service's description, server and type. */
VEV_STATUS WINAPI VevGetSDvSvc(VEV_DV_SESS* session, const char* name, char* description, uint16_t* descriptionSize,
                               char* server, uint16_t* serverSize, uint16_t* type);
/** Changes the description of a user, service or list. */
VEV_STATUS WINAPI VevSetSDvDesc(VEV_DV_SESS* session, const char* name, uint16_t objectClass, const char* description);
VEV_STATUS WINAPI VevSetDvDesc(const char* name, uint16_t objectClass, const char* description);

/* Members of lists */

/** The membership option that also looks into the lists and patterns that a list holds. */
#define VEV_MEMBER_INDIRECT 1

/** Puts a name or a pattern on a list. */
VEV_STATUS WINAPI VevAddSDvMember(VEV_DV_SESS* session, const char* member, const char* list);
VEV_STATUS WINAPI VevAddDvMember(const char* member, const char* list);
/** Takes it off. */
VEV_STATUS WINAPI VevDeleteSDvMember(VEV_DV_SESS* session, const char* member, const char* list);
VEV_STATUS WINAPI VevDeleteDvMember(const char* member, const char* list);
/** Sets `isMember` to 1 or 0. */
VEV_STATUS WINAPI VevTestSDvMembership(VEV_DV_SESS* session, const char* member, const char* list, uint16_t option,
                                       uint16_t* isMember);
VEV_STATUS WINAPI VevTestDvMembership(const char* member, const char* list, uint16_t option, uint16_t* isMember);
/** One page of a list's members. Start with cursor 0; the listing is over when 0 comes back. */
VEV_STATUS WINAPI VevGetSDvListMembers(VEV_DV_SESS* session, const char* list, uint16_t* cursor,
                                       VEV_ASSOC_RECORD* page);
VEV_STATUS WINAPI VevGetDvListMembers(const char* list, uint16_t* cursor, VEV_ASSOC_RECORD* page);

/* Shadows: a group's copies on other servers, in slots 1 and 2 */

#define VEV_SHADOW_ADD 1
#define VEV_SHADOW_DELETE 2
#define VEV_SHADOW_PROMOTE 3
#define VEV_SHADOW_STATE 5
#define VEV_SHADOW_UPDATE_TIME 8
#define VEV_SHADOW_UPDATE 10

/** The network numbers of a group's own server and of those in its slots; 0 for none. `answering` may be null. */
VEV_STATUS WINAPI VevGetSDvGroupServers(VEV_DV_SESS* session, const char* group, uint16_t capacity, uint32_t* networks,
                                        uint32_t* answering);
/** Reads VEV_SHADOW_STATE or VEV_SHADOW_UPDATE_TIME of the shadow on a server. */
VEV_STATUS WINAPI VevGetSDvShadowInfo(VEV_DV_SESS* session, const char* group, const char* server, uint32_t operation,
                                      uint32_t* value);
/** Adds, deletes, promotes or updates the shadow on a server. `argument` is its slot. */
VEV_STATUS WINAPI VevAdminSDvGroup(VEV_DV_SESS* session, const char* group, const char* server, uint32_t operation,
                                   uint32_t argument);

/* Associated records */

/**
 * Reads a record. The main record arrives in `record`. The bytes of any other go to `value`, at which
 * `record->bytes.data` then points; `*valueSize` becomes their number.
 */
VEV_STATUS WINAPI VevGetSDvAssocRecord(VEV_DV_SESS* session, uint16_t type, const char* name, uint16_t objectClass,
                                       VEV_ASSOC_RECORD* record, char* fullName, uint16_t* fullNameSize, void* value,
                                       uint16_t* valueSize);
VEV_STATUS WINAPI VevGetDvAssocRecord(uint16_t type, const char* name, uint16_t objectClass, VEV_ASSOC_RECORD* record,
                                      char* fullName, void* value, uint16_t valueSize);
/** Replaces the bytes of a record that exists. */
VEV_STATUS WINAPI VevSetSDvAssocRecord(VEV_DV_SESS* session, uint16_t type, const char* name, uint16_t objectClass,
                                       const void* value, uint16_t length);
VEV_STATUS WINAPI VevSetDvAssocRecord(uint16_t type, const char* name, uint16_t objectClass, const void* value,
                                      uint16_t length);
/** Adds a record of bytes. */
VEV_STATUS WINAPI VevAddSDvAssocRecord(VEV_DV_SESS* session, uint16_t type, const char* name, uint16_t objectClass,
                                       const void* value, uint16_t length);
VEV_STATUS WINAPI VevAddDvAssocRecord(uint16_t type, const char* name, uint16_t objectClass, const void* value,
                                      uint16_t length);
/** Deletes a record; with the main record goes the object. Mind that the class comes first here. */
VEV_STATUS WINAPI VevDeleteSDvAssocRecord(VEV_DV_SESS* session, uint16_t objectClass, uint16_t type, const char* name);
VEV_STATUS WINAPI VevDeleteDvAssocRecord(uint16_t objectClass, uint16_t type, const char* name);

/* Passwords and credentials */

/** The selector of an object's login password. */
#define VEV_LOGIN_PASSWORD 1

/** Changes a password. */
VEV_STATUS WINAPI VevSetSPassword(VEV_DV_SESS* session, const char* name, const char* password, uint16_t selector);
VEV_STATUS WINAPI VevSetPassword(const char* name, const char* password, uint16_t selector);
/** Checks a password. To slow guessing down, it takes one to two seconds. */
VEV_STATUS WINAPI VevVerifySPassword(VEV_DV_SESS* session, const char* name, const char* password, uint16_t selector);
VEV_STATUS WINAPI VevVerifyPassword(const char* name, const char* password, uint16_t selector);
/** For services: names the user who sent a credential from `sender`. Trust the name only when the status is 0. */
VEV_STATUS WINAPI VevVerifyNonceEx(VEV_DV_SESS* session, const VEV_NONCE* nonce, const VEV_PORT* sender,
                                   char user[VEV_NAME_SIZE], uint16_t* loginValue);
VEV_STATUS WINAPI VevVerifyNonce(const VEV_NONCE* nonce, char user[VEV_NAME_SIZE], const VEV_PORT* sender);

/* Ports */

/** The port at which a service takes remote calls. */
VEV_STATUS WINAPI VevGetSRpcPort(VEV_DV_SESS* session, const char* name, VEV_PORT* port, char* fullName,
                                 uint16_t* size);
VEV_STATUS WINAPI VevGetRpcPort(const char* name, VEV_PORT* port, char* fullName);
/** Records it. A port that is not native is refused with its family's number as the status. */
VEV_STATUS WINAPI VevSetSRpcPort(VEV_DV_SESS* session, const char* name, const VEV_PORT* port, char* fullName,
                                 uint16_t* size);
VEV_STATUS WINAPI VevSetRpcPort(const char* name, const VEV_PORT* port, char* fullName);
/** The port at which a service takes sequenced connections. */
VEV_STATUS WINAPI VevGetSSppPort(VEV_DV_SESS* session, const char* name, VEV_PORT* port, char* fullName,
                                 uint16_t* size);
VEV_STATUS WINAPI VevGetSppPort(const char* name, VEV_PORT* port, char* fullName);
/** Records it. */
VEV_STATUS WINAPI VevSetSSppPort(VEV_DV_SESS* session, const char* name, const VEV_PORT* port, char* fullName,
                                 uint16_t* size);
VEV_STATUS WINAPI VevSetSppPort(const char* name, const VEV_PORT* port, char* fullName);

/** The well-known port of a type of service on a named server. */
VEV_STATUS WINAPI VevCreateSSvrWkp(VEV_DV_SESS* session, const char* server, uint16_t type, VEV_PORT* port);
VEV_STATUS WINAPI VevCreateSvrWkp(const char* server, uint16_t type, VEV_PORT* port);
/** The same on this workstation. */
VEV_STATUS WINAPI VevCreateLocalWkp(uint16_t type, VEV_PORT* port);
/** The name of the server on whose network a port lies. */
VEV_STATUS WINAPI VevGetSSvrName(VEV_DV_SESS* session, const VEV_PORT* port, char* server, uint16_t* size);
VEV_STATUS WINAPI VevGetSvrName(const VEV_PORT* port, char server[VEV_SERVER_NAME_SIZE]);

VEV_END_DECLARATIONS

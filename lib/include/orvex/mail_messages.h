/* Stored messages: sending, forwarding, filing, listing and querying them. */
#pragma once

#include "orvex/mail_values.h"

VEV_BEGIN_DECLARATIONS

/** Delivers a stored message to its recipients. */
VEV_STATUS WINAPI VevSendMailMsg(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder, const char* id);
/** Sends the originator a certification of `kind` 1 or 2. */
VEV_STATUS WINAPI VevSendMailCertification(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                           const char* id, int16_t kind);
/** Deletes a message. Any mailbox with administrator access. */
VEV_STATUS WINAPI VevDeleteMailMsg(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder, const char* id);
/** Deletes a message beyond recovery. Any mailbox with administrator access. */
VEV_STATUS WINAPI VevShredMailMsg(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder, const char* id);
/** Moves a message to another folder. Only the service checks the folder names. */
VEV_STATUS WINAPI VevMoveMailMsg(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder, const char* id,
                                 const char* destination);
#define VEV_MAIL_COPY_ID_SIZE 32
/** Copies it likewise, and names the copy. */
VEV_STATUS WINAPI VevCopyMailMsg(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder, const char* id,
                                 const char* destination, char copyId[VEV_MAIL_COPY_ID_SIZE]);
/** Copies one message's attachments to another. Any mailbox with administrator access. */
VEV_STATUS WINAPI VevCopyMailUsrAttachments(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                            const char* id, const char* destinationFolder, const char* destinationId);
/** The number of unread messages. */
VEV_STATUS WINAPI VevCountNewMailMsgs(VEV_MAIL_SESSION* session, const char* mailbox, uint16_t* count);
/** Detaches the returned message from a notice that it could not be delivered. */
VEV_STATUS WINAPI VevDetachMailUndeliv(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                       const char* id);
/** Recovers that message under an id of its own. */
VEV_STATUS WINAPI VevRecoverMailUndeliv(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                        const char* id, char recoveredId[VEV_MAIL_ID_SIZE]);
/** Reads up to 1024 bytes of the service's report on a message. Any mailbox with administrator access. */
VEV_STATUS WINAPI VevGetMailMsgInfo(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder, const char* id,
                                    void* buffer, uint16_t* position, int16_t* length);
#define VEV_MAIL_DATE_SIZE 64
/** The date of a message whose envelope has been read, as text. */
VEV_STATUS WINAPI VevGetMailMsgTimeStr(VEV_MAIL_SESSION* session, const char* mailbox, const char* id,
                                       char text[VEV_MAIL_DATE_SIZE]);

/** Changes where the service announces new mail. Both values are the service's. */
VEV_STATUS WINAPI VevRedirectMailNotification(VEV_MAIL_SESSION* session, const char* mailbox, uint16_t value,
                                              uint32_t* result);
/** Has the service announce a text of up to 63 characters. */
VEV_STATUS WINAPI VevSendMailNotification(VEV_MAIL_SESSION* session, const char* mailbox, const char* text,
                                          uint16_t value);

/* To forward a message: duplicate it, give the duplicate recipients and comments, forward it, release it. */

/** Opens an envelope that stands for a stored message. */
VEV_STATUS WINAPI VevDuplicateMailMsg(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                      const char* sourceId, char id[VEV_MAIL_ID_SIZE]);
/** Gives up to 1024 bytes of comments, `continued` after the first. Up to revision 4: one piece of 1022 bytes. */
VEV_STATUS WINAPI VevStoreMailForwardComments(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                              const char* id, const void* data, uint16_t length, uint16_t continued);
/** VevForwardMailMsg2 with mode '3' and, for a non-zero `flag`, flags 1. */
VEV_STATUS WINAPI VevForwardMailMsg(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder, const char* id,
                                    int16_t flag);
/** Forwards a duplicate, with `flags` 0 to 3 and `mode` '2' to '4'. Up to revision 4 only to its To list. */
VEV_STATUS WINAPI VevForwardMailMsg2(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder, const char* id,
                                     uint16_t flags, char mode);

/* Listings. Their `option`, below 18, is the service's. Any mailbox with administrator access. */

typedef struct VEV_MAIL_MSG_SUMMARY {
    char id[VEV_MAIL_ID_SIZE];
    char status[3];
    char firstText[25];
    char secondText[30];
    char thirdText[7];
} VEV_MAIL_MSG_SUMMARY;
VEV_ASSERT_SIZE(VEV_MAIL_MSG_SUMMARY, 79);

/** Lists up to `maximum` messages of a folder, from position `start`. */
VEV_STATUS WINAPI VevListMailMsgs(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                  VEV_MAIL_MSG_SUMMARY* messages, uint16_t start, uint16_t maximum, int16_t* count,
                                  int16_t* total, uint16_t option);

/** Each item is filled when its bit of the mask is set. */
typedef struct VEV_MAIL_MASKED_MSG {
    char id[VEV_MAIL_ID_SIZE];
    char status[6];      /**< bits 0, 1, 14, 2 and 3, else blanks; terminated */
    char textA[64];      /**< bit 4 */
    char textB[80];      /**< bit 5 */
    char textC[80];      /**< bit 6 */
    char textD[64];      /**< bit 7 */
    char textE[80];      /**< bit 8 */
    uint32_t numbers[5]; /**< bits 9 to 13 */
} VEV_MAIL_MASKED_MSG;
VEV_ASSERT_SIZE(VEV_MAIL_MASKED_MSG, 408);

/** Lists chosen items of the messages; `mask` returns as the service applied it. From revision 6. */
VEV_STATUS WINAPI VevMaskListMailMsgs(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                      VEV_MAIL_MASKED_MSG* messages, uint32_t* mask, uint16_t start, uint16_t maximum,
                                      int16_t* count, uint16_t* total, uint16_t option);

/* Queries. Beyond these limits, or with a value that codes to more than 80 bytes: VEV_MAIL_BAD_PARAMETER. */
#define VEV_MAIL_MAX_CRITERIA 20
#define VEV_MAIL_MAX_QUERY_FIELDS 15
#define VEV_MAIL_MAX_QUERY_RESULTS 30

/** The kind of criterion that compares a field; the others consist of their connector. */
#define VEV_MAIL_COMPARE_FIELD 1
/** The comparison that takes both values. */
#define VEV_MAIL_BETWEEN 6

/** The values have the type that the field's code names; text when it names none. */
typedef struct VEV_MAIL_CRITERION {
    const char* code;
    const VEV_MAIL_VALUE* first;
    const VEV_MAIL_VALUE* second;
    int16_t comparison;
    int16_t kind;
    int16_t connector;
    int16_t reserved;
} VEV_MAIL_CRITERION;
VEV_ASSERT_SIZE(VEV_MAIL_CRITERION, 20);

typedef struct VEV_MAIL_CRITERIA {
    uint16_t count;
    const VEV_MAIL_CRITERION* entries;
} VEV_MAIL_CRITERIA;
VEV_ASSERT_SIZE(VEV_MAIL_CRITERIA, 6);

typedef struct VEV_MAIL_QUERY_OPTIONS {
    uint32_t flags;
    uint16_t sortCount;
    const char* const* sortCodes; /**< only the first is used */
} VEV_MAIL_QUERY_OPTIONS;
VEV_ASSERT_SIZE(VEV_MAIL_QUERY_OPTIONS, 10);

typedef struct VEV_MAIL_TYPED_CODE {
    int32_t type;
    const char* code;
} VEV_MAIL_TYPED_CODE;
VEV_ASSERT_SIZE(VEV_MAIL_TYPED_CODE, 8);

typedef struct VEV_MAIL_QUERY_FIELDS {
    uint16_t count;
    const VEV_MAIL_TYPED_CODE* entries;
} VEV_MAIL_QUERY_FIELDS;
VEV_ASSERT_SIZE(VEV_MAIL_QUERY_FIELDS, 6);

typedef struct VEV_MAIL_QUERY_ROW {
    char id[VEV_MAIL_ID_SIZE];
    char secondId[VEV_MAIL_ID_SIZE];
    VEV_MAIL_VALUE* values; /**< the caller's, one for each field asked for */
} VEV_MAIL_QUERY_ROW;
VEV_ASSERT_SIZE(VEV_MAIL_QUERY_ROW, 32);

/** Runs a query over a folder, in place of the one that `query` names on entry (0 for none). */
VEV_STATUS WINAPI VevOpenMailQuery(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                   const VEV_MAIL_CRITERIA* criteria, const VEV_MAIL_QUERY_OPTIONS* options,
                                   uint16_t* query);
/**
 * Reads fields of a query's messages. `id`, `a`, `b` and `value` tell the service which of them; `rows` must have room
 * for VEV_MAIL_MAX_QUERY_RESULTS.
 */
VEV_STATUS WINAPI VevExtListMailMsgs(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder, const char* id,
                                     const VEV_MAIL_QUERY_FIELDS* fields, uint16_t a, uint16_t b, uint16_t* query,
                                     const uint16_t* value, int16_t* count, int16_t* returnedA,
                                     VEV_MAIL_QUERY_ROW* rows);
/** Ends a query. */
VEV_STATUS WINAPI VevCloseMailQuery(VEV_MAIL_SESSION* session, const char* mailbox, uint16_t query);

VEV_END_DECLARATIONS

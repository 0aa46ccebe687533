/*
 * Composing and reading messages. An envelope, named by its message's id, collects recipients, part descriptors and
 * fields in the session until it is stored, and stays open until it is released.
 */
#pragma once

#include "orvex/mail_values.h"

VEV_BEGIN_DECLARATIONS

typedef struct VEV_MAIL_ENVELOPE {
    char originator[VEV_NAME_SIZE]; /**< the session's own or shared mailbox */
    char from[VEV_NAME_SIZE];       /**< field 0 */
    char subject[64];               /**< field 1 */
    char shortNote[256];            /**< stored only up to revision 6 */
    char marker;                    /**< 'S', together with `mode`, sets fields 7 and 14 */
    char certify;                   /**< 'Y' or 'N'; field 4 */
    char longNote[512];             /**< stored only up to revision 6 */
    char priority;                  /**< a digit; field 6 keeps '2' to '4' */
    VEV_MAIL_TIME_STAMP sent;       /**< from revision 7 a server's clock is used instead */
    VEV_MAIL_TIME_STAMP received;   /**< only read; has the zone of `sent` */
    char mode;                      /**< 'S' or 'M' */
    char id[VEV_MAIL_ID_SIZE];
    VEV_MAIL_TIME_STAMP firstStamp; /**< field 518 */
    uint32_t reservedNumbers[2];
    uint16_t reservedWord;
    char reservedText[64];
    VEV_MAIL_TIME_STAMP secondStamp; /**< field 526 */
    uint16_t reservedFlags;
} VEV_MAIL_ENVELOPE;
VEV_ASSERT_SIZE(VEV_MAIL_ENVELOPE, 1094);

/** Opens an envelope for a new message, under an id from the service. */
VEV_STATUS WINAPI VevInitNewMailEnvelope(VEV_MAIL_SESSION* session, char id[VEV_MAIL_ID_SIZE]);

/** The import mode in which the caller sets the originator, the time and the other fields of class "-". */
#define VEV_MAIL_IMPORT_VERBATIM (-1)
/** Opens an envelope for a message from another mail system. */
VEV_STATUS WINAPI VevInitImportMailEnvelope(VEV_MAIL_SESSION* session, char id[VEV_MAIL_ID_SIZE], int32_t mode);

/** Stores an open envelope with the fields set so far. The service may change `id`. From revision 7. */
VEV_STATUS WINAPI VevStoreNewMailEnvelope(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                          char id[VEV_MAIL_ID_SIZE], int16_t* detail);
/** Stores the open envelope that `record` names, with the record's items, at any revision. May change `id`. */
VEV_STATUS WINAPI VevStoreMailEnvelope(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                       char id[VEV_MAIL_ID_SIZE], const VEV_MAIL_ENVELOPE* record);
/** Reads a stored message's header and opens its envelope, or refreshes it. A failure closes the envelope. */
VEV_STATUS WINAPI VevGetMailEnvelope(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder, const char* id,
                                     VEV_MAIL_ENVELOPE* record);
/** Closes an envelope. */
VEV_STATUS WINAPI VevReleaseMailEnvelope(VEV_MAIL_SESSION* session, const char* id);

/* Fields */

/** The operation that removes all values of a field. */
#define VEV_MAIL_CLEAR_FIELD 4

typedef struct VEV_MAIL_FIELD {
    const char* code;
    int32_t type;
    VEV_MAIL_VALUE value;
    int16_t index; /**< 1 for the first value; 0 for the whole field */
    uint8_t reserved[6];
    int16_t operation; /**< when setting: 0 or VEV_MAIL_CLEAR_FIELD */
    int16_t cut;       /**< after reading: 1 when the value did not fit */
} VEV_MAIL_FIELD;
VEV_ASSERT_SIZE(VEV_MAIL_FIELD, 28);

typedef struct VEV_MAIL_FIELD_INFO {
    char name[VEV_MAIL_FIELD_CODE_SIZE];
    uint32_t numbers[3];
} VEV_MAIL_FIELD_INFO;
VEV_ASSERT_SIZE(VEV_MAIL_FIELD_INFO, 44);

/**
 * Adds fields to an open envelope, or changes at once those of a message that is not open. Fields that the caller may
 * not set are passed over. VEV_MAIL_DATA_TOO_LONG for a value of more than about 3960 bytes.
 */
VEV_STATUS WINAPI VevSetMailEnvelopeFields(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                           const char* id, const VEV_MAIL_FIELD* fields, uint16_t count,
                                           int16_t* detail);
/**
 * Reads fields and opens the envelope. An absent value has length 0. `detail` is 0 or VEV_MAIL_VALUE_CUT.
 * Each value record must be ready for the field's `type`, or with a `type` of 0 for one value of the type in its code,
 * which is a text for a field that has only a name. VEV_MAIL_BAD_VALUE_TYPE when the stored value is something else.
 */
VEV_STATUS WINAPI VevGetMailEnvelopeFields(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                           const char* id, VEV_MAIL_FIELD* fields, uint16_t count, int16_t* detail);
/** Lists the fields that a message has. Any mailbox with administrator access. */
VEV_STATUS WINAPI VevListMailEnvelopeFields(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                            const char* id, VEV_MAIL_FIELD_INFO* entries, uint16_t start,
                                            uint16_t maximum, int16_t* count, int16_t* total);

/* Recipients: a name, in double quotes if it holds a comma, and optionally an address in square brackets. */
#define VEV_MAIL_TO 1
#define VEV_MAIL_CC 2
#define VEV_MAIL_BCC 3

/** Appends the first recipient of `text` to a list, which may join to 998 characters. */
VEV_STATUS WINAPI VevStoreMailRecipient(VEV_MAIL_SESSION* session, const char* id, uint16_t kind, const char* text);
/** The same with a value and without that limit. Needs VEV_MAIL_CAN_KEEP_RECIPIENT_VALUES. */
VEV_STATUS WINAPI VevStoreMailRecipient2(VEV_MAIL_SESSION* session, const char* id, uint16_t kind, const char* text,
                                         uint32_t value);
/** The recipient at a position from 0; empty past the end of the list. */
VEV_STATUS WINAPI VevGetMailRecipient(VEV_MAIL_SESSION* session, const char* id, uint16_t kind, uint16_t position,
                                      char text[VEV_MAIL_RECIPIENT_SIZE]);
/** The same with its value. Needs VEV_MAIL_CAN_KEEP_RECIPIENT_VALUES. */
VEV_STATUS WINAPI VevGetMailRecipient2(VEV_MAIL_SESSION* session, const char* id, uint16_t kind, uint16_t position,
                                       char text[VEV_MAIL_RECIPIENT_SIZE], uint32_t* value);
/** Removes the first recipient with exactly this text. */
VEV_STATUS WINAPI VevDeleteMailRecipient(VEV_MAIL_SESSION* session, const char* id, uint16_t kind, const char* text);
/** Takes the first recipient off a text. When there is none, `*rest` is null and the status VEV_MAIL_NO_RECIPIENT. */
VEV_STATUS WINAPI VevParseMailRecipient(const char* text, char recipient[VEV_MAIL_RECIPIENT_SIZE], const char** rest);

/* Body parts travel in pieces; a piece's `position` is the service's to interpret, and 0 for the first. */
#define VEV_MAIL_TEXT_PART 0
#define VEV_MAIL_MAX_PARTS 11   /**< the text and the attachments 1 to 10 */
#define VEV_MAIL_STATUS_PART 13 /**< written as one piece, read by VevGetMailMsgStatus */
#define VEV_MAIL_EXTRA_PART 417 /**< needs VEV_MAIL_CAN_KEEP_EXTRA_PART */
#define VEV_MAIL_PIECE_SIZE 1024
#define VEV_MAIL_LARGE_PIECE_SIZE 4096

/** Reads a piece of up to VEV_MAIL_PIECE_SIZE bytes. */
VEV_STATUS WINAPI VevGetMailBodyPart(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder, const char* id,
                                     uint16_t part, void* buffer, int16_t position, int16_t* length);
/** Reads a piece of up to VEV_MAIL_LARGE_PIECE_SIZE bytes. */
VEV_STATUS WINAPI VevGetMailBodyPart2(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                      const char* id, uint16_t part, void* buffer, int16_t position, int16_t* length);
/** The size of a part; up to revision 6 only of the text. */
VEV_STATUS WINAPI VevGetMailBodyPartSize(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                         const char* id, uint16_t part, uint32_t* size);
/** Reads up to VEV_MAIL_PIECE_SIZE bytes of the status part. */
VEV_STATUS WINAPI VevGetMailMsgStatus(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                      const char* id, void* buffer, int16_t position, int16_t* length);
/** Writes a piece of up to VEV_MAIL_PIECE_SIZE bytes. */
VEV_STATUS WINAPI VevStoreMailBodyPart(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                       const char* id, uint16_t part, const void* data, uint16_t length,
                                       int16_t position);
/** Writes a piece of up to VEV_MAIL_LARGE_PIECE_SIZE bytes. The flags are the service's. */
VEV_STATUS WINAPI VevStoreMailBodyPart2(VEV_MAIL_SESSION* session, const char* mailbox, const char* folder,
                                        const char* id, uint16_t part, const void* data, uint16_t length,
                                        uint16_t position, uint16_t flagA, uint16_t flagB);
/** How many parts an open envelope describes. */
VEV_STATUS WINAPI VevGetMailBodyPartCount(VEV_MAIL_SESSION* session, const char* id, int16_t* count);
/** Copies those descriptors, at most VEV_MAIL_MAX_PARTS. */
VEV_STATUS WINAPI VevGetMailBodyPartList(VEV_MAIL_SESSION* session, const char* id, VEV_MAIL_BODY_PART* parts,
                                         int16_t* count);
/** Replaces them by parts numbered from 0, every attachment with a name. A refusal leaves the envelope with none. */
VEV_STATUS WINAPI VevStoreMailBodyPartList(VEV_MAIL_SESSION* session, const char* id, const VEV_MAIL_BODY_PART* parts,
                                           uint16_t count);

VEV_END_DECLARATIONS

/* Character sets, MS-DOS dates and revision numbers. */
#pragma once

#include "orvex/types.h"

VEV_BEGIN_DECLARATIONS

/*
 * Each converts a string in place. "Pcm" is the network's PC code page, which maps one to one onto Latin-1 and is not
 * quite any of Windows'. Plain ASCII drops accents and has the byte 0x01 for a character without a letter.
 */
void WINAPI VevConvLatin1ToPcm(char* text);
void WINAPI VevConvPcmToLatin1(char* text);
void WINAPI VevConvLatin1ToAscii(char* text);
void WINAPI VevConvLatin1ToUpAscii(char* text);
void WINAPI VevConvPcmToAscii(char* text);

/* MS-DOS dates and times are local. Each conversion turns 0 into 0. */

/** From the date in the high word and the time in the low word. */
VEV_TIME_T WINAPI VevConvDosDateTimeToTimeT(uint32_t dateAndTime);
/** Midnight of the date in the low word. */
VEV_TIME_T WINAPI VevConvDosDateToTimeT(uint32_t date);
/** To the date in the high word and the time in the low word. */
uint32_t WINAPI VevConvTimeTToDosDateTime(VEV_TIME_T time);
/** To the date alone. */
uint16_t WINAPI VevConvTimeTToDosDate(VEV_TIME_T time);

#define VEV_REVISION_TEXT_SIZE 16
#define VEV_VERSION_TEXT_SIZE 20

/** Writes 70652 as "7.06 (2)" and 85600 as "8.56 (Beta-0)"; returns the length. */
int WINAPI VevConvRevToAscii(uint32_t revision, char text[VEV_REVISION_TEXT_SIZE]);
/** The installed client's version, numbered like a revision; 0 when it is not known. */
uint32_t WINAPI VevGetClientVersionNumber(void);
/** The same, also as text. */
uint32_t WINAPI VevGetClientVersionString(char text[VEV_VERSION_TEXT_SIZE]);

VEV_END_DECLARATIONS

/*
 * A user's account: its state, the security settings that a user or a whole group has, and the login profile.
 * A null output is skipped, and a null setting stays as it is. Sizes work as in directory.h.
 */
#pragma once

#include "orvex/directory.h"

#define VEV_DV_BAD_LOGIN_TIMES VEV_STATUS_CODE(1077)
#define VEV_DV_BAD_LOGIN_LOCATION VEV_STATUS_CODE(1078)
#define VEV_DV_PROFILE_TOO_LONG VEV_STATUS_CODE(1089)
#define VEV_DV_BAD_DATE VEV_STATUS_CODE(1093)

VEV_BEGIN_DECLARATIONS

/** MMDDCCYY, without a terminator. All zeros stand for no date. */
#define VEV_LONG_DATE_SIZE 8

/** A user's description and state. `expiration` receives VEV_LONG_DATE_SIZE characters and no terminator. */
VEV_STATUS WINAPI VevGetSDvUserAttrib2(VEV_DV_SESS* session, const char* user, char* description,
                                       uint16_t* descriptionSize, char* expiration, uint16_t* loginDisabled,
                                       uint16_t* mustChangePassword, VEV_TIME_T* lastPasswordChange,
                                       VEV_TIME_T* lastLogin);
/** The same with a date of VEV_SHORT_DATE_SIZE characters. */
VEV_STATUS WINAPI VevGetSDvUserAttrib(VEV_DV_SESS* session, const char* user, char* description,
                                      uint16_t* descriptionSize, char* expiration, uint16_t* loginDisabled,
                                      uint16_t* mustChangePassword, VEV_TIME_T* lastPasswordChange,
                                      VEV_TIME_T* lastLogin);
/** Changes a user's description and state. The date is MMDDCCYY, from 1900 to 2099. */
VEV_STATUS WINAPI VevSetSDvUserAttrib2(VEV_DV_SESS* session, const char* user, const char* description,
                                       const char* expiration, const uint16_t* loginDisabled,
                                       const uint16_t* mustChangePassword);
/** The same with MMDDYY, from 1970 to 2069. */
VEV_STATUS WINAPI VevSetSDvUserAttrib(VEV_DV_SESS* session, const char* user, const char* description,
                                      const char* expiration, const uint16_t* loginDisabled,
                                      const uint16_t* mustChangePassword);
/** Keeps a user from logging in. */
VEV_STATUS WINAPI VevDisableSLogin(VEV_DV_SESS* session, const char* user);
VEV_STATUS WINAPI VevDisableLogin(const char* user);
/** Lets a user log in again. */
VEV_STATUS WINAPI VevEnableSLogin(VEV_DV_SESS* session, const char* user);
VEV_STATUS WINAPI VevEnableLogin(const char* user);

/*
 * Security. For an object without settings of its own, each read delivers the defaults and returns VEV_DV_NOT_FOUND,
 * and the first write creates them.
 */

/** The limits on sessions and passwords. Each bit of `clientMask` refuses a kind of workstation. */
VEV_STATUS WINAPI VevGetSDvSecurity(VEV_DV_SESS* session, const char* name, uint16_t objectClass, uint8_t* maxSessions,
                                    uint8_t* clientMask, uint16_t* forceTermination, uint16_t* canChangeProfile,
                                    uint16_t* canChangePassword, uint16_t* forcePasswordChange,
                                    uint8_t* minPasswordLength, uint8_t* passwordLife);
VEV_STATUS WINAPI VevSetSDvSecurity(VEV_DV_SESS* session, const char* name, uint16_t objectClass,
                                    const uint8_t* maxSessions, const uint8_t* clientMask,
                                    const uint8_t* forceTermination, const uint16_t* canChangeProfile,
                                    const uint16_t* canChangePassword, const uint8_t* forcePasswordChange,
                                    const uint8_t* minPasswordLength, const uint8_t* passwordLife);
/** Deletes a group's settings, or makes a user follow the group's again. */
VEV_STATUS WINAPI VevDeleteSDvSecurity(VEV_DV_SESS* session, const char* name, uint16_t objectClass);

#define VEV_LOGIN_TIME_SLOTS 8
#define VEV_LOGIN_TIMES_SIZE 36

/** When logging in is allowed: up to three ranges, as in "08:00-12:00,13:00-17:30". */
VEV_STATUS WINAPI VevGetSDvWhenLogin(VEV_DV_SESS* session, const char* name, uint16_t objectClass, uint16_t slot,
                                     char* times, uint16_t* size);
VEV_STATUS WINAPI VevSetSDvWhenLogin(VEV_DV_SESS* session, const char* name, uint16_t objectClass, uint16_t slot,
                                     const char* times);

#define VEV_MAX_LOGIN_LOCATIONS 10
#define VEV_LOGIN_LOCATION_SIZE 16

/** How many places logging in is restricted to, and how many there can be. */
VEV_STATUS WINAPI VevGetSDvWhereLoginCnt(VEV_DV_SESS* session, const char* name, uint16_t objectClass, uint16_t* count,
                                         uint16_t* maximum);
/** One of those places: a server, two link numbers and a node. All are empty past the last. */
VEV_STATUS WINAPI VevGetSDvWhereLogin(VEV_DV_SESS* session, const char* name, uint16_t objectClass, uint16_t index,
                                      char* server, uint16_t* serverSize, uint8_t* firstLink, uint8_t* secondLink,
                                      char* node, uint16_t* nodeSize);
/** Overwrites a place, appends one when `index` is past the last, or removes one when `server` is null or empty. */
VEV_STATUS WINAPI VevSetSDvWhereLogin(VEV_DV_SESS* session, const char* name, uint16_t objectClass, uint16_t index,
                                      const char* server, uint8_t firstLink, uint8_t secondLink, const char* node);

/* The login profile */

#define VEV_PROFILE_SIZE 4096

/** A user's profile. When it is cut, `*profileSize` stays as it was. */
VEV_STATUS WINAPI VevGetSDvProfile(VEV_DV_SESS* session, const char* user, char* profile, uint16_t* profileSize,
                                   char* fullName, uint16_t* fullNameSize);
VEV_STATUS WINAPI VevGetDvProfile(const char* user, char* profile, uint16_t* profileSize, char* fullName);
/** Replaces it; accents are dropped. `size` cuts it to that many bytes, terminator included. */
VEV_STATUS WINAPI VevSetSDvProfile(VEV_DV_SESS* session, const char* user, const char* profile);
VEV_STATUS WINAPI VevSetDvProfile(const char* user, const char* profile, uint16_t size);
/**
 * VevGetDvProfileEntryEx at a given login service. Without a port it finds one, which the null port receives.
 * `value` takes up to 255 bytes and `text` up to 32.
 */
VEV_STATUS WINAPI VevGetSDvProfileEntryEx(VEV_PORT* loginPort, const char* user, const char* keyword, uint16_t a,
                                          uint16_t b, uint16_t c, char* value, char* text);

VEV_END_DECLARATIONS

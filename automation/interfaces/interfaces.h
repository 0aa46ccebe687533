// The classes of the directory automation server and their interfaces. The server and the client wrappers both take
// names and ids from here. An id is a position, and programs outside call by id: add members only at the end.
#pragma once

#include "platform/appfw/automation/dispatch_interface.h"

namespace dirvale {

// clang-format off

/// What every object that stands on a directory session answers to. It has no members.
inline constexpr IID IID_IDirvaleClass{0xC65C82AB, 0x4C06, 0x11CF, {0xB7, 0x8A, 0x00, 0x80, 0x5F, 0x74, 0x9B, 0x0A}};

inline constexpr std::string_view kLoggedInMembers[] = {
    /*  1 */ "ErrorString", "ObjectErrorCode", "Location", "UserName", "Login", "Logout", "ValidateLogin",
};
inline constexpr appfw::DispatchInterface ILoggedIn{
    {0xC65C82AD, 0x4C06, 0x11CF, {0xB7, 0x8A, 0x00, 0x80, 0x5F, 0x74, 0x9B, 0x0A}}, kLoggedInMembers};
inline constexpr appfw::AutomationClass kLoggedInClass{"Dirvale.LoggedIn",
    {0x80314F40, 0xEA8A, 0x101C, {0xAB, 0x30, 0x04, 0x02, 0x24, 0x00, 0x9C, 0x02}}, ILoggedIn};

inline constexpr std::string_view kDvdaQueryMembers[] = {
    /*  1 */ "QueryNamePattern", "InternationalCharacters", "ObjectErrorCode", "ActiveObject", "ErrorString",
    /*  6 */ "MaxSearchParameters", "DefinedSearchParameters", "AddSearchParameters", "DeleteSearchParameters",
    /* 10 */ "ReadSearchParameters", "SubmitQuery", "ReadNextMatch", "ReadPreviousMatch", "PositionReadAtStart",
    /* 15 */ "PositionReadAtEnd", "GetSearchAttributeValue", "GetObjectType", "IsAnDvdaMember",
};
inline constexpr appfw::DispatchInterface IDvdaQuery{
    {0xC65C82AF, 0x4C06, 0x11CF, {0xB7, 0x8A, 0x00, 0x80, 0x5F, 0x74, 0x9B, 0x0A}}, kDvdaQueryMembers};
inline constexpr appfw::AutomationClass kDvdaQueryClass{"DVDA.Query",
    {0x80314F56, 0xEA8A, 0x101C, {0xAB, 0x30, 0x04, 0x02, 0x24, 0x00, 0x9C, 0x02}}, IDvdaQuery};

inline constexpr std::string_view kContainerMembers[] = {
    /*  1 */ "ActiveObject", "ContainerDescription", "ContainerName", "ContainerType", "DirectoryType", "ErrorString",
    /*  7 */ "InternationalCharacters", "IsAnAdministrator", "MatchString", "ObjectErrorCode", "ObjectExists",
    /* 12 */ "ReadMemberType", "ServerName", "ServerRevision", "ServerRevisionString", "ServerSerialNumber",
    /* 17 */ "ForceTermination", "CanChangeProfile", "CanChangePassword", "ForcePasswordChange", "MaximumSessions",
    /* 22 */ "ClientMask", "MinimumPasswordLength", "PasswordLife", "DefaultLoginTime", "MaximumLoginLocations",
    /* 27 */ "CurrentLoginLocations", "AttributeName", "VendorID", "AttributeNumber", "AttributeExists",
    /* 32 */ "AttributeType", "AttributeSize", "AttributeByteSize", "CreateTime", "LastModifiedTime",
    /* 37 */ "LastAccessedTime", "CurrentCollectionName", "CurrentCollectionKey", "TypeOfSecurity", "CommitChanges",
    /* 42 */ "Erase", "New", "PositionMemberAtStart", "ReadNextMember", "Renew", "AddLocRestriction",
    /* 48 */ "DeleteLocRestriction", "PositionLocRestrictionAtStart", "PositionLocRestrictionAtEnd",
    /* 51 */ "ReadNextLocRestriction", "ReadPreviousLocRestriction", "GetAttribute", "ReadAttributeData",
    /* 55 */ "ReadIntegerAttribute", "WriteIntegerAttribute", "DeleteAttribute", "WriteAttributeData",
    /* 59 */ "ReadNextCollection", "PositionCollectionAtStart", "ReadNextAttribute", "PositionAttributeAtStart",
    /* 63 */ "RenewCollections", "ReadNextShadow", "UpdateShadow", "PromoteShadow", "AddShadow", "DeleteShadow",
    /* 69 */ "GetLANInfo", "LoginTimes", "ReadIntegerAttributeArray", "WriteIntegerAttributeArray",
    /* 73 */ "WriteByteAttributeData", "ReadByteAttributeData",
};
inline constexpr appfw::DispatchInterface IDirvaleContainer{
    {0xC65C82B1, 0x4C06, 0x11CF, {0xB7, 0x8A, 0x00, 0x80, 0x5F, 0x74, 0x9B, 0x0A}}, kContainerMembers};
inline constexpr appfw::AutomationClass kContainerClass{"Dirvale.Container",
    {0x80314F48, 0xEA8A, 0x101C, {0xAB, 0x30, 0x04, 0x02, 0x24, 0x00, 0x9C, 0x02}}, IDirvaleContainer};

inline constexpr std::string_view kUserMembers[] = {
    /*  1 */ "ActiveObject", "Description", "DirectoryType", "ErrorString", "InternationalCharacters",
    /*  6 */ "IsAnAdministrator", "ObjectErrorCode", "ObjectExists", "ServerName", "UserName", "ServerRevision",
    /* 12 */ "ServerRevisionString", "ServerSerialNumber", "LoginDisabled", "MustChangePassword",
    /* 16 */ "LastPasswordChange", "LastLogin", "ExpirationDate", "HasExpirationDate", "ForceTermination",
    /* 21 */ "CanChangeProfile", "CanChangePassword", "ForcePasswordChange", "MaximumSessions", "ClientMask",
    /* 26 */ "MinimumPasswordLength", "PasswordLife", "DefaultLogin", "MaximumLoginLocations",
    /* 30 */ "CurrentLoginLocations", "UserIsLoggedIn", "AttributeName", "VendorID", "AttributeNumber",
    /* 35 */ "AttributeExists", "AttributeType", "AttributeSize", "AttributeByteSize", "CreateTime",
    /* 40 */ "LastModifiedTime", "LastAccessedTime", "CurrentCollectionKey", "CurrentCollectionName",
    /* 44 */ "NickNameMatchString", "TypeOfSecurity", "SearchPattern", "CommitChanges", "VerifyPassword",
    /* 49 */ "ChangePassword", "ReadProfileData", "WriteProfileData", "GetProfileEntry", "New", "Erase", "Renew",
    /* 56 */ "AddLocRestriction", "DeleteLocRestriction", "PositionLocRestrictionAtStart",
    /* 59 */ "PositionLocRestrictionAtEnd", "ReadNextLocRestriction", "ReadPreviousLocRestriction", "GetAttribute",
    /* 63 */ "ReadAttributeData", "ReadIntegerAttribute", "WriteIntegerAttribute", "DeleteAttribute",
    /* 67 */ "WriteAttributeData", "PositionCollectionAtStart", "PositionAttributeAtStart", "ReadNextAttribute",
    /* 71 */ "ReadNextCollection", "RenewCollections", "ReadNextNickName", "PositionNickNameAtStart", "Rename",
    /* 76 */ "GetIsAnOwner", "ValidateExpirationDate", "GetLANInfo", "GetRenameStatus", "ValidateDvName",
    /* 81 */ "LoginTimes", "ReadIntegerAttributeArray", "WriteIntegerAttributeArray", "ForceLogout",
    /* 85 */ "WriteByteAttributeData", "ReadByteAttributeData",
};
inline constexpr appfw::DispatchInterface IDirvaleUser{
    {0xC65C82BD, 0x4C06, 0x11CF, {0xB7, 0x8A, 0x00, 0x80, 0x5F, 0x74, 0x9B, 0x0A}}, kUserMembers};
inline constexpr appfw::AutomationClass kUserClass{"Dirvale.User",
    {0x80314F4A, 0xEA8A, 0x101C, {0xAB, 0x30, 0x04, 0x02, 0x24, 0x00, 0x9C, 0x02}}, IDirvaleUser};

inline constexpr std::string_view kListMembers[] = {
    /*  1 */ "ActiveObject", "AllowListNames", "AllowRemNames", "AllowServiceNames", "AllowTemplates",
    /*  6 */ "AllowUserNames", "Description", "DirectoryType", "ErrorString", "InternationalCharacters",
    /* 11 */ "IsAnAdministrator", "ListContact", "ListIsOpen", "ListIsSelfModifying", "ListName", "ObjectErrorCode",
    /* 17 */ "ObjectExists", "ServerName", "ServerRevision", "ServerRevisionString", "ServerSerialNumber",
    /* 22 */ "AttributeName", "VendorID", "AttributeNumber", "AttributeExists", "AttributeType", "AttributeSize",
    /* 28 */ "AttributeByteSize", "CreateTime", "LastModifiedTime", "LastAccessedTime", "CurrentCollectionKey",
    /* 33 */ "CurrentCollectionName", "ReadMemberType", "MatchString", "NickNameMatchString", "SearchPattern",
    /* 38 */ "GetAttribute", "ReadAttributeData", "ReadIntegerAttribute", "WriteIntegerAttribute", "DeleteAttribute",
    /* 43 */ "WriteAttributeData", "PositionCollectionAtStart", "PositionAttributeAtStart", "ReadNextAttribute",
    /* 47 */ "ReadNextCollection", "RenewCollections", "Erase", "AddMember", "DeleteMember", "IsAMember",
    /* 53 */ "ReadNextMember", "PositionMemberAtStart", "CommitChanges", "Renew", "PositionNickNameAtStart",
    /* 58 */ "ReadNextNickName", "New", "Rename", "GetAnyMoreUser", "ReadIntegerAttributeArray",
    /* 63 */ "WriteIntegerAttributeArray", "WriteByteAttributeData", "ReadByteAttributeData",
};
inline constexpr appfw::DispatchInterface IDirvaleList{
    {0xC65C82B3, 0x4C06, 0x11CF, {0xB7, 0x8A, 0x00, 0x80, 0x5F, 0x74, 0x9B, 0x0A}}, kListMembers};
inline constexpr appfw::AutomationClass kListClass{"Dirvale.List",
    {0x80314F4C, 0xEA8A, 0x101C, {0xAB, 0x30, 0x04, 0x02, 0x24, 0x00, 0x9C, 0x02}}, IDirvaleList};

inline constexpr std::string_view kNickNameMembers[] = {
    /*  1 */ "ActiveObject", "Description", "DirectoryType", "ErrorString", "InternationalCharacters",
    /*  6 */ "IsAnAdministrator", "NickName", "ObjectErrorCode", "ObjectExists", "ResolvedName",
    /* 11 */ "ResolvedObjectExists", "ResolvedObjectType", "Servername", "ServerRevision", "ServerRevisionString",
    /* 16 */ "ServerSerialNumber", "AttributeName", "VendorID", "AttributeNumber", "AttributeExists", "AttributeType",
    /* 22 */ "AttributeSize", "AttributeByteSize", "CreateTime", "LastModifiedTime", "LastAccessedTime",
    /* 27 */ "CurrentCollectionKey", "CurrentCollectionName", "SearchPattern", "RealName", "RealObjectExists",
    /* 32 */ "RealObjectType", "New", "Erase", "CommitChanges", "Renew", "GetAttribute", "ReadAttributeData",
    /* 39 */ "ReadIntegerAttribute", "WriteIntegerAttribute", "DeleteAttribute", "WriteAttributeData",
    /* 43 */ "RenewCollections", "PositionCollectionAtStart", "PositionAttributeAtStart", "ReadNextAttribute",
    /* 47 */ "ReadNextCollection", "PositionNickNameAtStart", "ReadNextNickName", "ReadIntegerAttributeArray",
    /* 51 */ "WriteIntegerAttributeArray", "WriteByteAttributeData", "ReadByteAttributeData",
};
inline constexpr appfw::DispatchInterface IDirvaleNickName{
    {0xC65C82B7, 0x4C06, 0x11CF, {0xB7, 0x8A, 0x00, 0x80, 0x5F, 0x74, 0x9B, 0x0A}}, kNickNameMembers};
inline constexpr appfw::AutomationClass kNickNameClass{"Dirvale.NickName",
    {0x80314F4E, 0xEA8A, 0x101C, {0xAB, 0x30, 0x04, 0x02, 0x24, 0x00, 0x9C, 0x02}}, IDirvaleNickName};

inline constexpr std::string_view kServerMembers[] = {
    /*  1 */ "ActiveObject", "Description", "ErrorString", "InternationalCharacters", "IsAnAdministrator",
    /*  6 */ "ObjectErrorCode", "ServerName", "ServerRevision", "ServerRevisionString", "ServerSerialNumber",
    /* 11 */ "ServerType", "AttributeName", "VendorID", "AttributeNumber", "AttributeExists", "AttributeType",
    /* 17 */ "AttributeSize", "AttributeByteSize", "CreateTime", "LastModifiedTime", "LastAccessedTime",
    /* 22 */ "CurrentCollectionName", "CurrentCollectionKey", "GetAttribute", "ReadAttributeData",
    /* 26 */ "ReadIntegerAttribute", "WriteIntegerAttribute", "DeleteAttribute", "WriteAttributeData", "Renew",
    /* 31 */ "ReadNextCollection", "PositionCollectionAtStart", "ReadNextAttribute", "PositionAttributeAtStart",
    /* 35 */ "RenewCollections", "ReadIntegerAttributeArray", "WriteIntegerAttributeArray", "WriteByteAttributeData",
    /* 39 */ "ReadByteAttributeData", "PositionResourcesAtStart", "ReadNextDiskResource", "ReadNextPrinterResource",
};
inline constexpr appfw::DispatchInterface IDirvaleServer{
    {0xC65C82B9, 0x4C06, 0x11CF, {0xB7, 0x8A, 0x00, 0x80, 0x5F, 0x74, 0x9B, 0x0A}}, kServerMembers};
inline constexpr appfw::AutomationClass kServerClass{"Dirvale.Server",
    {0x80314F50, 0xEA8A, 0x101C, {0xAB, 0x30, 0x04, 0x02, 0x24, 0x00, 0x9C, 0x02}}, IDirvaleServer};

inline constexpr std::string_view kServiceMembers[] = {
    /*  1 */ "ActiveObject", "Description", "DirectoryType", "ErrorString", "InternationalCharacters",
    /*  6 */ "IsAnAdministrator", "ObjectErrorCode", "ObjectExists", "ServerName", "ServiceName", "ServerRevision",
    /* 12 */ "ServerRevisionString", "ServerSerialNumber", "AttributeName", "VendorID", "AttributeNumber",
    /* 17 */ "AttributeExists", "AttributeType", "AttributeSize", "AttributeByteSize", "CreateTime",
    /* 22 */ "LastModifiedTime", "LastAccessedTime", "CurrentCollectionKey", "CurrentCollectionName",
    /* 26 */ "NickNameMatchString", "SearchPattern", "GetAttribute", "ReadAttributeData", "ReadIntegerAttribute",
    /* 31 */ "WriteIntegerAttribute", "DeleteAttribute", "WriteAttributeData", "RenewCollections",
    /* 35 */ "PositionCollectionAtStart", "PositionAttributeAtStart", "ReadNextAttribute", "ReadNextCollection",
    /* 39 */ "CommitChanges", "Renew", "PositionNickNameAtStart", "ReadNextNickName", "ReadIntegerAttributeArray",
    /* 44 */ "WriteIntegerAttributeArray", "WriteByteAttributeData", "ReadByteAttributeData",
};
inline constexpr appfw::DispatchInterface IDirvaleService{
    {0xC65C82BB, 0x4C06, 0x11CF, {0xB7, 0x8A, 0x00, 0x80, 0x5F, 0x74, 0x9B, 0x0A}}, kServiceMembers};
inline constexpr appfw::AutomationClass kServiceClass{"Dirvale.Service",
    {0x80314F52, 0xEA8A, 0x101C, {0xAB, 0x30, 0x04, 0x02, 0x24, 0x00, 0x9C, 0x02}}, IDirvaleService};

inline constexpr std::string_view kNameSpaceMembers[] = {
    /*  1 */ "ASCIIName", "BreakName", "ErrorString", "FormattedName", "GroupName", "ItemName", "Latin1Name",
    /*  8 */ "MacintoshName", "ObjectErrorCode", "ObjectType", "OrganizationName", "PCMultiName", "UpperASCIIName",
};
inline constexpr appfw::DispatchInterface IDirvaleNameSpace{
    {0xC65C82B5, 0x4C06, 0x11CF, {0xB7, 0x8A, 0x00, 0x80, 0x5F, 0x74, 0x9B, 0x0A}}, kNameSpaceMembers};
inline constexpr appfw::AutomationClass kNameSpaceClass{"Dirvale.NameSpace",
    {0x80314F54, 0xEA8A, 0x101C, {0xAB, 0x30, 0x04, 0x02, 0x24, 0x00, 0x9C, 0x02}}, IDirvaleNameSpace};

inline constexpr std::string_view kAttributeViewMembers[] = {
    /*  1 */ "PathnameToFile", "Author", "GetFilter", "GetCollectionByFilterId", "GetAttributesByIds",
};
inline constexpr appfw::DispatchInterface IAttrViewDefinition{
    {0xD0785320, 0x7043, 0x11CF, {0x84, 0xF1, 0x00, 0xC0, 0x4F, 0xDE, 0x84, 0x8A}}, kAttributeViewMembers};
inline constexpr appfw::AutomationClass kAttributeViewClass{"Dirvale.AttributeView",
    {0x38E76360, 0x7350, 0x11CF, {0x84, 0xF1, 0x00, 0xC0, 0x4F, 0xDE, 0x84, 0x8A}}, IAttrViewDefinition};

inline constexpr std::string_view kServerEnumerationMembers[] = {
    /*  1 */ "Count", "Item",
};
inline constexpr appfw::DispatchInterface IDvServerEnumeration{
    .id = {0x1624E7E1, 0xAF22, 0x11CF, {0xA1, 0xCC, 0x00, 0x80, 0x29, 0xB2, 0x27, 0x4B}},
    .members = kServerEnumerationMembers, .defaultMember = "Item", .isCollection = true};
inline constexpr appfw::AutomationClass kServerEnumerationClass{"Dirvale.ServerEnumeration",
    {0xE7ECD241, 0xA73B, 0x11CF, {0xA1, 0xCC, 0x00, 0x80, 0x29, 0xB2, 0x27, 0x4B}}, IDvServerEnumeration};

// clang-format on

} // namespace dirvale

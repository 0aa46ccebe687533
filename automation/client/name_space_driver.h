// The wrapper of Dirvale.NameSpace.
#pragma once

#include "automation/client/object_driver.h"

namespace dirvale {

class CDirvaleNameSpaceDriver : public CStatusDriver<kNameSpaceClass> {
public:
    // Setting one of these converts the name to the other forms and looks it up in the directory.
    std::string ASCIIName() const { return GetText("ASCIIName"); }
    void SetASCIIName(std::string_view name) { Put("ASCIIName", name); }
    std::string Latin1Name() const { return GetText("Latin1Name"); }
    void SetLatin1Name(std::string_view name) { Put("Latin1Name", name); }
    std::string PCMultiName() const { return GetText("PCMultiName"); }
    void SetPCMultiName(std::string_view name) { Put("PCMultiName", name); }
    std::string MacintoshName() const { return GetText("MacintoshName"); }
    void SetMacintoshName(std::string_view name) { Put("MacintoshName", name); }

    std::string UpperASCIIName() const { return GetText("UpperASCIIName"); }
    std::string FormattedName() const { return GetText("FormattedName"); }
    /// A ClassCode.
    int32_t ObjectType() const { return GetLong("ObjectType"); }

    // These take a name apart and put it together without asking the directory.
    std::string BreakName() const { return GetText("BreakName"); }
    void SetBreakName(std::string_view name) { Put("BreakName", name); }
    std::string ItemName() const { return GetText("ItemName"); }
    void SetItemName(std::string_view part) { Put("ItemName", part); }
    std::string GroupName() const { return GetText("GroupName"); }
    void SetGroupName(std::string_view part) { Put("GroupName", part); }
    std::string OrganizationName() const { return GetText("OrganizationName"); }
    void SetOrganizationName(std::string_view part) { Put("OrganizationName", part); }
};

} // namespace dirvale

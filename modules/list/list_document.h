// The connections through which a sheet or a dialog works on one list.
#pragma once

#include "automation/client/list_driver.h"
#include "automation/client/name_space_driver.h"
#include "modules/objects/home_group.h"
#include "modules/objects/object_messages.h"

namespace list {

using modules::Succeeded;

class CListDoc {
public:
    /// Reads a list. False after a message.
    bool Open(const std::string& name);

    dirvale::CDirvaleListDriver& List() { return m_list; }
    dirvale::CDirvaleNameSpaceDriver& Name() { return m_name; }

    bool IsAdminList() const;

    /// Supplies what a typed name lacks from the list's own. Nothing for a text that cannot be a name.
    std::optional<std::string> CompleteName(std::string_view typed);
    /// The full name as the directory spells it; for a nickname, the name that it points to. Nothing after a message.
    std::optional<dirvale::ListMember> LookUp(const std::string& name);

    std::string GetErrorString() const { return m_list.ErrorString(); }

private:
    dirvale::CDirvaleNameSpaceDriver m_name;
    dirvale::CDirvaleListDriver m_list;
};

} // namespace list

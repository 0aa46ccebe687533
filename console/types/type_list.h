// The kinds of object that the console knows, in the order in which menus and toolbars offer them.
#pragma once

#include "console/types/type_item.h"

#include <list>

namespace console {

class CTypeList {
public:
    void Add(TypeRecord record) { m_types.emplace_back(std::move(record)); }

    /// The first with that very category. Failing that, a service goes to the module for any category, and a list of
    /// unknown category to the module for plain lists.
    CTypeItem* FindType(int32_t type, int32_t category);
    /// The type whose New or Browse command this is.
    const CTypeItem* WithCommand(UINT command) const;

    auto begin() { return m_types.begin(); }
    auto end() { return m_types.end(); }
    auto begin() const { return m_types.begin(); }
    auto end() const { return m_types.end(); }

private:
    std::list<CTypeItem> m_types;
};

} // namespace console

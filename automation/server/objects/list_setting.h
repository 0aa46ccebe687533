// A property of a list that the directory keeps in an attribute.
#pragma once

#include "automation/server/attributes/stored_values.h"

namespace ole {

template <typename Value>
class ListSetting {
public:
    ListSetting(const VEV_ATTR_ID& id, Value byDefault) : m_id(id), m_value(std::move(byDefault)) {}

    const Value& Get() const { return m_value; }
    void Set(const Value& value) { m_changed |= std::exchange(m_value, value) != value; }

    /// A list without the attribute has the default.
    Status Read(const ObjectAddress& list)
    {
        m_stored = ReadValue(list, m_id, m_value);
        return ReadFailure();
    }

    /// A default that is not stored yet is written too, but quietly: not every caller and not every server can.
    /// What could not be read is never overwritten.
    Status Write(const ObjectAddress& list)
    {
        if (ReadFailure() || (!m_changed && m_stored == VEV_OK))
            return m_changed ? ReadFailure() : VEV_OK;
        if (const Status status = ReplaceValue(list, m_id, m_value))
            return m_changed ? status : VEV_OK;
        m_stored = VEV_OK;
        m_changed = false;
        return VEV_OK;
    }

private:
    Status ReadFailure() const { return m_stored == VEV_ATTR_NOT_FOUND ? VEV_OK : m_stored; }

    VEV_ATTR_ID m_id;
    Value m_value;
    Status m_stored = VEV_ATTR_NOT_FOUND;
    bool m_changed = false;
};

} // namespace ole

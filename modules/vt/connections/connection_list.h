// A service's connections in the directory. Their lines fill its record 1, and go on in attribute 5:10000.
#pragma once

#include "lib/wire/status.h"
#include "modules/vt/connections/connection.h"
#include "orvex/directory.h"

#include <optional>

namespace vt {

class CVTConnList {
public:
    /// After a failure the list holds what could be read, and cannot be saved. The session stays the caller's.
    Status Load(const std::string& service, VEV_DV_SESS* session);
    bool IsComplete() const { return m_loadStatus == VEV_OK; }
    /// Does nothing unless the list is marked as changed, which it stays after a failure. What was stored stays too,
    /// except after VEV_ATTR_GONE.
    Status Save();

    bool IsChanged() const { return m_changed; }
    void SetChanged(bool changed) { m_changed = changed; }

    const std::vector<std::unique_ptr<CVTConnection>>& All() const { return m_connections; }
    /// Whatever the case of the name; null when there is none.
    CVTConnection* FindConnection(const std::string& name) const;
    /// Marks the list as changed. Null for an unknown kind.
    CVTConnection* AddConnection(const std::string& name, const std::string& alias, const std::string& description,
                                 Kind kind, Terminal terminal);
    bool RemoveConnection(const CVTConnection* connection);
    void RemoveAll() { m_connections.clear(); }

private:
    Status LoadRecord();
    /// Nothing when there is none.
    Status ReadRecord(std::optional<std::string>& text);
    Status LoadOverflow();
    Status AddLines(std::string_view text);
    /// Nothing deletes it.
    Status StoreRecord(const std::optional<std::string>& text) const;
    Status StoreOverflow(const std::optional<std::string>& text) const;

    std::vector<std::unique_ptr<CVTConnection>> m_connections;
    std::string m_service;
    VEV_DV_SESS* m_session = nullptr;
    std::optional<std::string> m_storedRecord;
    Status m_loadStatus = VEV_DV_UNAVAILABLE;
    bool m_changed = false;
};

} // namespace vt

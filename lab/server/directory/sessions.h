// Directory sessions, and what every procedure on one starts with.
#pragma once

#include "lab/server/directory/directory.h"

namespace lab {

constexpr uint16_t kDirectoryInterface = 15;
/// Older servers know neither attributes nor shadows.
constexpr uint32_t kAttributesRevision = 53000;

using SessionId = std::array<uint8_t, 4>;

/// What the security record's flags let users change about themselves.
enum class OwnRight : uint8_t {
    Password = 0x01,
    Profile = 0x02,
};

/// A call on an open session. The members that look something up or check it end the call when that fails.
struct DirectoryCall {
    Server& server;
    Decoder& in;
    Encoder& out;
    Directory& directory;
    SessionId session;
    std::string user;

    /// Supplies the parts that a name lacks from the user's own.
    std::string Complete(const std::string& name, uint16_t level = VEV_LEVEL_ITEM) const;
    /// The object of a partial or full name. A nickname yields its target unless nicknames are asked for.
    DirectoryObject& Require(const std::string& name, uint16_t objectClass = VEV_CLASS_ANY) const;
    void RequireAdministrator(const DirectoryObject& object) const;
    /// Rejects the call on a server before kAttributesRevision.
    void RequireModernServer() const;
    bool IsAdministrator(const DirectoryObject& object) const;
    bool IsSelf(const DirectoryObject& object) const { return SameName(user, object.name); }
    bool MayChangeOwn(const DirectoryObject& object, OwnRight right) const;
};

class DirectorySessions {
public:
    explicit DirectorySessions(Network& network);

    /// The session lasts until it is ended or its credential is revoked. Every server accepts it.
    SessionId Open(const VEV_NONCE& nonce);

    using Handler = std::function<void(DirectoryCall&)>;
    /// Answers procedures, by number, whose requests start with a session's id.
    void Serve(const std::map<uint16_t, Handler>& procedures, uint16_t interfaceId = kDirectoryInterface);

private:
    void Perform(Call& call, const Handler& handler);

    Network& m_network;
    std::map<SessionId, VEV_NONCE> m_sessions;
};

} // namespace lab

// What the reading calls share: their arguments, the choice of level, and the cursor.
#pragma once

#include "lib/nsm/agents.h"
#include "lib/nsm/answer.h"

namespace nsm {

/// One reading call in progress.
struct Query {
    uint32_t& level;
    Answer answer;
    uint32_t& cursor;
    /// Becomes the caller's cursor when the call succeeds.
    uint32_t nextCursor = 0;
    VEV_PORT server{};
    VEV_NONCE nonce{};
    /// The protocol word of the last reply.
    uint32_t spokenProtocol = 0;

    /// Calls a procedure whose request starts with protocol word and nonce, and whose reply with a protocol word.
    template <typename Request, typename Reply>
    Status Ask(const rpc::Procedure& procedure, const Request& in, const Reply& out)
    {
        const uint32_t protocol = level == VEV_NSM_LEVEL_EXTENDED ? kSecondProtocol : kFirstProtocol;
        return CallAgent(server, procedure, rpc::In(protocol, nonce, in), rpc::Out(spokenProtocol, out));
    }

    /// Tells the caller when the agent has answered without the longer records.
    void AdoptSpokenLevel();
};

/// Refers to a function or lambda that answers a query. It owns nothing, so it is for parameters only.
class Reading {
public:
    template <typename Read>
    Reading(const Read& read)
        : m_read(reinterpret_cast<const void*>(&read)),
          m_call([](const void* target, Query& query) -> Status { return (*(const Read*)target)(query); })
    {
    }

    Status operator()(Query& query) const { return m_call(m_read, query); }

private:
    const void* m_read;
    Status (*m_call)(const void*, Query&);
};

/// The arguments that every reading call has.
struct QueryArguments {
    uint32_t* level;
    const VEV_NSM_SERVER* server;
    const void* selector;
    void* buffer;
    uint16_t size;
    uint16_t* needed;
    uint32_t* cursor;
};

/// Checks the arguments, runs `read` and moves the cursor. The reading finds its own server.
Status RunQuery(const QueryArguments& arguments, uint32_t highestLevel, Reading read);
/// The same, with the designated server's agent and the user's nonce in place.
Status RunServerQuery(const QueryArguments& arguments, uint32_t highestLevel, Reading read);

/// Reads from the current agent, or at level 1 when the caller wants that or `current` fails with `absent`.
Status ReadAtEitherLevel(Query& query, Reading current, Reading older, Status absent = VEV_NO_SUCH_PORT);

/// The level-1 reading of what the older agent does not have.
Status NoOlderForm(Query&);

} // namespace nsm

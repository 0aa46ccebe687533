#pragma once

#include "platform/base/sync.h"

#include <deque>
#include <mutex>
#include <optional>

namespace programs {

/// Carries messages from the thread that receives them to the one that shows them. When it is full the oldest goes.
template <typename Message>
class MessageQueue {
public:
    explicit MessageQueue(size_t capacity) : m_capacity(capacity) {}

    void Put(const Message& message)
    {
        const std::scoped_lock lock(m_lock);
        m_messages.push_back(message);
        if (m_messages.size() > m_capacity)
            m_messages.pop_front();
    }

    std::optional<Message> Take()
    {
        const std::scoped_lock lock(m_lock);
        if (m_messages.empty())
            return std::nullopt;
        const Message oldest = m_messages.front();
        m_messages.pop_front();
        return oldest;
    }

private:
    const size_t m_capacity;
    base::CriticalSection m_lock;
    std::deque<Message> m_messages;
};

} // namespace programs

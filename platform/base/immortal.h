#pragma once

#include <new>
#include <utility>

namespace base {

/// A static object that is never destroyed. When a process ends, its other threads are gone, perhaps with a lock
/// held, and the libraries that a destructor would call may be detached already.
template <typename T>
class Immortal {
public:
    template <typename... Argument>
    explicit Immortal(Argument&&... arguments)
    {
        ::new (m_storage) T(std::forward<Argument>(arguments)...);
    }
    Immortal(const Immortal&) = delete;
    Immortal& operator=(const Immortal&) = delete;

    T* operator->() { return std::launder(reinterpret_cast<T*>(m_storage)); }
    T& operator*() { return *operator->(); }

private:
    alignas(T) unsigned char m_storage[sizeof(T)];
};

} // namespace base

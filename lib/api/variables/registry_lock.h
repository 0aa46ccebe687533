#pragma once

#include "platform/base/sync.h"

#include <optional>

namespace api {

/// Serialises, across the machine, one read-modify-write of the toolkit's registry values.
/// Tests false when the lock could not be had; what to do then is the caller's choice.
class RegistryLock {
public:
    RegistryLock();
    explicit operator bool() const { return m_hold && *m_hold; }

private:
    base::KernelHandle m_mutex;
    std::optional<base::MutexHold> m_hold;
};

} // namespace api

#pragma once

#include "orvex/status.h"

#include <string>

namespace shell {

/// Maps the highest letter from Y: to D: that is not in use to a service's root, for a scope.
class TemporaryDrive {
public:
    explicit TemporaryDrive(const std::string& service);
    TemporaryDrive(const TemporaryDrive&) = delete;
    TemporaryDrive& operator=(const TemporaryDrive&) = delete;
    ~TemporaryDrive();

    /// Why there is no drive, or 0.
    VEV_STATUS Status() const { return m_status; }
    std::string PathOf(const std::string& pathInService) const;

private:
    uint32_t m_drive = 0;
    VEV_STATUS m_status;
};

} // namespace shell

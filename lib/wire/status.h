#pragma once

#include "orvex/status.h"

#include <exception>
#include <new>

using Status = VEV_STATUS;

/// Keeps exceptions inside an export. Wrap the body of every export that allocates through the standard library.
template <typename Body>
Status Guarded(const Body& body, Status noMemory = VEV_NO_MEMORY) noexcept
{
    try {
        return body();
    } catch (const std::bad_alloc&) {
        return noMemory;
    } catch (const std::exception&) {
        return VEV_BAD_ARGUMENT;
    }
}

// Failures of the automation layer itself. What an object has to say about its own work is in its results.
#pragma once

#include <windows.h>

#include <stdexcept>
#include <string>

namespace appfw {

class COleException : public std::runtime_error {
public:
    /// Without a description the system's text for the code is used.
    explicit COleException(HRESULT code, const std::string& description = {});

    HRESULT Code() const { return m_code; }

private:
    HRESULT m_code;
};

/// Raised by the object: a member throws it, and the caller's driver throws it again.
class COleDispatchException : public COleException {
public:
    using COleException::COleException;
};

/// Keeps exceptions inside a COM method.
template <typename Body>
HRESULT ComGuarded(const Body& body) noexcept
{
    try {
        return body();
    } catch (const COleException& failure) {
        return failure.Code();
    } catch (const std::bad_alloc&) {
        return E_OUTOFMEMORY;
    } catch (...) {
        return E_UNEXPECTED;
    }
}

} // namespace appfw

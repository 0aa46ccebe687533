#pragma once

#include <cstdint>
#include <stdexcept>
#include <string>

namespace attredit {

/// An automation object's status, with its text for the user.
class DirectoryError : public std::runtime_error {
public:
    DirectoryError(int32_t code, const std::string& text) : runtime_error(text), m_code(code) {}

    int32_t Code() const { return m_code; }

private:
    int32_t m_code;
};

} // namespace attredit

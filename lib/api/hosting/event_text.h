// The events of a service: descriptors such as "1.1el8c0#2a3a3sChanged from %x to %x.", and their messages.
// Free of windows.h.
#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <variant>

namespace api {

/// A text, or a number. For the directives %a and %b the text is a 16-bit length and that many bytes.
using EventArgument = std::variant<std::string_view, uint32_t>;

enum class AuditOutcome {
    None,
    Succeeded,
    Failed,
};

struct EventText {
    uint32_t kind = 0;     ///< one bit of a log mask
    std::string auditLine; ///< of an audit event, whose first three arguments say who did what with which outcome
    AuditOutcome outcome = AuditOutcome::None;
    std::string message;
};

/// Nothing when the descriptor is malformed.
std::optional<EventText> DescribeEvent(std::string_view descriptor, std::span<const EventArgument> arguments);

} // namespace api

// Values that describe themselves: their type codes, their wire forms and their forms in a caller's buffer.
#pragma once

#include "lib/nsm/message_file.h"
#include "lib/wire/codec.h"

namespace nsm {

struct Descriptor {
    uint16_t type;
    uint16_t id;
    uint16_t length;
};

void Fields(auto& io, wire::Record<Descriptor> auto& descriptor)
{
    io(descriptor.type, descriptor.id, descriptor.length);
}

/// Moves a number from the wire to the end of a value's form in the caller's buffer, and returns it.
uint32_t AppendNumber(wire::Reader& reader, size_t width, wire::Bytes& form);
/// The number in the first bytes, at most four, of a form.
uint32_t NumberIn(wire::ByteView form);
/// The form of a text.
wire::Bytes Terminated(std::string_view text);

struct Value {
    uint16_t type = 0;
    /// As the caller gets it. Empty for a type that this library does not know.
    wire::Bytes form;
    /// The room that the value takes in a row: never less than its form.
    size_t room = 0;

    /// The form's first four bytes as a number.
    uint32_t Number() const;
    /// Replaces a value of VEV_NSM_TYPE_NAME by its text, which takes other room.
    void Translate(const Wording& wording);
};

/// Fails the reader when the value is cut short, or longer than its type allows.
Value ReadValue(wire::Reader& reader, uint16_t type);

/// Fails the writer when the type cannot be set, or the value claims to be longer than `form`.
void WriteValue(wire::Writer& writer, uint16_t type, wire::ByteView form);

} // namespace nsm

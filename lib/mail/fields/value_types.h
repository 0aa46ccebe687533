// What each value type is made of.
#pragma once

#include "orvex/mail.h"

#include <string_view>

namespace mail {

enum class Form {
    Unknown,
    Nothing,
    Character,
    Number,
    Text,
    Bytes,
    Tagged,
    TimeStamp,
    Recipient,
    BodyPart,
};

struct ValueType {
    Form form = Form::Unknown;
    /// Of one value in memory; for texts and bytes, of the record that points to them.
    size_t size = 0;
    /// A negative number is written as "-" and its bit pattern, not its magnitude.
    bool isSigned = false;
    bool isList = false;

    /// Whether the value lies in the VEV_MAIL_VALUE itself.
    bool IsInline() const { return !isList && size <= sizeof(uint32_t); }
    /// Whether a VEV_MAIL_VALUE gives its length and points to it.
    bool IsBuffer() const { return form == Form::Text || form == Form::Bytes || form == Form::Tagged; }
    bool CanBeListed() const { return form != Form::Character && form != Form::Recipient && form != Form::BodyPart; }
};

/// The form is unknown for a type or list that does not exist.
ValueType Describe(int32_t type);

/// Whether requests can carry a field's code whole.
bool IsFieldCode(const char* code);
/// The type that a field's code names; 0 for a field that is known by a plain name.
char TypeInCode(std::string_view code);

} // namespace mail

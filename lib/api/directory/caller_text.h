// Texts on their way between a caller and the directory: character sets, length checks and sized buffers.
#pragma once

#include "lib/wire/status.h"
#include "orvex/directory.h"
#include "platform/base/fixed_string.h"

namespace api {

using Name = base::FixedString<VEV_NAME_SIZE>;
using ServerName = base::FixedString<VEV_SERVER_NAME_SIZE>;
using Description = base::FixedString<VEV_DESCRIPTION_SIZE>;
using Password = base::FixedString<VEV_PASSWORD_SIZE>;

enum class Conversion {
    ToAscii,    ///< names and patterns that address what exists
    ToLatin1,   ///< names that the directory will store
    ToPc,       ///< descriptions and passwords
    FromLatin1, ///< names that come back
    FromPc,     ///< texts that come back
};

/// Converts in place, to or from the character set `option`. A null text is skipped.
void Convert(uint16_t option, Conversion conversion, char* text);
/// The same for a session's character set. Without a session nothing is converted.
void Convert(const VEV_DV_SESS* session, Conversion conversion, char* text);
/// Converts strings that follow one another; the last need not be terminated.
void ConvertStrings(uint16_t option, Conversion conversion, std::span<uint8_t> strings);
void ConvertStrings(const VEV_DV_SESS* session, Conversion conversion, std::span<char> strings);

/// A converted copy of a caller's text. VEV_DV_BAD_NAME when there is none, `tooLong` when it does not fit.
template <size_t N>
Status TakeText(const VEV_DV_SESS* session, Conversion conversion, const char* text, base::FixedString<N>& copy,
                Status tooLong = VEV_NAME_TOO_LONG)
{
    if (!text)
        return VEV_DV_BAD_NAME;
    if (!base::CopyText(copy.Buffer(), text))
        return tooLong;
    Convert(session, conversion, copy.data());
    return VEV_OK;
}

/// The name of something that exists.
inline Status TakeName(const VEV_DV_SESS* session, const char* name, Name& copy)
{
    return TakeText(session, Conversion::ToAscii, name, copy);
}

/// A name that the directory will store.
inline Status TakeNewName(const VEV_DV_SESS* session, const char* name, Name& copy)
{
    return TakeText(session, Conversion::ToLatin1, name, copy);
}

inline Status TakeDescription(const VEV_DV_SESS* session, const char* description, Description& copy)
{
    return TakeText(session, Conversion::ToPc, description, copy, VEV_DV_TEXT_TOO_LONG);
}

/// Fills a caller's buffer, whose capacity `*size` becomes what the whole text needs. Returns `cut` when the text did
/// not fit or there is no size. A null buffer is skipped.
Status GiveText(std::string_view text, char* buffer, uint16_t* size, Status cut = VEV_DV_VALUE_CUT);
/// GiveText for a name in Latin-1, with VEV_DV_NAME_CUT.
Status GiveName(const VEV_DV_SESS* session, Name name, char* buffer, uint16_t* size);
/// GiveText for a description in the PC code page.
Status GiveDescription(const VEV_DV_SESS* session, Description description, char* buffer, uint16_t* size);

/// Fills an output that the caller may have left out.
template <typename T>
void GiveValue(std::type_identity_t<T> value, T* output)
{
    if (output)
        *output = value;
}

/// What follows a name's first "@": an item's group, or a group's organization. Empty when there is nothing.
std::string_view ParentOf(std::string_view name);

} // namespace api

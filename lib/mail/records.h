// The names, byte strings and records that several of the mail procedures carry.
#pragma once

#include "lib/wire/fields.h"
#include "orvex/mail.h"

void Fields(auto& io, wire::Record<VEV_MAIL_INDEX_KEY> auto& key)
{
    io(key.flags, key.reserved, key.kind, key.locale);
}

namespace mail {

using Name = base::FixedString<VEV_NAME_SIZE>;
using MessageId = base::FixedString<VEV_MAIL_ID_SIZE>;
using FieldCode = base::FixedString<VEV_MAIL_FIELD_CODE_SIZE>;
/// Most procedures leave more room for a folder's name than any folder needs.
using FolderName = base::FixedString<32>;
using ShortFolderName = base::FixedString<VEV_MAIL_FOLDER_SIZE>;

/// Bytes after a 16-bit count, without a pad byte. More than `kMost` fail the message.
template <size_t kMost = UINT16_MAX>
struct Counted {
    static constexpr size_t kLongest = kMost;

    std::string bytes;

    void WriteTo(wire::Writer& writer) const { writer(wire::List(bytes, kMost)); }
    void ReadFrom(wire::Reader& reader) { reader(wire::List(bytes, kMost)); }
};

using Piece = Counted<VEV_MAIL_PIECE_SIZE>;
using LargePiece = Counted<VEV_MAIL_LARGE_PIECE_SIZE>;

/// The position that marks the last request of a transfer.
constexpr uint16_t kLastPosition = 0xFFFF;
/// A number that a procedure has room for and this library has no use for.
constexpr uint16_t kSpare = 0;

} // namespace mail

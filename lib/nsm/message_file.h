// The servers' message files, which hold the texts for the keys that an agent sends when it lacks the caller's locale.
#pragma once

#include "platform/base/fixed_string.h"

namespace nsm {

enum class Lookup {
    Found,
    NoSuchKey,
    NoFile,
};

/// Replaces `key` by its text, cut to fit a buffer of `limit` bytes. An empty file name means the agents' own file.
Lookup TranslateKey(std::string_view fileName, std::string& key, size_t limit);

/// What a reply says about the language of the names in it.
struct Wording {
    base::FixedString<16> locale;
    base::FixedString<17> messageFile;

    /// A name as it was sent or, when the reply has no locale, as the message file has it.
    std::string Translate(std::string_view name, size_t limit) const;
};

} // namespace nsm

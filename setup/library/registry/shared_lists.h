// Registry values of HKEY_LOCAL_MACHINE in which several components list themselves. Elements are compared whole and
// without regard to case, and a value that cannot be read is never written: the others' entries must survive.
#pragma once

#include "setup/library/setting.h"

#include <optional>
#include <string_view>

namespace setup {

/// True when the value was written, which it is not when the text is there already.
bool AddToMultiString(const std::string& subkey, const char* name, const std::string& text);
void RemoveFromMultiString(const std::string& subkey, const char* name, std::string_view text);

/// The elements of a comma-separated text; none when the value is missing, nothing when it cannot be read.
std::optional<Strings> ReadCommaList(const std::string& subkey, const char* name);
void WriteCommaList(const std::string& subkey, const char* name, const Strings& list);
/// Takes the text out of the list, and with `append` puts it at the end.
void EditCommaList(const std::string& subkey, const char* name, const std::string& text, bool append);

/// The pieces between separators that are not blank, trimmed.
Strings SplitList(std::string_view text, char separator);
bool Contains(const Strings& list, std::string_view text);

} // namespace setup

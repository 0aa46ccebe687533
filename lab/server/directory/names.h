// How the directory compares names: without regard to case or accents.
#pragma once

#include <string>
#include <string_view>

namespace lab {

/// Lower case and plain ASCII; equal for two spellings of one name.
std::string FoldName(std::string_view name);
bool SameName(std::string_view left, std::string_view right);

/// Whether a name has as many parts as a pattern and matches each. "*" stands for any text, "?" for one character.
bool MatchesPattern(std::string_view pattern, std::string_view name);
bool IsPattern(std::string_view name);

/// What follows the first "@": an item's group, or a group's organization.
std::string ParentOf(std::string_view name);
/// What precedes it.
std::string FirstPartOf(std::string_view name);
size_t PartCount(std::string_view name);

/// A list's member may end in a remark: "Gateway@Mail@Acme[ann]".
std::string WithoutRemark(std::string_view member);

/// "S1@Servers" for "S1".
std::string ServerGroup(std::string_view server);

/// The hash of a nickname's target.
uint16_t HashName(std::string_view name);

std::string PcToLatin1(std::string text);
std::string Latin1ToPc(std::string text);

} // namespace lab

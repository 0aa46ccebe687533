/*
 * Folds, compares, matches and splits names whose parts are joined by "@". Comparison and matching
 * both go through FoldName, so they agree with the directory's keys, while the splitting functions
 * leave the spelling alone.
 */
#include "lab/server/directory/names.h"

#include "orvex/convert.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace lab {
namespace {

/// Wildcards do not reach across an "@".
bool Matches(std::string_view pattern, std::string_view name)
{
    // Up to the first star, characters must agree one by one.
    for (; !pattern.empty() && pattern[0] != '*'; pattern.remove_prefix(1), name.remove_prefix(1)) {
        if (name.empty() || (pattern[0] == '?' ? name[0] == '@' : pattern[0] != name[0]))
            return false;
    }
    if (pattern.empty())
        return name.empty();
    // Several stars in a row act as one; if nothing follows them, the pattern becomes empty.
    pattern.remove_prefix(std::min(pattern.find_first_not_of('*'), pattern.size()));
    // The star takes one more character per round: for "g*y" and "gateway" the rest "y" fits once
    // it has taken "atewa".
    for (; !Matches(pattern, name); name.remove_prefix(1)) {
        if (name.empty() || name[0] == '@')
            return false;
    }
    return true;
}

} // namespace

std::string FoldName(std::string_view name)
{
    std::string plain(name);
    VevConvLatin1ToAscii(plain.data());
    return base::ToLower(plain);
}

bool SameName(std::string_view left, std::string_view right)
{
    return FoldName(left) == FoldName(right);
}

bool MatchesPattern(std::string_view pattern, std::string_view name)
{
    return Matches(FoldName(pattern), FoldName(name));
}

bool IsPattern(std::string_view name)
{
    return name.find_first_of("*?") != name.npos;
}

std::string ParentOf(std::string_view name)
{
    const size_t separator = name.find('@');
    return std::string(separator == name.npos ? "" : name.substr(separator + 1));
}

std::string FirstPartOf(std::string_view name)
{
    return std::string(name.substr(0, name.find('@')));
}

size_t PartCount(std::string_view name)
{
    // Even an empty name counts as one part.
    return std::ranges::count(name, '@') + 1;
}

std::string WithoutRemark(std::string_view member)
{
    return std::string(member.ends_with(']') ? member.substr(0, member.find('[')) : member);
}

std::string ServerGroup(std::string_view server)
{
    return std::string(server) + "@Servers";
}

uint16_t HashName(std::string_view name)
{
    // Shifts run 0, 7, 3, 10 and so on, repeating after 11 characters, and the sum wraps at 16
    // bits. "ab" gives 1 + (2 << 7) = 257.
    uint16_t hash = 0;
    for (size_t i = 0; i < name.size(); ++i)
        hash += (name[i] & 0xF) << (i * 7 % 11);
    return hash;
}

std::string PcToLatin1(std::string text)
{
    VevConvPcmToLatin1(text.data());
    return text;
}

std::string Latin1ToPc(std::string text)
{
    VevConvLatin1ToPcm(text.data());
    return text;
}

} // namespace lab

/*
 * Keeps the patterns as one comma-separated value, from which reading drops blank pieces and
 * writing drops patterns that do not fit.
 */
#include "client/support/library/dialogs/search_patterns.h"

#include "platform/base/profile_file.h"
#include "platform/base/strings.h"

namespace support {
namespace {

constexpr char kClientIni[] = "ORVEX.INI";
constexpr char kSection[] = "DVDA";
constexpr char kKey[] = "Patterns";

} // namespace

std::vector<std::string> ReadSearchPatterns()
{
    const std::string list = base::ProfileFile(kClientIni).Text(kSection, kKey);
    std::vector<std::string> patterns;
    for (const std::string_view piece : base::Split(list, ',')) {
        // Only leading blanks go: " A*, ,B" gives "A*" and "B".
        if (const size_t start = piece.find_first_not_of(' '); start != std::string_view::npos)
            patterns.emplace_back(piece.substr(start));
    }
    if (patterns.empty())
        patterns.emplace_back("*@*@*");
    return patterns;
}

bool WriteSearchPatterns(std::vector<std::string> patterns)
{
    // Staying below the size leaves a byte for a terminator. An empty list joins to nothing, so
    // the loop ends before it could pop from one.
    while (base::Join(patterns, ",").size() >= kSearchListSize)
        patterns.pop_back();
    return base::ProfileFile(kClientIni).Write(kSection, kKey, base::Join(patterns, ","));
}

} // namespace support

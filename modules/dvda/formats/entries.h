// The classes of names, and the entries of the lists that apply to them.
#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace dvda {

/// The values are the digits by which the records name the classes.
enum class NameClass {
    Users,
    Lists,
    Print,
    Files,
    Other,
    Nicks,
    All,
};

/// What stands for a class in the pages' lists and in their files.
inline constexpr std::array<std::string_view, 7> kClassKeywords{"USERS", "LISTS", "PRINT", "FILES",
                                                                "OTHER", "NICKS", "ALL"};

std::string KeywordOf(NameClass nameClass);
std::optional<NameClass> ClassOfKeyword(std::string_view keyword);
/// The configuration text has the first letter of the keyword.
char LetterOf(NameClass nameClass);
std::optional<NameClass> ClassOfLetter(char letter);
std::optional<NameClass> ClassOfNumber(uint32_t number);

// Patterns that stand for a kind of item name.
constexpr char kHasNumbers[] = "HASNUMBERS";
constexpr char kNoSpaces[] = "NOSPACES";

/// An exclusion, an exception, a sort key such as "1F", or a word that sorting ignores.
struct CDvdaPatternEntry {
    NameClass nameClass = NameClass::Users;
    std::string text;

    bool operator==(const CDvdaPatternEntry&) const = default;
};

/// Two lists that are stored, shown and exported together.
template <typename Entry>
using ListPair = std::array<std::vector<Entry>, 2>;

using ServerLists = ListPair<std::string>;
constexpr size_t kIncludedServers = 0;
constexpr size_t kExcludedServers = 1;

using PatternLists = ListPair<CDvdaPatternEntry>;
constexpr size_t kExclusions = 0;
constexpr size_t kExceptions = 1;
constexpr size_t kSortKeys = 0;
constexpr size_t kIgnoreFields = 1;

} // namespace dvda

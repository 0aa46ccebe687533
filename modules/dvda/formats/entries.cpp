#include "modules/dvda/formats/entries.h"

#include <algorithm>

namespace dvda {

std::string KeywordOf(NameClass nameClass)
{
    return std::string(kClassKeywords[static_cast<size_t>(nameClass)]);
}

std::optional<NameClass> ClassOfKeyword(std::string_view keyword)
{
    return ClassOfNumber(std::ranges::find(kClassKeywords, keyword) - kClassKeywords.begin());
}

char LetterOf(NameClass nameClass)
{
    return KeywordOf(nameClass).front();
}

std::optional<NameClass> ClassOfLetter(char letter)
{
    return ClassOfNumber(std::ranges::find(kClassKeywords, letter, &std::string_view::front) - kClassKeywords.begin());
}

std::optional<NameClass> ClassOfNumber(uint32_t number)
{
    return number < kClassKeywords.size() ? std::optional(static_cast<NameClass>(number)) : std::nullopt;
}

} // namespace dvda

#include "attredit/values/command_line.h"

#include "platform/base/strings.h"

#include <charconv>

namespace attredit {
namespace {

ValueType TypeNamed(std::string_view name)
{
    switch (name.empty() ? 's' : base::ToLower(name.front())) {
    case 'a':
        return kAsn1;
    case 'b':
        return kBoolean;
    case 'i':
        return kInteger;
    case 'r':
        return kRaw;
    default:
        return kString;
    }
}

/// Leaves the number alone unless the text starts with one.
void ReadNumber(std::string_view text, int32_t& number)
{
    text = base::Trim(text, " +");
    std::from_chars(text.data(), text.data() + text.size(), number);
}

} // namespace

void CAttrCommandLineInfo::ParseParam(std::string_view argument)
{
    if (argument.size() < 2 || (argument[0] != '/' && argument[0] != '-'))
        return;
    std::string_view value = argument.substr(2);
    if (value.starts_with(':'))
        value.remove_prefix(1);

    switch (base::ToLower(argument[1])) {
    case 'n':
        objectName = value;
        break;
    case 'v':
        ReadNumber(value, vendor);
        break;
    case 'a':
        ReadNumber(value, attribute);
        break;
    case 't':
        type = TypeNamed(value);
        break;
    }
}

} // namespace attredit

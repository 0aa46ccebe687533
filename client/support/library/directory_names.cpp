/*
 * Judges a name by its characters alone, so one name can be both complete and a pattern, as
 * "*@*@*" is.
 */
#include "orvex/client_support.h"
#include "platform/base/strings.h"

#include <algorithm>

BOOL WINAPI IsDvNameComplete(const char* name)
{
    return std::ranges::count(base::OrEmpty(name), '@') >= 2;
}

BOOL WINAPI IsDvNamePattern(const char* name)
{
    return base::OrEmpty(name).find_first_of("*?") != std::string_view::npos;
}

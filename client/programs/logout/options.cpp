/*
 * Reads logout's switches from the front of the text, one at a time. ReadSwitch reports how many
 * characters it understood, ParseSwitches cuts them off, and a length of 0 ends the scan.
 */
#include "client/programs/logout/options.h"

#include "platform/base/strings.h"

#include <algorithm>

namespace logout {
namespace {

constexpr std::string_view kNoConfirmation = "/NC";
constexpr std::string_view kParent = "/PARENT:";

/// Returns the length of the switch with which `text` starts, or 0 when it is none of ours.
size_t ReadSwitch(std::string_view text, Options& options)
{
    // The search starts at 1 to step over the switch's own slash. So "/NC/PARENT:5" still yields
    // "/NC", while "/NCX" does not match.
    if (base::EqualsNoCase(text.substr(0, text.find_first_of(" /", 1)), kNoConfirmation)) {
        options.confirm = false;
        return kNoConfirmation.size();
    }
    if (!base::StartsWithNoCase(text, kParent))
        return 0;
    text.remove_prefix(kParent.size());
    const std::string_view digits = text.substr(0, text.find_first_not_of("0123456789"));
    const uintptr_t handle = base::ParseUnsigned(digits).value_or(0);
    if (handle == 0)
        return 0;
    options.parent = reinterpret_cast<HWND>(handle);
    // "/PARENT:1234" gives 8 + 4 = 12.
    return kParent.size() + digits.size();
}

} // namespace

Options ParseSwitches(std::string_view text, bool skipOtherWords)
{
    Options options;
    for (size_t length = 0;; text.remove_prefix(length)) {
        // When nothing is found, the minimum turns npos into the whole length. The text is then
        // empty, and ReadSwitch answers 0.
        text.remove_prefix(std::min(skipOtherWords ? text.find('/') : text.find_first_not_of(' '), text.size()));
        length = ReadSwitch(text, options);
        if (length == 0)
            return options;
    }
}

} // namespace logout

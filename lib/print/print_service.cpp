/*
 * Refuses format names that the wire would cut, and converts a copy of the others.
 */
#include "lib/print/print_service.h"

#include "orvex/convert.h"

namespace print {
std::optional<FormatName> FormatNameOnWire(std::string_view latin1)
{
    if (latin1.size() >= FormatName::kSize)
        return std::nullopt;
    FormatName name = latin1;
    VevConvLatin1ToPcm(name.data());
    return name;
}

} // namespace print

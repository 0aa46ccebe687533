#include "lib/print/print_service.h"

#include "orvex/convert.h"

namespace print {
namespace {

struct Mapping {
    Status sent;
    Status returned;
};

constexpr Mapping kMappings[] = {
    {518, 522},
    {522, VEV_PRINT_BAD_ARGUMENT},
    {602, VEV_PRINT_ACCESS_DENIED},
    {604, 553},
    {606, VEV_PRINT_BAD_ARGUMENT},
    {608, 512},
    {610, VEV_PRINT_BAD_ARGUMENT},
    {614, 506},
    {616, VEV_PRINT_NO_SUCH_JOB},
    {618, 512},
    {620, 512},
    {622, 517},
    {624, 512},
};

} // namespace

Status MapStatus(Status status)
{
    const auto* mapping = std::ranges::find(kMappings, status, &Mapping::sent);
    return mapping == std::end(kMappings) ? status : mapping->returned;
}

std::optional<FormatName> FormatNameOnWire(std::string_view latin1)
{
    if (latin1.size() >= FormatName::kSize)
        return std::nullopt;
    FormatName name = latin1;
    VevConvLatin1ToPcm(name.data());
    return name;
}

} // namespace print

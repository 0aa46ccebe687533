#include "client/providers/names/assistance.h"

#include "lib/wire/port.h"
#include "orvex/dvda.h"
#include "platform/base/strings.h"

namespace provider {

std::vector<std::string> SearchPatterns(uint32_t size)
{
    std::string block(size, '\0');
    std::vector<std::string> patterns;
    if (VevGetDvdaContainerList(block.data(), &size)) {
        for (const std::string_view pattern : base::Split(block, '\0')) {
            if (pattern.empty())
                break;
            patterns.emplace_back(pattern);
        }
    }
    return patterns;
}

std::array<std::string, 3> PatternParts(std::string_view pattern)
{
    std::array<std::string, 3> parts;
    const auto given = base::Split(pattern, '@');
    for (size_t i = 0; i < parts.size(); ++i)
        parts[i] = i < given.size() && !given[i].empty() ? given[i] : "*";
    return parts;
}

VEV_PORT AssistancePort()
{
    char service[VEV_DVDA_SERVICE_SIZE] = "";
    if (VevGetDefaultDvdaService(service) != VEV_OK || !*service)
        return wire::kNullPort;
    VEV_PORT port;
    return VevGetRpcPort(service, &port, nullptr) == VEV_OK ? port : VEV_PORT{};
}

} // namespace provider

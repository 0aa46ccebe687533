#include "lib/api/mappings/protection.h"

#include "lib/api/transport/redirector.h"
#include "orvex/mappings.h"

namespace api {
namespace {

enum class Operation : uint16_t {
    SwitchOff = 0,
    SwitchOn = 1,
    Read = 2,
};

VEV_RDR_REQUEST ProtectionRequest(Operation operation, MappingKind kind, const char* name)
{
    VEV_RDR_REQUEST request{.TolCmd = VEV_RDR_PROTECTION};
    request.protection.operation = static_cast<uint16_t>(operation);
    request.protection.kind = static_cast<uint16_t>(kind);
    request.protection.name = name;
    return request;
}

} // namespace

Status ReadProtection(MappingKind kind, const char* name, uint32_t* isProtected)
{
    if (!isProtected)
        return VEV_BAD_ARGUMENT;
    VEV_RDR_REQUEST request = ProtectionRequest(Operation::Read, kind, name);
    if (CallRedirector(request) != VEV_OK) {
        *isProtected = 0;
        return VEV_OK;
    }
    if (request.protection.status == VEV_OK)
        *isProtected = request.protection.isProtected;
    return request.protection.status;
}

Status SetProtection(MappingKind kind, const char* name, bool protect)
{
    VEV_RDR_REQUEST request = ProtectionRequest(protect ? Operation::SwitchOn : Operation::SwitchOff, kind, name);
    return CallRedirector(request) == VEV_OK ? request.protection.status : VEV_PROTECTION_NOT_SET;
}

} // namespace api

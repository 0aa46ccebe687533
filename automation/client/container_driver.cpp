#include "automation/client/container_driver.h"

namespace dirvale {

std::optional<ContainerMember> CDirvaleContainerDriver::ReadNextMember()
{
    ContainerMember member;
    const bool read = Call("ReadNextMember", OutName(member.name), &member.type, &member.subtype);
    return ValueIf(read, member);
}

std::optional<Shadow> CDirvaleContainerDriver::ReadNextShadow()
{
    Shadow shadow;
    const bool read =
        Call("ReadNextShadow", OutName(shadow.server), &shadow.updatesPending, OutName(shadow.lastUpdate));
    return ValueIf(read, shadow);
}

} // namespace dirvale

#include "client/hooks/dos_device/version_block.h"

#include "client/hooks/dos_device/services.h"
#include "orvex/convert.h"
#include "orvex/setup.h"
#include "orvex/workstation.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace dos {
namespace {

uint16_t g_interrupt;

VersionBlock Build()
{
    VersionBlock block{};
    const int version = VevGetClientVersionNumber();
    base::CopyText(block.version, base::Format("%d.%d", version / 10000, version / 100 % 100));
    base::CopyText(block.build, base::Format("%02d", version % 100));

    char location[sizeof block.location] = {};
    if (ReadVariable(VEV_VAR_LOCATION, location) != VEV_OK)
        return block;
    std::ranges::copy(location, block.location);

    char list[3 * VEV_NAME_SIZE + 1] = {};
    if (VevGetLoginSearchList(list, sizeof list)) {
        const auto groups = base::Split({list, sizeof list}, '\0');
        for (size_t i = 0; i < std::min(groups.size(), std::size(block.searchGroups)) && !groups[i].empty(); ++i)
            base::CopyText(block.searchGroups[i], groups[i]);
    }
    return block;
}

} // namespace

const VersionBlock& TheVersionBlock()
{
    static VersionBlock block = Build();
    block.interrupt = g_interrupt;
    return block;
}

void NoteInterrupt(uint16_t number)
{
    g_interrupt = number;
}

} // namespace dos

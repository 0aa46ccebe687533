#include "client/printcapture/backend/shared_block.h"

#include "client/printcapture/backend/capture.h"
#include "platform/base/sync.h"

#include <algorithm>

namespace psb {
namespace {

constexpr char kBlockName[] = "VevPSBACKEND";

base::CriticalSection g_opening;
base::KernelHandle g_mapping;
base::MappedView g_view;

void OpenBlock()
{
    base::KernelHandle mapping(CreateFileMappingA(INVALID_HANDLE_VALUE, base::OpenToEveryone(), PAGE_READWRITE, 0,
                                                  sizeof(SharedBlock), kBlockName));
    const bool isNew = GetLastError() != ERROR_ALREADY_EXISTS;
    g_view.Reset(MapViewOfFile(mapping.Get(), FILE_MAP_WRITE, 0, 0, sizeof(SharedBlock)));
    if (!g_view)
        return;
    g_mapping = std::move(mapping);
    if (!isNew)
        return;
    std::ranges::fill(static_cast<SharedBlock*>(g_view.Get())->slots, kInitialSlot);
    // A capture outlives the block when every program that had it open was killed.
    for (uint32_t port = 0; port < VEV_PSB_DOS_PORTS; ++port)
        UncoverDevice(port);
}

} // namespace

SharedBlock* Block()
{
    const std::scoped_lock lock(g_opening);
    if (!g_view)
        OpenBlock();
    return static_cast<SharedBlock*>(g_view.Get());
}

VEV_PSB_SLOT* Slot(uint32_t port)
{
    SharedBlock* block = port < VEV_PSB_PORTS ? Block() : nullptr;
    return block ? &block->slots[port] : nullptr;
}

} // namespace psb

extern "C" BOOL WINAPI DllMain(HINSTANCE, DWORD reason, void*)
{
    if (reason == DLL_PROCESS_DETACH) {
        psb::g_view.Reset();
        psb::g_mapping.Reset();
    }
    return TRUE;
}

// An authentication package that authenticates nobody. It is loaded to hear when the interactive logon session ends,
// so that a network login does not outlive the Windows user who made it.
#include "client/hooks/logon_package/authority.h"
#include "client/providers/interactive_logon.h"
#include "client/shared/settings.h"
#include "orvex/login.h"
#include "orvex/setup.h"
#include "platform/base/nt_port.h"
#include "platform/base/strings.h"
#include "platform/base/trace.h"

namespace {

constexpr NTSTATUS kRefused = 0xC0000044;

/// The authority frees the name as one block.
struct PackageName {
    STRING counted;
    char text[256];
};

} // namespace

NTSTATUS NTAPI LsaApInitializePackage(ULONG, const package::DispatchTable* authority, STRING*, STRING*, STRING** name)
{
    constexpr std::string_view kName = "VevLsa";
    auto* block = static_cast<PackageName*>(authority->allocateHeap(sizeof(PackageName)));
    if (!block)
        return base::kNtNoMemory;
    base::CopyText(block->text, kName);
    block->counted = {kName.size(), sizeof block->text, block->text};
    *name = &block->counted;
    return base::kNtSuccess;
}

NTSTATUS NTAPI LsaApLogonUser(void*, int, void*, void*, ULONG, void**, ULONG*, LUID*, NTSTATUS*, int*, void**,
                              UNICODE_STRING**, UNICODE_STRING**)
{
    base::Trace("[VevLsa] Logon user.\r\n");
    return kRefused;
}

NTSTATUS NTAPI LsaApCallPackage(void*, void*, void*, ULONG, void**, ULONG*, NTSTATUS*)
{
    base::Trace("[VevLsa] Call package.\r\n");
    return kRefused;
}

void NTAPI LsaApLogonTerminated(const LUID* logonId)
{
    LUID interactive{};
    const VEV_REG_VALUE table[] = {{provider::kInteractiveLogonValue, REG_BINARY, &interactive, sizeof interactive},
                                   {}};
    if (!logonId || RegistryReadKey(HKEY_LOCAL_MACHINE, client::kLoginKey, table) != ERROR_SUCCESS ||
        interactive.LowPart != logonId->LowPart || interactive.HighPart != logonId->HighPart)
        return;
    if (const VEV_STATUS status = VevPcLogout())
        base::Trace(" orvex logout returned %d.\n", status);
}

// The redirector's requests that only DOS programs make. Those whose meaning the client does not know are taken down.
#include "client/hooks/dos_device/redirector_blocks.h"
#include "lab/devices/redirector.h"
#include "lab/shared/drives.h"
#include "lab/shared/host_calls.h"
#include "orvex/workstation.h"

#include <cstring>

namespace lab {
namespace {

NTSTATUS GetMappedDrives(VEV_RDR_REQUEST& request)
{
    const WorkstationLock lock;
    request.value = 0;
    for (uint32_t drive = 1; Drives::IsLetter(drive); ++drive)
        request.value |= (*SharedDrives()[drive].service != '\0') << (drive - 1);
    return base::kNtSuccess;
}

const RedirectorRequest kMappedDrives(dos::kGetMappedDrives, GetMappedDrives);
const RedirectorRequest kTakenDown[] = {{6, TakeDown},  {7, TakeDown},  {8, TakeDown},
                                        {12, TakeDown}, {21, TakeDown}, {84, TakeDown}};

} // namespace

NTSTATUS TakeDown(VEV_RDR_REQUEST& request)
{
    RecordHostCall(
        base::Format("driver redirector request %u %u %u", request.function, request.service_id, request.TolCmd));
    ++request.data[0];
    return base::kNtSuccess;
}

NTSTATUS ServeDosDirectory(VEV_RDR_REQUEST& request)
{
    dos::DirectoryData& data = dos::DirectoryDataOf(request);
    if (request.TolCmd == static_cast<uint16_t>(dos::DirectoryCommand::GetAddress)) {
        auto& variables = FindWorkstation()->variables;
        variables[VEV_VAR_DIRECTORY_PORT].Read(&data.address.port, sizeof data.address.port);
        variables[VEV_VAR_DIRECTORY_SESSION].Read(data.address.session, sizeof data.address.session);
        return base::kNtSuccess;
    }
    RecordHostCall(base::Format("driver redirector directory %u %u %s|%s", request.TolCmd, data.values[0], data.name,
                                data.secondName ? data.secondName : ""));
    if (data.buffer)
        std::memset(data.buffer, request.TolCmd, data.bufferSize);
    ++data.cursor;
    return base::kNtSuccess;
}

} // namespace lab

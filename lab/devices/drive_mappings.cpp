// The redirector's mapping requests. A file service's files are the folder of its name in C:\volumes.

#include "lab/control/lab.h"
#include "lab/devices/redirector.h"
#include "lab/shared/drives.h"
#include "orvex/workstation.h"
#include "platform/base/files.h"
#include "platform/base/process.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace lab {
namespace {

constexpr VEV_STATUS kPathNotFound = ERROR_PATH_NOT_FOUND;
constexpr VEV_STATUS kNotMapped = ERROR_INVALID_DRIVE;
constexpr VEV_STATUS kNoSuchService = ERROR_BAD_NET_NAME;

constexpr uint16_t kReadProtection = 2;
constexpr uint16_t kDriveProtection = 4;

/// Not base::StartProcess: for a host's program Wine returns whatever lay on its stack in place of the handles, and
/// closing those would take some other handle from the process.
void StartHostProgram(const std::string& command)
{
    std::string commandLine = "B:\\bin\\" + command;
    STARTUPINFOA startup{.cb = sizeof startup};
    PROCESS_INFORMATION notHandles{};
    CreateProcessA(nullptr, commandLine.data(), nullptr, nullptr, FALSE, 0, nullptr, "C:\\", &startup, &notHandles);
}

/// Wine opens a drive's files through a link of the host, which only a program of the host can make.
class HostLink {
public:
    explicit HostLink(uint32_t drive) : m_letter(static_cast<char>('a' + drive - 1)) {}

    bool Remove() const { return !Opens() || RunUntil("rm -f", false); }

    /// `folder` lies on drive C:.
    bool PointAt(std::string folder) const
    {
        std::ranges::replace(folder, '\\', '/');
        return Remove() && RunUntil("ln -sfn " + base::QuoteArgument("../drive_c" + folder.substr(2)), true);
    }

private:
    bool Opens() const { return base::FolderExists({m_letter, ':', '\\'}); }

    /// Wine gives no handle on a host's program, so its end shows only in its effect.
    bool RunUntil(const std::string& command, bool opens) const
    {
        constexpr DWORD kPatience = 30'000;
        // Relative to drive C:, because a service's environment does not say where the prefix is.
        const std::string link = base::Format("../dosdevices/%c:", m_letter);
        StartHostProgram(command + ' ' + base::QuoteArgument(link));
        for (const ULONGLONG start = GetTickCount64(); Opens() != opens; Sleep(2)) {
            if (GetTickCount64() - start > kPatience)
                return false;
        }
        return true;
    }

    char m_letter;
};

bool CanServe(const std::string& service)
{
    try {
        return base::EqualsNoCase(service, kSystemFiles) || Lab().Command("drives.can-serve", service) == "yes";
    } catch (const std::exception&) {
        return false;
    }
}

/// The parts that a name lacks are those of the logged-in user's.
std::string Completed(std::string_view service)
{
    char user[VEV_NAME_SIZE];
    FindWorkstation()->variables[VEV_VAR_USER_NAME].Read(user, sizeof user);
    const auto userParts = base::Split(base::TextIn(user), '@');
    std::string name(service);
    if (!name.empty() && !base::EqualsNoCase(name, kSystemFiles)) {
        for (size_t part = std::ranges::count(service, '@') + 1; part < userParts.size(); ++part)
            name.append("@").append(userParts[part]);
    }
    return name;
}

VEV_STATUS Unmap(uint32_t drive)
{
    MappedDrive& mapped = SharedDrives()[drive];
    if (!*mapped.service)
        return kNotMapped;
    HostLink(drive).Remove();
    mapped = {.isProtected = mapped.isProtected};
    return VEV_OK;
}

VEV_STATUS Map(uint32_t drive, std::string_view service, std::string_view root)
{
    const std::string folder = VolumePath(service, root);
    if (!base::CreateFolders(folder) || !HostLink(drive).PointAt(folder))
        return kPathNotFound;
    MappedDrive& mapped = SharedDrives()[drive];
    base::CopyText(mapped.service, service);
    base::CopyText(mapped.root, root);
    mapped.openFiles = 0;
    return VEV_OK;
}

NTSTATUS SetMapping(VEV_RDR_REQUEST& request)
{
    auto& mapping = request.mapping;
    if (!Drives::IsLetter(mapping.drive))
        return kNtInvalidParameter;
    const std::string service = Completed(base::TextIn(mapping.path));
    // Before the lock, which the server may be waiting for.
    const bool served = service.empty() || CanServe(service);

    const WorkstationLock lock;
    if (!served)
        mapping.status = kNoSuchService;
    else if (SharedDrives()[mapping.drive].openFiles && !mapping.flag)
        mapping.status = VEV_DRIVE_HAS_OPEN_FILES;
    else
        mapping.status =
            service.empty() ? Unmap(mapping.drive) : Map(mapping.drive, service, base::OrEmpty(mapping.root));
    base::CopyText(mapping.device, base::Format(VEV_FILE_REDIRECTOR "\\%c", 'A' + mapping.drive - 1));
    return base::kNtSuccess;
}

NTSTATUS GetMapping(VEV_RDR_REQUEST& request)
{
    auto& mapping = request.mapping;
    const WorkstationLock lock;
    if (!Drives::IsLetter(mapping.drive) || !*SharedDrives()[mapping.drive].service)
        return kNtNoSuchDevice;
    const MappedDrive& mapped = SharedDrives()[mapping.drive];
    base::CopyText(mapping.path, mapped.service);
    if (mapping.root)
        base::CopyText({mapping.root, VEV_DRIVE_ROOT_SIZE}, mapped.root);
    return base::kNtSuccess;
}

NTSTATUS CountOpenFiles(VEV_RDR_REQUEST& request)
{
    const WorkstationLock lock;
    Drives& drives = SharedDrives();
    const uint32_t asked = request.openFiles.drive;
    uint16_t count = asked == VEV_ALL_DRIVES || asked == VEV_DRIVE_WITHOUT_LETTER ? drives.openFilesWithoutLetter : 0;
    for (uint32_t drive = 1; Drives::IsLetter(drive); ++drive)
        count += asked == VEV_ALL_DRIVES || asked == drive ? drives[drive].openFiles : 0;
    request.openFiles.count = count;
    return base::kNtSuccess;
}

/// The lab knows only how many there are, so it makes the names up.
NTSTATUS ListOpenFiles(VEV_RDR_REQUEST& request)
{
    const auto& list = request.openFileNames;
    if (!Drives::IsLetter(list.drive) && list.drive != VEV_DRIVE_WITHOUT_LETTER)
        return kNtInvalidParameter;
    const WorkstationLock lock;
    std::string names;
    for (int file = 1; file <= SharedDrives().OpenFiles(list.drive); ++file)
        names += base::Format("\\Reports\\Week %d.doc", file) + '\0';
    return base::CopyText({list.names, list.size}, names) ? base::kNtSuccess : kNtInvalidParameter;
}

bool* FindProtection(uint16_t kind, const std::string& name)
{
    Drives& drives = SharedDrives();
    if (kind == kDriveProtection) {
        const uint32_t drive = name[0] - 'A' + 1;
        return Drives::IsLetter(drive) ? &drives[drive].isProtected : nullptr;
    }
    const size_t port = name.starts_with("LPT") ? name[3] - '1' : SIZE_MAX;
    return port < drives.protectedPrinters.size() ? &drives.protectedPrinters[port] : nullptr;
}

NTSTATUS AccessProtection(VEV_RDR_REQUEST& request)
{
    auto& protection = request.protection;
    const WorkstationLock lock;
    bool* isProtected = FindProtection(protection.kind, base::ToUpper(base::OrEmpty(protection.name)));
    if (!isProtected)
        protection.status = kNotMapped;
    else if (protection.operation == kReadProtection)
        protection.isProtected = *isProtected;
    else
        *isProtected = protection.operation;
    return base::kNtSuccess;
}

const RedirectorRequest kSetMapping(VEV_RDR_SET_MAPPING, SetMapping);
const RedirectorRequest kGetMapping(VEV_RDR_GET_MAPPING, GetMapping);
const RedirectorRequest kOpenFiles(VEV_RDR_OPEN_FILES, CountOpenFiles);
const RedirectorRequest kOpenFileNames(VEV_RDR_OPEN_FILE_NAMES, ListOpenFiles);
const RedirectorRequest kProtection(VEV_RDR_PROTECTION, AccessProtection);

} // namespace
} // namespace lab

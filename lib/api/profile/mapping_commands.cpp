// The profile commands that map drives and printer ports.
#include "lib/api/directory/caller_text.h"
#include "lib/api/profile/run.h"
#include "orvex/convert.h"
#include "orvex/directory.h"
#include "orvex/mappings.h"
#include "orvex/print_backend.h"
#include "orvex/services.h"
#include "platform/base/late_call.h"

#include <winnetwk.h>

namespace api::profile {
namespace {

using base::Format;

bool IsWindowsPath(std::string_view path)
{
    return path.starts_with("\\\\");
}

/// Returns a Windows error. The router is loaded only now, because it in turn loads this client's provider.
DWORD ReplaceWindowsConnection(DWORD type, std::string device, std::string path)
{
    constexpr char kRouter[] = "mpr.dll";
    const base::LateCall<decltype(WNetGetConnectionA)> get(kRouter, "WNetGetConnectionA");
    const base::LateCall<decltype(WNetCancelConnectionA)> cancel(kRouter, "WNetCancelConnectionA");
    const base::LateCall<decltype(WNetAddConnection2A)> add(kRouter, "WNetAddConnection2A");
    if (!get || !cancel || !add)
        return ERROR_NO_NETWORK;
    const auto connect = [&](char* remote) {
        NETRESOURCEA resource{.dwType = type, .lpLocalName = device.data(), .lpRemoteName = remote};
        return add(&resource, nullptr, nullptr, CONNECT_UPDATE_PROFILE);
    };

    char previous[MAX_PATH];
    DWORD size = sizeof previous;
    const bool wasConnected = get(device.c_str(), previous, &size) == NO_ERROR;
    if (const DWORD error = wasConnected ? cancel(device.c_str(), FALSE) : NO_ERROR)
        return error;
    const DWORD error = connect(path.data());
    if (error && wasConnected)
        connect(previous);
    return error;
}

Result ConnectThroughWindows(Run& run, uint32_t code, const std::string& label, const std::string& device,
                             const std::string& path)
{
    const DWORD type = code == VEV_CMD_SETPRINT ? RESOURCETYPE_PRINT : RESOURCETYPE_DISK;
    if (const DWORD error = ReplaceWindowsConnection(type, device, path))
        return run.Complain(code, Text(IDS_PROFILE_WINDOWS_ERROR, error, device.c_str()), Result::Failed);
    return run.Show(code, label + device, path);
}

bool IsAvailable(const std::string& service)
{
    constexpr uint16_t kAvailable = 0x01;
    VEV_PORT port;
    Name fullName;
    VEV_SVC_STATUS status;
    return VevGetRpcPort(service.c_str(), &port, fullName.data()) == VEV_OK &&
           VevGetSvcStatus(&port, fullName.c_str(), &status) == VEV_OK && (status.state & kAvailable);
}

Name InPcCodePage(Name name)
{
    VevConvLatin1ToPcm(name.data());
    return name;
}

Result ShowDrive(Run& run, char letter, const std::string& text)
{
    return run.silent ? Result::Done : run.Show(VEV_CMD_SETDRIVE, Text(IDS_PROFILE_DRIVE) + ' ' + letter, text);
}

Result MapDrive(Run& run, const DriveArguments& arguments)
{
    const auto fail = [&](const std::string& text) { return run.Complain(VEV_CMD_SETDRIVE, text, Result::Failed); };
    const char letter = arguments.letter;
    uint32_t drive = letter - 'A' + 1;

    if (uint32_t isProtected = false; VevGetDriveMappingProtection(drive, &isProtected) == VEV_OK && isProtected)
        return fail(Format("%c: %s", letter, Text(IDS_PROFILE_IS_PROTECTED).c_str()));
    if (arguments.remove) {
        const Status status = VevDeleteDriveMapping(drive, false);
        return status ? fail(Text(IDS_PROFILE_DRIVE_NOT_UNMAPPED, status, letter))
                      : ShowDrive(run, letter, Text(IDS_PROFILE_OFF));
    }
    if (!IsAvailable(arguments.path))
        return fail(Text(IDS_PROFILE_NOT_AVAILABLE, arguments.path.c_str()));

    const auto map = [&](const char* service, const char* root) {
        return VevSetDriveMappingEx(&drive, service, root, false, VEV_MAPPING_USUAL);
    };
    char formerService[VEV_NAME_SIZE], formerRoot[VEV_DRIVE_ROOT_SIZE];
    const bool wasMapped = VevGetDriveMapping(drive, formerService, formerRoot) == VEV_OK;
    if (wasMapped)
        VevDeleteDriveMapping(drive, false);
    const Status status = map(InPcCodePage(arguments.path).c_str(), arguments.root.c_str());
    if (status && wasMapped)
        map(formerService, formerRoot);
    if (status)
        return fail(Text(IDS_PROFILE_NOT_CONNECTED, status, arguments.path.c_str()));
    if (arguments.protect)
        VevSetDriveMappingProtection(drive, true);
    return ShowDrive(run, letter,
                     (arguments.protect ? "/t " : "") + arguments.path + (arguments.root.empty() ? "" : " /ROOT:") +
                         arguments.root);
}

/// Returns the options as they are to be shown.
std::string ApplyPrintSettings(PrinterArguments arguments)
{
    const base::LateCall<decltype(PsbPsFunction)> backEnd(VEV_PSB_LIBRARY, "PsbPsFunction");
    std::string shown;
    const auto set = [&](uint32_t function, void* value, const std::string& option) {
        if (backEnd)
            backEnd(arguments.port - 1, function, value);
        shown += option;
    };
    if (!arguments.form.empty())
        set(VEV_PSB_SET_FORM, arguments.form.data(), " /form:" + arguments.form);
    if (int32_t noBanner = arguments.noBanner) {
        set(VEV_PSB_SET_NO_BANNER, &noBanner, " /nb");
    } else if (!arguments.banner.empty()) {
        set(VEV_PSB_SET_NO_BANNER, &noBanner, "");
        set(VEV_PSB_SET_BANNER, arguments.banner.data(), " /b:" + arguments.banner);
    }
    if (int32_t delay = PrinterArguments::kInfiniteDelay; arguments.noDelay || arguments.delay == delay)
        set(VEV_PSB_SET_TIMEOUT, &delay, arguments.noDelay ? " /nd" : " /d:infinite");
    else if (arguments.delay != 0)
        set(VEV_PSB_SET_TIMEOUT, &arguments.delay, Format(" /d:%d", arguments.delay));
    return shown;
}

Result MapPrinter(Run& run, const std::string& port, const PrinterArguments& arguments)
{
    const auto fail = [&](const std::string& text) { return run.Complain(VEV_CMD_SETPRINT, text, Result::Failed); };
    if (uint32_t isProtected = false;
        VevGetPrinterMappingProtection(port.c_str(), &isProtected) == VEV_OK && isProtected)
        return fail(port + ' ' + Text(IDS_PROFILE_IS_PROTECTED));
    if (!arguments.on) {
        const Status status = VevDeletePrinterMapping(port.c_str());
        return status ? fail(Text(IDS_PROFILE_PORT_NOT_UNMAPPED, status, port.c_str()))
                      : run.Show(VEV_CMD_SETPRINT, port, Text(IDS_PROFILE_OFF));
    }
    if (!IsAvailable(arguments.queue))
        return fail(Text(IDS_PROFILE_NOT_AVAILABLE, arguments.queue.c_str()));

    // This replaces a mapping, which stays when it fails.
    if (const Status status = VevSetPrinterMapping(port.c_str(), arguments.queue.c_str()))
        return fail(Text(IDS_PROFILE_NOT_CONNECTED, status, arguments.queue.c_str()));
    return run.Show(VEV_CMD_SETPRINT, port, arguments.queue + ApplyPrintSettings(arguments));
}

} // namespace

Result SetDrive(Run& run, const std::string& text)
{
    const auto arguments = ParseDriveArguments(text);
    if (run.skipMode && !(arguments && arguments->evenInSkipMode))
        return Result::Skipped;
    if (!arguments)
        return run.Complain(VEV_CMD_SETDRIVE, Text(IDS_PROFILE_INVALID_FORMAT));
    if (IsWindowsPath(arguments->path)) {
        return ConnectThroughWindows(run, VEV_CMD_SETDRIVE, Text(IDS_PROFILE_DRIVE) + ' ', {arguments->letter, ':'},
                                     arguments->path);
    }
    return MapDrive(run, *arguments);
}

Result SetPrinter(Run& run, const std::string& text)
{
    constexpr int kLastPort = 9;
    const auto arguments = ParsePrinterArguments(text);
    if (!arguments)
        return run.Complain(VEV_CMD_SETPRINT, Text(IDS_PROFILE_INVALID_FORMAT));
    if (arguments->port < 1 || arguments->port > kLastPort)
        return run.Complain(VEV_CMD_SETPRINT, Text(IDS_PROFILE_INVALID_PORT, arguments->port));
    const std::string port = Text(IDS_PROFILE_PORT_NAME, arguments->port);
    if (IsWindowsPath(arguments->queue))
        return ConnectThroughWindows(run, VEV_CMD_SETPRINT, "\t", port, arguments->queue);
    return MapPrinter(run, port, *arguments);
}

Result SetBatchPrinter(Run& run, const std::string& text)
{
    const auto arguments = ParsePrinterArguments(text);
    if (!arguments || arguments->queue.empty())
        return run.Complain(VEV_CMD_OPRINT, Text(IDS_PROFILE_INVALID_FORMAT));
    const std::string options = arguments->noBanner         ? " /nb"
                                : arguments->banner.empty() ? ""
                                                            : " /b:" + arguments->banner;
    if (const base::LateCall<decltype(PsbSetEnv)> set{VEV_PSB_LIBRARY, "PsbSetEnv"}) {
        set(VEV_PSB_ENV_DESTINATION, arguments->queue.c_str());
        if (!options.empty())
            set(VEV_PSB_ENV_BANNER, arguments->noBanner ? "" : arguments->banner.c_str());
    }
    return run.Show(VEV_CMD_OPRINT, "OPrint", options + ' ' + arguments->queue);
}

} // namespace api::profile

#include "setup/update/program/thunk_libraries.h"

#include "orvex/devices.h"
#include "platform/base/files.h"
#include "platform/base/scope_exit.h"
#include "platform/base/virtual_device.h"
#include "setup/update/folders.h"
#include "setup/update/program/texts.h"

namespace update {
namespace {

using base::JoinPath;

constexpr char kOldClient32[] = "OLDREVRM32.DLL";
constexpr char kNewClient32[] = "REVTHUNK32.DLL";
constexpr char kNewClient16[] = "REVTHUNK16.DLL";

/// The redirector wants to know while the old client's libraries load. It has nothing to answer.
constexpr DWORD kLoadBegins = 192, kLoadEnds = 193;

void TellRedirector(DWORD code)
{
    if (const auto device = base::OpenVirtualDevice(VEV_REDIRECTOR_95))
        base::ControlVirtualDevice(device.Get(), code, nullptr, 0, /*answered*/ false);
}

base::Library Load(const std::string& folder, const char* name)
{
    const std::string path = JoinPath(folder, name);
    base::Library library(LoadLibraryA(path.c_str()));
    if (!library)
        throw Failure{base::Format("LoadLibrary(%s) %s.", path.c_str(), Text(IDS_FAILED).c_str())};
    return library;
}

struct Binder {
    HMODULE library;
    const char* libraryName;

    template <typename Function>
    void operator()(Function*& function, const char* name) const
    {
        function = base::FindExport<Function>(library, name);
        if (!function)
            throw Failure{Text(IDS_FUNCTIONS_MISSING, libraryName)};
    }
};

void Fetch(const std::string& folder, const char* name)
{
    const std::string copy = JoinPath(ClientFolder(), name);
    if (!CopyFileA(JoinPath(folder, name).c_str(), copy.c_str(), FALSE)) {
        const DWORD error = GetLastError();
        const bool isInUse = error == ERROR_ACCESS_DENIED || error == ERROR_SHARING_VIOLATION;
        throw Failure{Text(isInUse ? IDS_FILE_IN_USE : IDS_FILE_MISSING, name)};
    }
    // A copy that stayed read-only could be neither deleted nor replaced by the next update.
    SetFileAttributesA(copy.c_str(), FILE_ATTRIBUTE_ARCHIVE);
}

} // namespace

OldClientLibrary::OldClientLibrary()
{
    TellRedirector(kLoadBegins);
    const base::ScopeExit tellEnd([] { TellRedirector(kLoadEnds); });
    m_library = Load(base::SystemFolder(), kOldClient32);

    const Binder bind{m_library.Get(), kOldClient32};
    bind(getOldFileList, "GetOldFileList32Call");
    bind(regToIni, "RegToIni32Call");
    bind(removeOldClient, "RemoveOldClient32Call");
}

NewClientLibrary::NewClientLibrary(const std::string& source)
{
    for (const char* name : {kNewClient16, kNewClient32})
        Fetch(JoinPath(source, "WINDOWS"), name);
    for (const char* name : {kResourceLibrary, "REVUPRES16.DLL"})
        Fetch(JoinPath(source, "WINDOWS\\MESSAGES"), name);
    m_library = Load(ClientFolder(), kNewClient32);

    const Binder bind{m_library.Get(), kNewClient32};
    bind(createConnection, "CreateConnection");
    bind(copyOrvexFiles, "CopyOrvexFiles32Call");
    bind(compareFileList, "CompareFileList32Call");
    bind(installNewClient, "InstallNewClient32Call");
    bind(copyFilesFromTmpToDest, "CopyFilesFromTmpToDest32Call");
    bind(deleteFiles, "DeleteFiles32Call");
    bind(iniToReg, "IniToReg32Call");
    bind(cleanUp, "CleanUp32Call");
}

NewClientLibrary::Copies::~Copies()
{
    for (const char* name : {kNewClient16, kNewClient32})
        DeleteFileA(JoinPath(ClientFolder(), name).c_str());
}

} // namespace update

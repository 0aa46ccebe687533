#include "setup/update/thunks/flat_thunk.h"

#include "platform/base/files.h"
#include "platform/base/strings.h"
#include "platform/base/system_call.h"
#include "setup/update/folders.h"
#include "setup/update/resources/resource_ids.h"

namespace update {
namespace {

constexpr char kKernelLibrary[] = "kernel32.dll";

} // namespace

void FlatThunk::LoadResources(const std::string& folder, const char* failure)
{
    const std::string path = base::JoinPath(folder, kResourceLibrary);
    m_resources = LoadLibraryA(path.c_str());
    if (m_resources)
        return;
    MessageBoxA(nullptr, base::Format(failure, path.c_str()).c_str(), "Error", MB_ICONERROR | MB_TOPMOST);
    ExitProcess(1);
}

bool FlatThunk::Connect(std::string library16, std::string library32)
{
    m_library16 = std::move(library16);
    m_library32 = std::move(library32);
    m_isConnected = Notify(DLL_PROCESS_ATTACH);
    if (!m_isConnected) {
        const std::string text =
            base::Format("%s: thk_ThunkConnect32() %s.", m_tag, base::LoadText(m_resources, IDS_FAILED).c_str());
        MessageBoxA(nullptr, text.c_str(), base::LoadText(m_resources, IDS_CAPTION).c_str(),
                    MB_ICONWARNING | MB_TOPMOST);
        FreeResources();
    }
    return m_isConnected;
}

void FlatThunk::Detach()
{
    if (std::exchange(m_isConnected, false))
        Notify(DLL_PROCESS_DETACH);
    FreeResources();
}

FileList FlatThunk::Flatten(SegmentedPointer list)
{
    static const auto map = base::BindSystemCall<FileList WINAPI(SegmentedPointer)>(kKernelLibrary, "MapSL");
    return list == SegmentedPointer{} ? nullptr : Call(map, list);
}

bool FlatThunk::Notify(DWORD reason)
{
    using ThunkConnect = BOOL WINAPI(ThunkData*, const char*, const char*, const char*, HMODULE, DWORD);
    static const auto connect = base::BindSystemCall<ThunkConnect>(kKernelLibrary, "ThunkConnect32");
    return Call(connect, &m_data, "thk_ThunkData16", m_library16.c_str(), m_library32.c_str(), base::ThisModule(),
                reason);
}

void FlatThunk::FreeResources()
{
    if (m_resources)
        FreeLibrary(std::exchange(m_resources, nullptr));
}

} // namespace update

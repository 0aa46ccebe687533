#include "setup/update/program/texts.h"

#include "platform/base/files.h"
#include "platform/base/library.h"
#include "setup/update/folders.h"

namespace update {
namespace {

base::Library g_resources;

} // namespace

bool LoadResources()
{
    const std::string path = base::JoinPath(base::SystemFolder(), kResourceLibrary);
    g_resources.Reset(LoadLibraryA(path.c_str()));
    if (!g_resources)
        MessageBoxA(nullptr, base::Format("REVUPDATE: Failed to load %s.", path.c_str()).c_str(), "Error",
                    MB_ICONERROR);
    return static_cast<bool>(g_resources);
}

HMODULE Resources()
{
    return g_resources.Get();
}

std::string Text(UINT id)
{
    return base::LoadText(Resources(), id);
}

std::string FailureOfCall(const char* call, DWORD error)
{
    return base::Format("%s %s, %s%ld.", call, Text(IDS_FAILED).c_str(), Text(IDS_ERROR_IS).c_str(), error);
}

void ShowError(const std::string& text, HWND owner)
{
    MessageBoxA(owner, text.c_str(), Text(IDS_CAPTION).c_str(), MB_ICONERROR | MB_TOPMOST | MB_SETFOREGROUND);
}

} // namespace update

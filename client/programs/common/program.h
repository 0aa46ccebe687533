// The frame of a program that users run: its resource library, its icon and its end.
#pragma once

#include <windows.h>

#include <string>

namespace programs {

/// The usual exit code when the resource library cannot be loaded, or memory has run out.
constexpr int kNoResources = 4;

/// The whole of WinMain: runs `body` with the resource library loaded, then lets go of the network.
int RunProgram(const char* resourceLibrary, int (*body)(), int noResources = kNoResources);

HMODULE Resources();
std::string Text(UINT id);

/// Gives a window the program's icon, for its caption and the task list.
void SetProgramIcon(HWND window);

} // namespace programs

// What messages keeps in the client's INI file, and what its switches set.
#pragma once

#include <windows.h>

#include <optional>
#include <string_view>

namespace messages {

bool ReadLocalSound();
void WriteLocalSound(bool on);

/// The window's place; nothing when none is stored that lies on a screen.
std::optional<RECT> ReadPosition();
void WritePosition(const RECT& window);

void ApplySwitches(std::string_view commandLine);

} // namespace messages

// What the shell's data object says about the selected items.
#pragma once

#include <objidl.h>

#include <optional>
#include <string>

namespace shell {

constexpr char kNetResourceFormat[] = "Net Resource";

/// The start of a block in that format. The names are offsets from the start of the block, or 0.
struct NetResourceBlock {
    DWORD count;
    DWORD scope;
    DWORD type;
    DWORD displayType;
    DWORD usage;
    DWORD localName;
    DWORD remoteName;
    DWORD comment;
    DWORD provider;
};

struct NetResource {
    DWORD displayType;
    std::string remoteName;
    std::string provider;
};

/// The first of the selected network entries; nothing when there is none, or its block is faulty.
std::optional<NetResource> SelectedNetResource(IDataObject& data);

/// The path, when exactly one file is selected and the ANSI calls can name it; else empty.
std::string SelectedFile(IDataObject& data);

} // namespace shell

#include "platform/base/protected_text.h"

#include "platform/base/library.h"
#include "platform/base/memory.h"
#include "platform/base/strings.h"

#include <wincrypt.h>

namespace base {
namespace {

using LocalMemory = Handle<HLOCAL, LocalFree>;

/// On demand: few runs have a stored secret, and not every Windows 95 has the library.
Library LoadCryptography()
{
    return Library(LoadLibraryA("crypt32.dll"));
}

DATA_BLOB BlobOf(std::string_view bytes)
{
    return {static_cast<DWORD>(bytes.size()), reinterpret_cast<BYTE*>(const_cast<char*>(bytes.data()))};
}

/// Empty unless all of it is hexadecimal.
std::string BytesOf(std::string_view digits)
{
    std::string bytes;
    for (; digits.size() >= 2; digits.remove_prefix(2)) {
        const auto byte = ParseUnsigned(digits.substr(0, 2), 16);
        if (!byte)
            return {};
        bytes += static_cast<char>(*byte);
    }
    return digits.empty() ? bytes : std::string();
}

} // namespace

std::string ProtectText(std::string_view secret, Protection scope)
{
    const Library library = LoadCryptography();
    const auto protect = FindExport<decltype(CryptProtectData)>(library.Get(), "CryptProtectData");
    const DWORD flags = CRYPTPROTECT_UI_FORBIDDEN | (scope == Protection::Machine ? CRYPTPROTECT_LOCAL_MACHINE : 0);
    DATA_BLOB clear = BlobOf(secret);
    DATA_BLOB sealed{};
    if (!protect || !protect(&clear, L"", nullptr, nullptr, nullptr, flags, &sealed))
        return {};
    const LocalMemory owner(sealed.pbData);
    std::string digits;
    for (const BYTE byte : std::span(sealed.pbData, sealed.cbData))
        digits += Format("%02X", byte);
    return digits;
}

bool RevealText(std::string_view stored, std::span<char> secret)
{
    CopyText(secret, "");
    const std::string bytes = BytesOf(stored);
    if (bytes.empty())
        return false;
    const Library library = LoadCryptography();
    const auto unprotect = FindExport<decltype(CryptUnprotectData)>(library.Get(), "CryptUnprotectData");
    DATA_BLOB sealed = BlobOf(bytes);
    DATA_BLOB clear{};
    if (!unprotect || !unprotect(&sealed, nullptr, nullptr, nullptr, nullptr, CRYPTPROTECT_UI_FORBIDDEN, &clear))
        return false;
    const LocalMemory owner(clear.pbData);
    const WipeOnExit wipe(clear.pbData, clear.cbData);
    const std::string_view text = TextIn({reinterpret_cast<const char*>(clear.pbData), clear.cbData});
    return text.size() < secret.size() && CopyText(secret, text);
}

} // namespace base

#include "client/providers/network/logon/stored_value_95.h"

#include "client/providers/network/library.h"
#include "client/shared/login_state.h"
#include "orvex/login.h"
#include "platform/base/files.h"

namespace provider {
namespace {

constexpr uint32_t kPieceSize = 1024;

} // namespace

std::optional<std::string> StoredValue::Read() const
{
    uint32_t type = 0;
    uint32_t size = 0;
    uint32_t elements = 0;
    if (const VEV_STATUS status =
            VevGetSDvAttrInfo(session.Get(), object.c_str(), objectClass, &id, &type, &size, &elements))
        return status == VEV_ATTR_NOT_FOUND ? std::optional(std::string()) : std::nullopt;
    if (type == VEV_ATTR_INTEGER)
        return std::nullopt;

    std::string value;
    for (uint32_t offset = 0; value.size() < size;) {
        char piece[kPieceSize];
        uint32_t count = std::min<uint32_t>(kPieceSize, size - value.size());
        uint32_t flags = 0;
        if (VevGetSDvAttr(session.Get(), object.c_str(), objectClass, &id, &type, &offset, &count, piece, &flags) ||
            count == 0 || count > kPieceSize)
            return std::nullopt;
        value.append(piece, count);
    }
    return value;
}

bool StoredValue::Write(std::string_view header, std::string_view content) const
{
    uint32_t offset = 0;
    const auto write = [&](std::string_view piece, uint32_t flags) {
        return VevSetSDvAttr(session.Get(), object.c_str(), objectClass, &id, VEV_ATTR_BINARY, &offset, piece.size(),
                             piece.data(), &flags) == VEV_OK;
    };
    bool written = write(header, VEV_ATTR_REPLACE);
    for (size_t done = 0; written && done < content.size(); done += kPieceSize)
        written = write(content.substr(done, kPieceSize), 0);
    return written;
}

VEV_STATUS StoredValue::Delete() const
{
    return VevDeleteSDvAttr(session.Get(), object.c_str(), objectClass, &id);
}

std::optional<std::string> ProfileEntry(const char* keyword)
{
    char value[VEV_PROFILE_VALUE_SIZE] = "";
    char remark[VEV_PROFILE_TEXT_SIZE];
    if (VevGetDvProfileEntry(client::LoggedInUser().c_str(), keyword, value, remark) != VEV_OK)
        return std::nullopt;
    return value;
}

std::string WindowsPath(const char* relative)
{
    char windows[MAX_PATH] = "";
    GetWindowsDirectoryA(windows, sizeof windows);
    return base::JoinPath(windows, relative);
}

} // namespace provider

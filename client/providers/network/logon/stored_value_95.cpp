#include "client/providers/network/logon/stored_value_95.h"

#include "client/shared/login_state.h"
#include "lib/wire/outcome.h"
#include "orvex/login.h"
#include "platform/base/files.h"

#include <windows.h>

#include <algorithm>

namespace provider {
namespace {

constexpr uint32_t kPieceSize = 1024;

} // namespace

VEV_STATUS StoredValue::Read(std::string& value) const
{
    value.clear();
    uint32_t type = 0;
    uint32_t size = 0;
    uint32_t elements = 0;
    if (const VEV_STATUS status =
            VevGetSDvAttrInfo(session.Get(), object.c_str(), objectClass, &id, &type, &size, &elements))
        return status == VEV_ATTR_NOT_FOUND ? VEV_OK : status;
    if (type == VEV_ATTR_INTEGER)
        return VEV_ATTR_WRONG_TYPE;

    for (uint32_t offset = 0; value.size() < size;) {
        char piece[kPieceSize];
        uint32_t count = std::min<uint32_t>(kPieceSize, size - value.size());
        uint32_t flags = 0;
        if (const VEV_STATUS status =
                VevGetSDvAttr(session.Get(), object.c_str(), objectClass, &id, &type, &offset, &count, piece, &flags))
            return status;
        if (count == 0 || count > kPieceSize)
            return VEV_BAD_MESSAGE;
        value.append(piece, count);
    }
    return VEV_OK;
}

VEV_STATUS StoredValue::Write(std::string value) const
{
    const auto write = [&](uint32_t offset, std::string_view piece, uint32_t flags) {
        return VevSetSDvAttr(session.Get(), object.c_str(), objectClass, &id, VEV_ATTR_BINARY, &offset, piece.size(),
                             piece.data(), &flags);
    };
    const char first = value.at(0);
    if (value.size() > kPieceSize)
        value[0] = '\0';
    VEV_STATUS status = VEV_OK;
    size_t done = 0;
    for (; !status && done < value.size(); done += kPieceSize)
        status = write(done, std::string_view(value).substr(done, kPieceSize), VEV_ATTR_TRUNCATE);
    if (!status && value[0] != first)
        status = write(0, {&first, 1}, 0);
    return status && done > kPieceSize ? VEV_DV_VALUE_CUT : status;
}

bool StoredValue::Delete() const
{
    const VEV_STATUS status = VevDeleteSDvAttr(session.Get(), object.c_str(), objectClass, &id);
    return status == VEV_OK || status == VEV_ATTR_NOT_FOUND;
}

VEV_STATUS ReadProfileEntry(const char* keyword, std::optional<std::string>& text)
{
    char value[VEV_PROFILE_VALUE_SIZE] = "";
    char remark[VEV_PROFILE_TEXT_SIZE];
    const VEV_STATUS status = VevGetDvProfileEntry(client::LoggedInUser().c_str(), keyword, value, remark);
    text = status ? std::nullopt : std::optional<std::string>(value);
    return wire::IsOutage(status) ? status : VEV_OK;
}

std::string WindowsPath(const char* relative)
{
    char windows[MAX_PATH] = "";
    GetWindowsDirectoryA(windows, sizeof windows);
    return base::JoinPath(windows, relative);
}

} // namespace provider

#include "automation/client/user_driver.h"

namespace dirvale {
namespace {

constexpr int kEntryCapacity = 255;

} // namespace

std::optional<std::string> CDirvaleUserDriver::ReadProfileData(int16_t& position, int capacity)
{
    appfw::CBstrBuffer buffer(capacity);
    int16_t length = 0;
    if (!Call("ReadProfileData", &length, &position, buffer))
        return std::nullopt;
    return buffer.Bytes(length);
}

bool CDirvaleUserDriver::WriteProfileData(int16_t& position, std::string_view text)
{
    int16_t length = std::min<size_t>(text.size(), INT16_MAX);
    return Call("WriteProfileData", &length, &position, text);
}

std::optional<ProfileEntry> CDirvaleUserDriver::GetProfileEntry(std::string_view entry, bool flag, int16_t first,
                                                                int16_t second)
{
    ProfileEntry found;
    const bool read = Call("GetProfileEntry", entry, flag, first, second, appfw::OutText(found.value, kEntryCapacity),
                           OutName(found.text));
    return ValueIf(read, found);
}

} // namespace dirvale

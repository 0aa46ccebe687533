#include "lib/nsm/answer.h"

#include <algorithm>

namespace nsm {

Answer::Answer(void* buffer, uint16_t size, uint16_t& needed)
    : m_buffer(static_cast<uint8_t*>(buffer)), m_size(buffer ? size : 0), m_needed(needed)
{
}

Status Answer::Need(size_t size) const
{
    m_needed = static_cast<uint16_t>(std::min<size_t>(size, UINT16_MAX));
    return Holds(size) ? VEV_OK : VEV_NSM_BUFFER_TOO_SMALL;
}

void Answer::WriteBytes(size_t offset, const void* bytes, size_t size) const
{
    if (Holds(offset + size))
        std::copy_n(static_cast<const uint8_t*>(bytes), size, m_buffer + offset);
}

void Answer::WriteText(size_t offset, std::string_view text) const
{
    if (!Holds(offset + text.size() + 1))
        return;
    WriteBytes(offset, text.data(), text.size());
    Write(offset + text.size(), '\0');
}

VEV_NSM_LIST Answer::ListHead(size_t count, size_t offset) const
{
    return {static_cast<uint16_t>(count), At(offset + sizeof(VEV_NSM_LIST))};
}

} // namespace nsm

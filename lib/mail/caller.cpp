#include "lib/mail/caller.h"

#include "orvex/convert.h"
#include "orvex/mail.h"

#include <atomic>

namespace mail {
namespace {

std::atomic<bool> callerUsesLatin1 = true;

std::string Converted(std::string_view text, void(WINAPI* convert)(char*))
{
    std::string converted(text);
    convert(converted.data());
    return converted;
}

} // namespace

std::string ToService(std::string_view text)
{
    return callerUsesLatin1 ? Converted(text, VevConvLatin1ToPcm) : std::string(text);
}

std::string ToCaller(std::string_view text)
{
    return callerUsesLatin1 ? Converted(text, VevConvPcmToLatin1) : std::string(text);
}

std::string ToUpperAscii(std::string_view name)
{
    return Converted(name, VevConvLatin1ToUpAscii);
}

std::string_view BytesAt(const void* data, size_t size)
{
    return data ? std::string_view(static_cast<const char*>(data), size) : "";
}

void GiveText(char* buffer, size_t size, std::string_view text)
{
    if (buffer)
        base::CopyText({buffer, size}, text);
}

void GivePiece(void* buffer, int16_t* length, std::string_view piece)
{
    if (buffer)
        piece.copy(static_cast<char*>(buffer), piece.size());
    Give(length, piece.size());
}

} // namespace mail

int WINAPI VevSetMailIntl(int16_t latin1)
{
    return mail::callerUsesLatin1 = latin1 != 0;
}

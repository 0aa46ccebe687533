// The help files and international prefixes that servers keep.

#include "lib/api/servers/server_service.h"
#include "orvex/rpc.h"
#include "orvex/texts.h"

namespace api {
namespace {

constexpr rpc::Procedure kHelpFile{kServerService, 40, 900_ticks};
constexpr rpc::Procedure kHelpString{kServerService, 41, 900_ticks};
constexpr rpc::Procedure kIntlPrefixes{kServerService, 42, 900_ticks};

using Language = base::FixedString<4>;

/// What every request here starts from.
struct HelpSource {
    VEV_PORT port;
    base::FixedString<16> name;

    Status Choose(const VEV_DV_SESS* session, VEV_PORT* givenPort, const char* givenName)
    {
        if (const Status status = GivenOrAnyService(VEV_SERVICE_SERVER, givenPort, port))
            return status;
        return TakeText(session, Conversion::ToAscii, givenName, name, VEV_HELP_NAME_TOO_LONG);
    }
};

/// A length and that many bytes, without the pad byte of a counted string.
struct HelpText {
    base::FixedString<VEV_HELP_TEXT_SIZE> text;

    void ReadFrom(wire::Reader& reader)
    {
        const auto length = reader.Read<uint16_t>();
        if (length >= VEV_HELP_TEXT_SIZE)
            return reader.Fail();
        reader(wire::Raw(text.data(), length));
    }
};

/// Hands over the result of a request: the text, as much as fits, or an empty one after a failure.
Status GiveHelp(const VEV_DV_SESS* session, Status status, HelpText& help, char* text, uint16_t* size)
{
    if (status) {
        if (text && size)
            base::CopyText({text, *size}, "");
        return status;
    }
    Convert(session, Conversion::FromLatin1, help.text.data());
    return GiveText(help.text, text, size, VEV_OK);
}

} // namespace
} // namespace api

using namespace api;

VEV_STATUS WINAPI VevGetHelpFile(const VEV_DV_SESS* session, VEV_PORT* port, const char* name, const char* language,
                                 char* text, uint16_t* size, uint16_t* cursor)
{
    HelpSource source;
    if (const Status status = source.Choose(session, port, name))
        return status;
    Language code;
    if (const Status status = TakeText(session, Conversion::ToAscii, language, code, VEV_LANGUAGE_TOO_LONG))
        return status;

    HelpText help;
    uint16_t position = cursor ? *cursor : 0;
    const Status status =
        rpc::Call(source.port, kHelpFile, rpc::In(source.name, code, position), rpc::Out(help, position));
    if (status == VEV_OK && text)
        GiveValue(position, cursor);
    return GiveHelp(session, status, help, text, size);
}

VEV_STATUS WINAPI VevGetHelpString(const VEV_DV_SESS* session, VEV_PORT* port, const char* name, uint16_t id,
                                   char* text, uint16_t* size)
{
    HelpSource source;
    if (const Status status = source.Choose(session, port, name))
        return status;
    HelpText help;
    const Status status = rpc::Call(source.port, kHelpString, rpc::In(source.name, id), rpc::Out(help));
    return GiveHelp(session, status, help, text, size);
}

VEV_STATUS WINAPI VevGetIntlPrefixes(const VEV_DV_SESS* session, VEV_PORT* port, const char* name,
                                     VEV_INTL_PREFIXES* prefixes)
{
    if (!prefixes)
        return VEV_BAD_ARGUMENT;
    HelpSource source;
    if (const Status status = source.Choose(session, port, name))
        return status;
    return rpc::Call(source.port, kIntlPrefixes, rpc::In(source.name),
                     rpc::Out(wire::CountedArray(prefixes->count, prefixes->prefixes)));
}

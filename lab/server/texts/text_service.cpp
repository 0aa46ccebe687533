// The servers' texts: of statuses, of help files, and the international prefixes.

#include "lab/server/network.h"
#include "orvex/rpc.h"
#include "orvex/texts.h"

namespace lab {
namespace {

constexpr uint16_t kTextInterface = 9001;
constexpr uint16_t kErrorText = 255;

// Of the server service
constexpr uint16_t kHelpFile = 40;
constexpr uint16_t kHelpString = 41;
constexpr uint16_t kPrefixes = 42;
constexpr uint16_t kTranslatedErrorText = 200;
/// Under which the automation server asks for that text as a last resort.
constexpr uint16_t kAgentInterface = 0;

class TextService {
public:
    explicit TextService(Network& network) : m_texts(network.Section("texts"))
    {
        const auto serve = [&](uint16_t procedure, void (TextService::*handler)(Call&) const) {
            network.Serve(VEV_SERVICE_SERVER, VEV_SERVICE_SERVER, procedure, std::bind_front(handler, this));
        };
        serve(kTranslatedErrorText, &TextService::SendTranslatedText);
        serve(kHelpFile, &TextService::SendHelpPiece);
        serve(kHelpString, &TextService::SendHelpString);
        serve(kPrefixes, &TextService::SendPrefixes);
        network.Serve(VEV_SERVICE_SERVER, kAgentInterface, kTranslatedErrorText,
                      std::bind_front(&TextService::SendTranslatedText, this));
        network.Serve(kAnyPort, kTextInterface, kErrorText, [this](Call& call) { call.out.Text(StatusText(call)); });
    }

private:
    static Config Known(Config value)
    {
        if (!value)
            Fail(VEV_TEXT_UNKNOWN_CODE);
        return value;
    }

    void RequireOwnLanguage(Call& call) const
    {
        if (call.in.Text() != m_texts["language"].Text())
            Fail(VEV_TEXT_NOT_TRANSLATED);
    }

    std::string StatusText(Call& call) const
    {
        return Known(m_texts["statuses"][std::to_string(call.in.U16())]).Text();
    }

    void SendTranslatedText(Call& call) const
    {
        call.out.Text(StatusText(call));
        RequireOwnLanguage(call);
    }

    /// A help file's pieces are its strings; the cursor after the last is 0.
    void SendHelpPiece(Call& call) const
    {
        const auto pieces = Known(m_texts["help"][call.in.Text()]).Texts();
        RequireOwnLanguage(call);
        const uint16_t cursor = call.in.U16();
        SendPiece(call, pieces, cursor);
        call.out.U16((cursor + 1) % pieces.size());
    }

    void SendHelpString(Call& call) const
    {
        const auto pieces = Known(m_texts["help"][call.in.Text()]).Texts();
        SendPiece(call, pieces, call.in.U16());
    }

    static void SendPiece(Call& call, const std::vector<std::string>& pieces, size_t index)
    {
        if (index >= pieces.size())
            Fail(VEV_TEXT_UNKNOWN_CODE);
        call.out.U16(pieces[index].size()).Raw(pieces[index]);
    }

    void SendPrefixes(Call& call) const
    {
        const auto prefixes = Known(m_texts["prefixes"][call.in.Text()]).Texts();
        call.out.U16(prefixes.size());
        for (const std::string& prefix : prefixes)
            call.out.Text(prefix);
    }

    Config m_texts;
};

const ServiceRegistration<TextService> kRegistration;

} // namespace
} // namespace lab

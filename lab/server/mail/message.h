// A stored message. Its texts are in the PC code page.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

namespace lab::mail {

constexpr char kFromField[] = "-6S0000";
constexpr char kSubjectField[] = "+8S0001";
constexpr char kCertifyField[] = "+0S0004";
constexpr char kPriorityField[] = "+0S0006";
constexpr char kModeField[] = "+0S0007";
constexpr char kStateField[] = "-0S000E";
constexpr char kPartsField[] = "$!M0010";
constexpr char kDateField[] = "$8S0103";
constexpr char kOriginatorField[] = "-6S0203";
constexpr char kTimeField[] = "+BS0204";
constexpr char kFirstStampField[] = "+BS0206";
constexpr char kSecondStampField[] = "+BS020E";

enum RecipientKind {
    kTo,
    kCc,
    kBcc,
};
constexpr RecipientKind kRecipientKinds[] = {kTo, kCc, kBcc};

/// The suffix of the message's id that names its text: none.
constexpr char kTextPart = '\0';

struct FieldValue {
    uint16_t type = 0;
    /// As the client encoded it.
    std::string encoded;
};

struct Message {
    std::string id;
    bool unread = false;
    /// By code, then by index from 1.
    std::map<std::string, std::map<uint16_t, FieldValue>> fields;
    /// By suffix.
    std::map<char, std::string> parts;
    /// The 24 texts, if that is how the envelope was stored.
    std::vector<std::string> legacyTexts;
    /// Of a legacy envelope that is on its way in.
    std::string incoming;
    /// Of a forward that is being prepared: the pieces of its comments, and its recipient lists.
    std::vector<std::string> comments;
    std::vector<std::string> forwardLists;
    /// In a notice of non-delivery: what could not be delivered.
    std::shared_ptr<const Message> returned;

    /// The field's first value; empty when there is none.
    std::string Value(const std::string& code) const;
    /// The same without the terminator.
    std::string Text(const std::string& code) const { return Value(code).c_str(); }
    void SetValue(const std::string& code, std::string encoded);
    void SetText(const std::string& code, const std::string& text) { SetValue(code, text + '\0'); }

    /// From the list of recipient values, or else from the comma-separated text.
    std::vector<std::string> Recipients(RecipientKind kind) const;
    /// In both of those forms.
    void SetRecipients(RecipientKind kind, const std::string& text);

    uint32_t Size() const;
};

/// Splits at the commas outside quotes and brackets.
std::vector<std::string> SplitRecipients(const std::string& text);

/// Refuses the call unless the text is all hexadecimal digits.
uint32_t ParseHex(std::string_view digits);

/// Puts piece number `position` in its place, so that a request that is repeated does no harm.
void PutPiece(std::string& whole, uint16_t position, size_t pieceSize, const std::string& piece);

} // namespace lab::mail

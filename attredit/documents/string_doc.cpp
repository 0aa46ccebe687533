/*
 * Turns a value of another type into text with a closing zero, and keeps one of the document's own
 * type byte for byte, including anything after its first zero.
 */
#include "attredit/documents/string_doc.h"

#include "attredit/resources/resource.h"
#include "attredit/values/integer_text.h"

namespace attredit {
namespace {

std::string AsText(StoredValue value)
{
    constexpr uint8_t kFirstShown = 26;
    constexpr uint8_t kLastShown = 127;
    switch (value.type) {
    case kBoolean:
        return "TRUE";
    case kInteger:
        return FormatIntegers(IntegersOfBytes(value.bytes), "\n\r");
    case kRaw:
        // Bytes from 26 to 127 stay, so 10, 65, 200 becomes ~A~.
        std::ranges::replace_if(
            value.bytes, [](uint8_t byte) { return byte < kFirstShown || byte > kLastShown; }, '~');
        return value.bytes;
    default:
        return value.bytes.c_str();
    }
}

} // namespace

std::string CAttributeStringDoc::Convert(const std::optional<StoredValue>& stored) const
{
    if (stored && stored->type == OpenType())
        return stored->bytes;
    return (stored ? AsText(*stored) : "") + '\0';
}

appfw::FileChoice CAttributeStringDoc::GetFileFilter() const
{
    return FilesOf({IDS_TEXT_FILES, IDS_ASN1_FILES}, "Txt");
}

std::string CAttributeStringDoc::ContentForFile(const std::string&)
{
    const auto stored = ReadValue(Object(), Key());
    // Show would overwrite unsaved edits, so a modified document exports the stored value without
    // displaying it.
    if (!IsModified())
        Show(stored);
    return stored ? stored->bytes : "";
}

} // namespace attredit

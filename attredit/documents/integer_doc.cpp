/*
 * Keeps the value as the bytes of a list of integers and converts to that form from stored values
 * and from files. Text from either source goes through BytesOfText, so a number that is too large
 * stops both a load and an import with a DirectoryError.
 */
#include "attredit/documents/integer_doc.h"

#include "attredit/resources/resource.h"
#include "platform/appfw/message_box.h"

namespace attredit {
namespace {

std::string BytesOfText(std::string_view text)
{
    const auto values = FindIntegers(text);
    if (!values)
        throw DirectoryError(0, appfw::LoadText(IDS_NUMBER_TOO_LARGE));
    return BytesOfIntegers(*values);
}

} // namespace

std::string CAttributeIntegerDoc::Convert(const std::optional<StoredValue>& stored) const
{
    // A missing attribute takes the Boolean path and becomes the single integer 0, while a Boolean
    // that is present becomes 1. The other cases can therefore rely on stored.
    switch (stored ? stored->type : kBoolean) {
    case kBoolean:
        return BytesOfIntegers(Integers{stored.has_value()});
    case kString:
        return BytesOfText(stored->bytes);
    case kInteger:
        return stored->bytes;
    default:
        RefuseConversion(stored->type);
    }
}

appfw::FileChoice CAttributeIntegerDoc::GetFileFilter() const
{
    return FilesOf({IDS_TEXT_FILES, IDS_CSV_FILES}, "Txt");
}

std::optional<std::string> CAttributeIntegerDoc::BytesOfFile(std::string content) const
{
    // OK goes on to the next such character, and anything else gives up the import.
    for (const char c : content) {
        // The wrong file can hold thousands of these, so there has to be a way out.
        if (!BelongsInIntegerFile(c) &&
            appfw::ShowMessage(appfw::SubstituteText(IDS_UNEXPECTED_CHARACTER, std::string(1, c)), MB_OKCANCEL) != IDOK)
            return std::nullopt;
    }
    const std::string bytes = BytesOfText(content);
    // An empty file is what an empty value was exported to.
    if (bytes.empty() && !content.empty())
        throw DirectoryError(0, appfw::LoadText(IDS_NO_NUMBERS));
    return bytes;
}

std::string CAttributeIntegerDoc::ContentForFile(const std::string& path)
{
    return FormatIntegers(GetValues(), SeparatorForFile(path));
}

} // namespace attredit

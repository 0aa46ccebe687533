/*
 * Applies an edited dump to a copy of the bytes and puts the copy in place on success, so a
 * refused dump leaves the value unchanged.
 */
#include "attredit/documents/hex_doc.h"

#include "attredit/resources/resource.h"
#include "attredit/values/hex_text.h"

namespace attredit {

bool CAttributeHexDoc::SetValueFromText(std::string_view dump, const appfw::CView& editor)
{
    std::string bytes = Bytes();
    if (!ApplyHexDump(dump, bytes))
        return false;
    SetBytes(std::move(bytes), editor);
    return true;
}

appfw::FileChoice CAttributeHexDoc::GetFileFilter() const
{
    return FilesOf({IDS_RAW_FILES, IDS_TEXT_FILES, IDS_ASN1_FILES}, "Raw");
}

} // namespace attredit

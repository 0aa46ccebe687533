// An attribute as a text, which is saved as a string or as ASN.1.
#pragma once

#include "attredit/documents/data_doc.h"

namespace attredit {

class CAttributeStringDoc : public CAttributeDataDoc {
public:
    /// Up to the first zero. What follows that is kept for as long as the text is not edited.
    std::string GetText() const { return Bytes().c_str(); }
    void SetValueFromText(const std::string& text, const appfw::CView& editor) { SetBytes(text + '\0', editor); }

private:
    std::string Convert(const std::optional<StoredValue>& stored) const override;
    appfw::FileChoice GetFileFilter() const override;
    /// What is exported is what the directory holds, so the user may choose not to save first.
    bool SaveBeforeExport() override { return SaveModified(); }
    std::string ContentForFile(const std::string& path) override;
};

} // namespace attredit

// An attribute of any type as its bytes.
#pragma once

#include "attredit/documents/data_doc.h"

namespace attredit {

class CAttributeHexDoc : public CAttributeDataDoc {
public:
    /// From an edited dump. False when one of its offsets is out of reach.
    bool SetValueFromText(std::string_view dump, const appfw::CView& editor);

private:
    std::string Convert(const std::optional<StoredValue>& stored) const override { return stored ? stored->bytes : ""; }
    bool SavesConversion() const override { return false; }
    appfw::FileChoice GetFileFilter() const override;
};

} // namespace attredit

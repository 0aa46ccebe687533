// An attribute as a list of integers. A Boolean reads as 1 or 0, and a string as the numbers in it.
#pragma once

#include "attredit/documents/data_doc.h"
#include "attredit/values/integer_text.h"

namespace attredit {

class CAttributeIntegerDoc : public CAttributeDataDoc {
public:
    Integers GetValues() const { return IntegersOfBytes(Bytes()); }
    void SetValues(const Integers& values, const appfw::CView& editor) { SetBytes(BytesOfIntegers(values), editor); }

private:
    std::string Convert(const std::optional<StoredValue>& stored) const override;
    appfw::FileChoice GetFileFilter() const override;
    std::optional<std::string> BytesOfFile(std::string content) const override;
    std::string ContentForFile(const std::string& path) override;
};

} // namespace attredit

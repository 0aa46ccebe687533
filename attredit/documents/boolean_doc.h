// An attribute whose presence is its value.
#pragma once

#include "attredit/documents/attribute_doc.h"

namespace attredit {

class CAttributeNullDoc : public CAttributeDoc {
public:
    bool GetValue() const { return m_value; }
    void SetValue(bool value);

private:
    void TakeValue(const std::optional<StoredValue>& stored) override { m_value = stored.has_value(); }
    void WriteTo(CAttrObject& object) const override;

    bool m_value = false;
};

} // namespace attredit

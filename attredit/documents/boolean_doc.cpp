/*
 * Saves true by writing an empty attribute of Boolean type and false by deleting the attribute, so
 * no data is ever stored.
 */
#include "attredit/documents/boolean_doc.h"

namespace attredit {

void CAttributeNullDoc::SetValue(bool value)
{
    m_value = value;
    SetModified();
    UpdateAllViews(nullptr);
}

void CAttributeNullDoc::WriteTo(CAttrObject& object) const
{
    const appfw::WaitCursor waiting;
    if (!m_value)
        DeleteValue(object, Key());
    else if (!object.WriteAttributeData(Key(), "", 0, kBoolean))
        throw WriteErrorOf(object);
}

} // namespace attredit

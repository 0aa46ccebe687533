// One attribute of one directory object. The value lives in the directory; the document has no file.
#pragma once

#include "attredit/objects/stored_value.h"
#include "attredit/values/rights.h"
#include "platform/appfw/mdi_document.h"

namespace attredit {

/// A view that keeps what the user types until it is asked for it.
class EditingView {
public:
    /// False, and the user is told, when the edits cannot be taken.
    virtual bool CommitEdits() = 0;

protected:
    ~EditingView() = default;
};

class CAttributeDoc : public appfw::MdiDocument {
public:
    CAttributeDoc();

    /// Reads the value and shows it, or closes the document when the user may not read it. The attribute is chosen
    /// by its numbers; its name is for the title.
    void AttachAttribute(std::unique_ptr<CAttrObject> object, const AttributeKey& attribute, ValueType openType);
    /// Until it is, there is nothing to edit, save, export or propagate.
    bool IsLoaded() const { return m_loaded; }

    bool Save() override;
    bool CommitViews() override;
    bool SaveModified() override;

protected:
    /// Makes the document's value from what is stored, if anything is. Throws DirectoryError when it cannot.
    virtual void TakeValue(const std::optional<StoredValue>& stored) = 0;
    /// Throws DirectoryError.
    virtual void WriteTo(CAttrObject& object) const = 0;
    /// Whether a stored value of another type is offered for saving as soon as it is read.
    virtual bool SavesConversion() const { return true; }

    CAttrObject& Object() const { return *m_object; }
    const AttributeKey& Key() const { return m_key; }
    ValueType OpenType() const { return m_openType; }
    bool Holds(Right right) const { return m_rights & right; }

    /// Shows what the directory holds now.
    void Show(const std::optional<StoredValue>& stored);
    [[noreturn]] void RefuseConversion(ValueType storedType) const;

private:
    void UpdateTitle(const std::string& attributeName);
    void LoadAttribute();
    void OnAttributeDelete();
    void ShowStatus(const std::string& text) const;

    std::unique_ptr<CAttrObject> m_object;
    AttributeKey m_key;
    ValueType m_openType = kNoType;
    uint32_t m_rights = 0;
    bool m_loaded = false;
};

} // namespace attredit

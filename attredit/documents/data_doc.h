// An attribute that holds data, and so can be imported, exported and propagated.
#pragma once

#include "attredit/documents/attribute_doc.h"
#include "platform/appfw/file_chooser.h"

namespace attredit {

class CPropagateDlg;

/// The value is written in a single call, so an import that is cancelled or fails leaves the former one.
class CAttributeDataDoc : public CAttributeDoc {
public:
    CAttributeDataDoc();

    /// As they are, or would be, stored.
    const std::string& Bytes() const { return m_bytes; }

protected:
    /// The bytes of the type that the document was opened as. Throws DirectoryError when there is no such conversion.
    virtual std::string Convert(const std::optional<StoredValue>& stored) const = 0;
    virtual appfw::FileChoice GetFileFilter() const = 0;
    /// Nothing when the user gives the import up.
    virtual std::optional<std::string> BytesOfFile(std::string content) const { return content; }
    virtual std::string ContentForFile([[maybe_unused]] const std::string& path) { return m_bytes; }
    /// False stops the export.
    virtual bool SaveBeforeExport() { return Save(); }

    /// These kinds of file, and then all files.
    static appfw::FileChoice FilesOf(std::initializer_list<UINT> kinds, std::string defaultExtension);
    /// Tells the views, except the one in which the user has edited.
    void SetBytes(std::string bytes, const appfw::CView& editor);

private:
    void TakeValue(const std::optional<StoredValue>& stored) final { m_bytes = Convert(stored); }
    void WriteTo(CAttrObject& object) const final { WriteValue(object, Key(), {OpenType(), m_bytes}); }

    void ImportFromFile();
    void ExportToFile();
    void OnAttributePropagate();
    void PropagateTo(const std::string& target, CPropagateDlg& dialog) const;

    std::string m_bytes;
};

} // namespace attredit

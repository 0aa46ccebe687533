/*
 * Takes one attribute from the directory into a document and back. AttachAttribute comes first,
 * since the other steps need the object, key and rights it sets. Loading runs through Show and the
 * derived TakeValue, saving through CommitViews and the derived WriteTo. The loaded and modified
 * flags decide whether a save goes ahead, and both are updated here after the conversion or the
 * write has succeeded.
 */
#include "attredit/documents/attribute_doc.h"

#include "attredit/resources/resource.h"
#include "platform/appfw/mdi_frame.h"
#include "platform/appfw/message_box.h"

namespace attredit {

CAttributeDoc::CAttributeDoc()
{
    for (const UINT id : {ID_FILE_SAVE, ID_FILE_SAVE_AS})
        OnCommand(id, &CAttributeDoc::Save, [this] { return Holds(kWriteRight) && m_loaded && IsModified(); });
    OnCommand(ID_DELETE_ATTRIBUTE, &CAttributeDoc::OnAttributeDelete, [this] { return Holds(kWriteRight); });

    const auto indicate = [this](UINT pane, Right right) {
        // The handler outlives this constructor, so it keeps its own copy of the right.
        OnUpdate(pane, [this, right](appfw::CommandState& state) { state.enabled = Holds(right); });
    };
    indicate(ID_SEARCH_PANE, kSearchRight);
    indicate(ID_READ_PANE, kReadRight);
    indicate(ID_WRITE_PANE, kWriteRight);
}

void CAttributeDoc::AttachAttribute(std::unique_ptr<CAttrObject> object, const AttributeKey& attribute,
                                    ValueType openType)
{
    m_object = std::move(object);
    m_key = {"", attribute.vendor, attribute.number};
    m_openType = openType;
    m_rights = RightsOn(m_key.number, m_object->IsOwner(), m_object->IsAdministrator());
    UpdateTitle(attribute.name);
    if (Holds(kReadRight))
        return LoadAttribute();
    const auto& outage = m_object->outage;
    appfw::ShowMessage(outage ? outage->what() : appfw::LoadText(IDS_NO_READ_ACCESS), MB_ICONSTOP);
    Close();
}

void CAttributeDoc::UpdateTitle(const std::string& attributeName)
{
    // An object Staff with vendor 9 and attribute 25 gives Staff - <9:25>, to which the full title
    // adds the name, if there is one, and the type.
    const std::string path = base::Format("%s - <%u:%u>", m_object->GetName().c_str(), m_key.vendor, m_key.number);
    SetNames(path, path + (attributeName.empty() ? "" : " : " + attributeName) + " - " + GetTypeName(m_openType));
}

// After a failure the document stays open, but with m_loaded false, which keeps Save from writing.
void CAttributeDoc::LoadAttribute()
{
    try {
        Show(ReadValue(*m_object, m_key));
    } catch (const DirectoryError& error) {
        appfw::ShowMessage(error.what());
    }
}

void CAttributeDoc::Show(const std::optional<StoredValue>& stored)
{
    const appfw::WaitCursor waiting;
    // A missing attribute counts as Boolean, the type for which absence is a value, and so passes
    // the check.
    const ValueType storedType = stored ? stored->type : kBoolean;
    if (!IsKnown(storedType))
        RefuseConversion(storedType);
    TakeValue(stored);
    // TakeValue throws when it cannot convert, so this line is reached with a usable value in
    // place.
    m_loaded = true;
    // An attribute that is missing must not come into being because somebody looked.
    SetModified(stored && storedType != m_openType && SavesConversion());
    UpdateAllViews(nullptr);
}

void CAttributeDoc::RefuseConversion(ValueType storedType) const
{
    throw DirectoryError(0, appfw::SubstituteText(IDS_NO_CONVERSION, GetTypeName(storedType), GetTypeName(m_openType)));
}

bool CAttributeDoc::CommitViews()
{
    return std::ranges::all_of(Views(), [](appfw::CView* view) {
        auto* const editing = dynamic_cast<EditingView*>(view);
        return !editing || editing->CommitEdits();
    });
}

bool CAttributeDoc::Save()
{
    // Having nothing to write counts as success, so that an export can go on.
    if (!IsModified() || !Holds(kWriteRight))
        return true;
    if (!m_loaded || !CommitViews())
        return false;

    ShowStatus(appfw::FormatText(IDS_SAVING, Title()));
    try {
        WriteTo(*m_object);
    } catch (const DirectoryError& error) {
        ShowStatus(appfw::LoadText(IDS_READY));
        appfw::ShowMessage(appfw::SubstituteText(IDS_SAVE_FAILED, error.what(), Title()));
        return false;
    }
    // A failed write has returned above, with the document still marked as modified for another
    // try.
    SetModified(false);
    ShowStatus(appfw::FormatText(IDS_SAVED, Title()));
    return true;
}

bool CAttributeDoc::SaveModified()
{
    return !Holds(kWriteRight) || MdiDocument::SaveModified();
}

void CAttributeDoc::OnAttributeDelete()
{
    if (!appfw::Confirm(appfw::FormatText(IDS_CONFIRM_DELETE, m_object->GetName(), m_key.vendor, m_key.number)))
        return;
    try {
        DeleteValue(*m_object, m_key);
        Close();
    } catch (const DirectoryError& error) {
        appfw::ShowMessage(error.what());
    }
}

void CAttributeDoc::ShowStatus(const std::string& text) const
{
    MainFrame().Status().SetPaneText(appfw::StatusBar::kMessagePane, text);
    // Painted at once, because the write that follows a saving message keeps the message loop from
    // doing it.
    MainFrame().Status().PaintNow();
}

} // namespace attredit

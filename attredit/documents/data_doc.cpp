/*
 * Moves the value between the document, files and other objects. An import writes to the directory
 * first and shows the value afterwards, while export and propagation take pending edits from the
 * views before they start. Derived classes decide how stored values and file content become bytes.
 */
#include "attredit/documents/data_doc.h"

#include "attredit/dialogs/progress_dialog.h"
#include "attredit/dialogs/propagate_dialog.h"
#include "attredit/documents/file_transfer.h"
#include "attredit/resources/resource.h"
#include "platform/base/files.h"

namespace attredit {
namespace {

void ReportingTransferFailure(const auto& transfer)
{
    try {
        transfer();
    } catch (const DirectoryError& error) {
        // The first automation servers did not keep the position within a value.
        appfw::ShowMessage(error.Code() == VEV_ATTR_BAD_OFFSET ? appfw::LoadText(IDS_OLD_AUTOMATION) : error.what());
    }
}

} // namespace

CAttributeDataDoc::CAttributeDataDoc()
{
    const auto loaded = [this] { return IsLoaded(); };
    // Import asks for the write right but not for a loaded value, so one that could not be
    // converted can still be replaced from a file.
    OnCommand(
        ID_IMPORT, [this] { ReportingTransferFailure([this] { ImportFromFile(); }); },
        [this] { return Holds(kWriteRight); });
    OnCommand(
        ID_EXPORT, [this] { ReportingTransferFailure([this] { ExportToFile(); }); }, loaded);
    OnCommand(ID_PROPAGATE, &CAttributeDataDoc::OnAttributePropagate, loaded);
}

appfw::FileChoice CAttributeDataDoc::FilesOf(std::initializer_list<UINT> kinds, std::string defaultExtension)
{
    std::string filter;
    for (const UINT kind : kinds)
        filter += appfw::LoadText(kind) + '|';
    return {.filter = filter + appfw::LoadText(IDS_ALL_FILES), .defaultExtension = std::move(defaultExtension)};
}

void CAttributeDataDoc::SetBytes(std::string bytes, const appfw::CView& editor)
{
    m_bytes = std::move(bytes);
    SetModified();
    UpdateAllViews(&editor);
}

void CAttributeDataDoc::ImportFromFile()
{
    const auto path = appfw::ChooseFileToOpen(GetFileFilter());
    if (!path)
        return;
    CProgressDlg progress(CProgressDlg::Direction::Import, Object().GetName(), Key(), *path);
    const auto content = ReadInPieces(*path, progress);
    const auto bytes = content ? BytesOfFile(*content) : std::nullopt;
    // Also empty when the user cancelled the reading. Nothing has been written yet.
    if (!bytes)
        return;
    const StoredValue value{OpenType(), *bytes};
    try {
        WriteValue(Object(), Key(), value);
    } catch (const DirectoryError& error) {
        // The window may hold the only copy of the former value.
        if (error.Code() == VEV_ATTR_GONE && IsLoaded())
            SetModified();
        // Passed on so that ReportingTransferFailure tells the user.
        throw;
    }
    // The value has the type the document was opened as, so Show leaves the document unmodified.
    Show(value);
}

void CAttributeDataDoc::ExportToFile()
{
    // Save returns early when nothing is modified or writing is not allowed, so the views are
    // asked for their edits separately before the file is chosen.
    const auto path = SaveBeforeExport() && CommitViews() ? appfw::ChooseFileToSave(GetFileFilter()) : std::nullopt;
    if (!path)
        return;
    const std::string content = ContentForFile(*path);
    CProgressDlg progress(CProgressDlg::Direction::Export, Object().GetName(), Key(), *path);
    if (progress.Advance(0, content.size()) && !base::WriteWholeFile(*path, content))
        throw std::runtime_error(appfw::SubstituteText(IDS_FILE_NOT_WRITTEN, *path));
}

void CAttributeDataDoc::OnAttributePropagate()
{
    if (!CommitViews())
        return;
    CPropagateDlg dialog(Object().GetObjectType(), Title());
    // Each round is one run over the targets. FinishRun decides whether propagation ends or the
    // dialog waits for another command.
    while (dialog.WaitForCommand()) {
        while (const auto target = dialog.NextTargetName())
            PropagateTo(*target, dialog);
        if (dialog.FinishRun())
            return;
    }
}

// A DirectoryError is marked against its target and goes no further, so the run continues with the
// next one.
void CAttributeDataDoc::PropagateTo(const std::string& target, CPropagateDlg& dialog) const
{
    try {
        dialog.MarkInProgress(target);
        const auto object = CreateAttrObject(target);
        dialog.MarkInProgress(target, 0);
        WriteTo(*object);
        dialog.MarkCompleted(target);
    } catch (const DirectoryError& error) {
        dialog.MarkFailed(target, error.what());
    }
}

} // namespace attredit

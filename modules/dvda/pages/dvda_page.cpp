/*
 * Gives the pages their common frame: opening, applying, reporting a failed status and choosing
 * text files. Opening settles the right to change before Load, and applying verifies the service
 * name before Store. The Was functions show a message on failure and return whether the status was
 * good, so pages can chain them with &&.
 */
#include "modules/dvda/pages/dvda_page.h"

#include "modules/dvda/document/text_file.h"
#include "modules/dvda/resource.h"
#include "platform/appfw/automation/ole_exception.h"
#include "platform/appfw/file_chooser.h"
#include "platform/base/files.h"

namespace dvda {
namespace {

bool Reported(Status status, UINT message)
{
    if (status != VEV_OK)
        appfw::ShowMessage(appfw::FormatText(message, status));
    return status == VEV_OK;
}

appfw::FileChoice TextFiles()
{
    return {.filter = appfw::LoadText(IDS_TEXT_FILTER)};
}

} // namespace

void CDvdaPage::OnInitDialog()
{
    const appfw::WaitCursor wait;
    // Set before Load, which uses it to enable controls.
    m_mayChange = m_document.GetIsAnAdministrator();
    Load();
}

bool CDvdaPage::OnApply()
{
    const appfw::WaitCursor wait;
    // An unmodified page succeeds without touching the document. Otherwise Store runs only once
    // the name has been verified.
    return !IsModified() || (WasStored(m_document.VerifyName()) && Store());
}

bool CDvdaPage::WasRead(Status status)
{
    // Blocks changes so that values which were never read cannot overwrite the stored ones.
    if (status != VEV_OK)
        ForbidChanges();
    return Reported(status, IDS_NOT_RETRIEVED);
}

bool CDvdaPage::WasStored(Status status) const
{
    if (status != VEV_OK) {
        // This status gets a text of its own, about too many entries; the document explains the
        // rest.
        const std::string reason = status == VEV_DV_RECORD_TOO_LONG ? appfw::LoadText(IDS_TOO_MANY_ENTRIES)
                                                                    : m_document.GetErrorString(status);
        appfw::ShowMessage(appfw::FormatText(IDS_NOT_STORED, status, reason));
    }
    return status == VEV_OK;
}

bool CDvdaPage::WasSet(Status status)
{
    // Handled apart because its text takes no status number.
    if (status == VEV_ATTR_GONE) {
        appfw::ShowMessage(dirvale::kSettingsGoneText);
        return false;
    }
    return Reported(status, IDS_NOT_SET);
}

bool CDvdaPage::WasDeleted(Status status)
{
    return Reported(status, IDS_NOT_DELETED);
}

void CDvdaPage::NotifyService() const
{
    if (!m_document.NotifyNewConfig())
        appfw::ShowMessage(IDS_NOT_NOTIFIED);
}

bool CDvdaPage::CommitConfiguration() const
{
    if (!WasStored(m_document.CommitDvdaConfig()))
        return false;
    NotifyService();
    return true;
}

std::vector<std::string> CDvdaPage::ServerNames() const
{
    try {
        return m_document.LoadServerNames();
    } catch (const appfw::COleException&) {
        appfw::ShowMessage(IDS_NO_SERVER_LIST);
        return {};
    }
}

std::optional<std::string> CDvdaPage::ChooseTextFile()
{
    return appfw::ChooseFileToOpen(TextFiles());
}

void CDvdaPage::SaveTextFile(std::string_view content)
{
    const auto path = appfw::ChooseFileToSave(TextFiles());
    const appfw::WaitCursor wait;
    // No path means the user cancelled, which is not an error. A failed write is thrown, not
    // returned.
    if (path && !base::WriteWholeFile(*path, content))
        throw FileError(*path);
}

} // namespace dvda

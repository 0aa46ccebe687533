// The base of the module's own pages.
#pragma once

#include "modules/dvda/document/dvda_doc.h"
#include "modules/dvda/rows.h"
#include "platform/appfw/property_sheet.h"

namespace dvda {

/// The server revisions from which a service knows of something.
namespace revision {

constexpr int32_t kHaltAndRestart = 63000;
constexpr int32_t kQuietPeriods = 70000;
/// Authorized servers, and requests to download or enumerate from scratch.
constexpr int32_t kChosenServers = 71000;

} // namespace revision

class CDvdaPage : public appfw::CPropertyPage {
public:
    CDvdaPage(UINT templateId, CZelDVDADoc& document) : CPropertyPage(templateId), m_document(document) {}

protected:
    /// Shows what is stored.
    virtual void Load() = 0;
    /// Called for a page that was changed. False, after a message, leaves it so and keeps the sheet open.
    virtual bool Store() { return true; }

    /// Whether the user is an administrator, and everything was read that the page would overwrite.
    bool MayChange() const { return m_mayChange; }
    void ForbidChanges() { m_mayChange = false; }

    // These say whether a status is 0, and show any other.

    /// A failure also forbids changes.
    bool WasRead(Status status);
    bool WasStored(Status status) const;
    static bool WasSet(Status status);
    static bool WasDeleted(Status status);

    /// Tells the service to read what has been stored.
    void NotifyService() const;
    bool CommitConfiguration() const;

    appfw::CListCtrl List(UINT id) const { return Item<appfw::CListCtrl>(id); }
    /// None, after a message, when they cannot be listed.
    std::vector<std::string> ServerNames() const;

    static std::optional<std::string> ChooseTextFile();
    /// Asks for a file and writes it. Throws FileError.
    static void SaveTextFile(std::string_view content);

    CZelDVDADoc& m_document;

private:
    void OnInitDialog() final;
    bool OnApply() final;

    bool m_mayChange = false;
};

} // namespace dvda

// The page that chooses where the new service keeps its files.
#pragma once

#include "modules/wizard/service_wizard.h"

namespace wizard {

inline uint32_t FreeBlocks(const modules::CServerDrive& drive)
{
    return drive.totalBlocks - std::min(drive.usedBlocks, drive.totalBlocks);
}

/// Rounded down; a drive without blocks is full.
inline uint32_t PerCentFull(const modules::CServerDrive& drive)
{
    constexpr uint64_t kFull = 100;
    return FreeBlocks(drive) == 0 ? kFull : drive.usedBlocks * kFull / drive.totalBlocks;
}

class CDrivePage : public CWizardPage {
public:
    struct Layout {
        UINT comboBox;
        // Strings
        UINT driveLine;
        UINT noDriveList;
        UINT noDrive;
        UINT noDriveLetter;
    };

    CDrivePage(modules::CZelServiceDoc& document, const Layout& layout);

protected:
    bool OnSetActive() override;

    /// Adds the create server's drives to the empty list. False, after a message, when they cannot be read.
    virtual bool FillDriveList();
    /// A module's own check of a typed path, which it may rewrite.
    virtual bool AcceptPath([[maybe_unused]] std::string& path) { return true; }

    /// A file service on a Windows NT server lies in any folder, and every other service on a listed drive.
    bool TakesPath() const;
    bool IsOnNT(int16_t category) const;
    appfw::CComboBox Drives() const { return Item<appfw::CComboBox>(m_layout.comboBox); }
    void AddDrive(const std::string& line, std::string drive);

private:
    appfw::WizardStep OnWizardNext() override;
    void ReplaceComboBox(bool editable) const;

    Layout m_layout;
    std::string m_listedServer;
    /// A line's data is its index here.
    std::vector<std::string> m_drives;
};

} // namespace wizard

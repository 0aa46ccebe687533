/*
 * Shows the drives that have open files and, on request, the files of the selected one. The main
 * dialog fills an owner-drawn list in the order of its vector, so a row's index is also the index
 * of its drive; selecting, measuring and drawing all rely on that. The list must therefore stay
 * unsorted. Both dialogs hold references to the caller's drives, which have to outlive them.
 */
#include "client/programs/logout/busy_drives_dialog.h"

#include "client/programs/common/help.h"
#include "client/programs/common/program.h"
#include "client/programs/logout/drive_line.h"
#include "client/programs/logout/edition.h"
#include "client/programs/logout/resources/resource_ids.h"
#include "orvex/client_support.h"
#include "orvex/mappings.h"
#include "platform/base/plain_dialog.h"

namespace logout {
namespace {

using programs::Resources;

class OpenFilesDialog : public base::PlainDialog {
public:
    explicit OpenFilesDialog(const BusyDrive& drive) : PlainDialog(Resources(), IDD_OPEN_FILES), m_drive(drive) {}

private:
    void OnInit() override
    {
        // The first character of the label fills the title, so "C:" gives 'C'. The label must not
        // be empty, which holds for those FindBusyDrives makes.
        const UINT format = m_drive.number == VEV_DRIVE_WITHOUT_LETTER ? IDS_FILES_ON_NETWORK : IDS_FILES_ON_DRIVE;
        char title[256];
        LoadStringf(Resources(), format, title, sizeof title, m_drive.label.front());
        SetWindowTextA(Window(), title);

        const auto names = ListOpenFiles(m_drive.number);
        // When the names could not be had, a single line says so; a successful but empty answer
        // leaves the list empty.
        for (const std::string& line : names ? *names : std::vector{programs::Text(IDS_FILES_UNKNOWN)})
            Send(IDC_FILES, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(line.c_str()));
    }

    const BusyDrive& m_drive;
};

class BusyDrivesDialog : public base::PlainDialog {
public:
    explicit BusyDrivesDialog(const std::vector<BusyDrive>& drives)
        : PlainDialog(Resources(), IDD_BUSY_DRIVES), m_drives(drives)
    {
    }

private:
    void OnInit() override
    {
        programs::SetProgramIcon(Window());
        CenterWindowOnScreen(Window());
        // The lines are drawn from the drives; these texts serve the keyboard and screen readers.
        for (const BusyDrive& drive : m_drives) {
            // Drive F: on service DATA with path \docs gives "F: DATA\docs".
            const std::string text = drive.label + ' ' + drive.service + drive.path;
            Send(IDC_DRIVES, LB_ADDSTRING, 0, reinterpret_cast<LPARAM>(text.c_str()));
        }
        // With the first row selected from the start, the button for the files has a drive to work
        // on.
        Send(IDC_DRIVES, LB_SETCURSEL, 0);
    }

    void OnCommand(int id, int) override
    {
        switch (id) {
        case IDC_SHOW_FILES:
            // The selected row serves directly as the index into the drives.
            OpenFilesDialog(m_drives.at(Send(IDC_DRIVES, LB_GETCURSEL))).Run(Window());
            return;
        case IDC_HELP_BUTTON:
            return programs::ShowHelp(Window(), kBusyDrivesHelpTopic);
        case IDOK:
        case IDCANCEL:
            programs::CloseHelp(Window());
            return End(id);
        }
    }

    std::optional<LRESULT> OnMessage(UINT message, WPARAM wParam, LPARAM lParam) override
    {
        // A list with rows of variable height asks this for each row as it is added, so the drives
        // must be in place before OnInit fills the list.
        if (message == WM_MEASUREITEM && wParam == IDC_DRIVES) {
            auto& item = *reinterpret_cast<MEASUREITEMSTRUCT*>(lParam);
            item.itemHeight = DriveLineHeight(Item(IDC_DRIVES), m_drives.at(item.itemID));
            return TRUE;
        }
        if (message == WM_DRAWITEM && wParam == IDC_DRIVES) {
            const auto& item = *reinterpret_cast<const DRAWITEMSTRUCT*>(lParam);
            // Drawing the focus rectangle inverts pixels, so a second call at the same place
            // removes it, and a mere change of focus needs no new text. An empty list reports row
            // -1, which as an unsigned number lies beyond the size; it too gets just the
            // rectangle.
            if (item.itemAction == ODA_FOCUS || item.itemID >= m_drives.size())
                DrawFocusRect(item.hDC, &item.rcItem);
            else
                DrawDriveLine(item, m_drives[item.itemID]);
            return TRUE;
        }
        return std::nullopt;
    }

    const std::vector<BusyDrive>& m_drives;
};

} // namespace

void ShowBusyDrives(HWND owner, const std::vector<BusyDrive>& drives)
{
    BusyDrivesDialog(drives).Run(owner);
}

} // namespace logout

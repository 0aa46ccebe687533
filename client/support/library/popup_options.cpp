/*
 * Shows the dialog for how incoming messages pop up and whether they play a sound, and stores the
 * choices. OnInit() loads the current settings into the controls, EnableFields() keeps the
 * dependent fields in step with the buttons, and Confirm() checks the seconds before it writes
 * anything. The flags read at the start are kept until then, so that only the pop-up bit changes.
 * The sound settings are left alone on Windows 3.0.
 */
#include "client/support/library/edition.h"
#include "client/support/library/resources.h"
#include "client/support/library/spin_button.h"
#include "client/support/library/windows_version.h"
#include "orvex/client_common.h"
#include "orvex/client_support.h"
#include "orvex/workstation.h"
#include "platform/base/plain_dialog.h"

namespace support {
namespace {

constexpr uint8_t kPopUpFlag = 0x01;
constexpr uint32_t kSoundFlag = 0x10;

constexpr UINT kFewestSeconds = 1;
constexpr UINT kMostSeconds = 256;
constexpr UINT kUsualSeconds = 6;

constexpr char kClientIni[] = "ORVEX.INI";
constexpr char kMessagesSection[] = "messages";
constexpr char kSoundKey[] = "mmsound";
constexpr char kSoundsSection[] = "sounds";
constexpr char kSoundEvent[] = "OrvexMessage";

constexpr DWORD kHelpContext = 30;

bool PlaysSound()
{
    return GetPrivateProfileBool(kMessagesSection, kSoundKey, FALSE, kClientIni);
}

void SetPlaysSound(bool plays)
{
    // Only the sound bit changes: 0x03 becomes 0x13 with sound and goes back to 0x03 without. When
    // the variable cannot be read, the setting still goes to the INI file.
    if (uint32_t options = 0; !VevGetGlobalVar(VEV_VAR_POPUP_OPTIONS, &options, sizeof options)) {
        options = plays ? options | kSoundFlag : options & ~kSoundFlag;
        VevSetGlobalVar(VEV_VAR_POPUP_OPTIONS, &options, sizeof options);
    }
    WritePrivateProfileBool(kMessagesSection, kSoundKey, plays, kClientIni);
}

std::string SoundFile()
{
    char entry[2 * MAX_PATH] = "";
    GetProfileStringA(kSoundsSection, kSoundEvent, "", entry, sizeof entry);
    const std::string_view text = entry;
    // The entry is a file name, a comma and a description. Without a comma find() gives npos and
    // the whole text is the file name.
    return std::string(text.substr(0, text.find(',')));
}

class PopupOptionsDialog : public base::PlainDialog {
public:
    PopupOptionsDialog() : PlainDialog(Resources(), "POPUPOPTDLG") {}

private:
    void OnInit() override
    {
        uint32_t seconds = 0;
        VevGetMsgFlags(&m_flags);
        VevGetMsgTimeout(&seconds);
        // The cleared flag wins over any timeout; with the flag set, a timeout of 0 means that the
        // message stays until closed.
        const int choice = !(m_flags & kPopUpFlag) ? IDC_NO_POPUP : seconds ? IDC_TIMED_POPUP : IDC_POPUP_UNTIL_CLOSED;
        CheckRadioButton(Window(), IDC_NO_POPUP, IDC_TIMED_POPUP, choice);
        // A stored 0 is outside the range that Confirm() accepts, so the field gets the usual
        // number instead.
        SetNumber(IDC_SECONDS, seconds ? seconds : kUsualSeconds);

        if (IsWindows30()) {
            Enable({IDC_PLAY_SOUND, IDC_SOUND_FILE_LABEL}, false);
        } else {
            SetChecked(IDC_PLAY_SOUND, PlaysSound());
            SetText(IDC_SOUND_FILE, SoundFile());
            LimitText(IDC_SOUND_FILE, MAX_PATH - 1);
        }
        // Reads the buttons, so it has to come after they are set.
        EnableFields();
        Focus(choice);
    }

    void OnCommand(int id, int notification) override
    {
        switch (id) {
        case IDC_NO_POPUP:
        case IDC_POPUP_UNTIL_CLOSED:
        case IDC_TIMED_POPUP:
        case IDC_PLAY_SOUND:
            return EnableFields();
        case IDC_SECONDS_SPIN:
            return StepSeconds(notification);
        case IDC_OPTIONS_HELP:
            OrvexHelpContext(Window(), kPopupHelpFile, kHelpContext);
            return;
        case IDOK:
        case IDCANCEL:
            // Help closes before the number is checked, so it is gone even if Confirm() refuses
            // and the dialog stays open.
            OrvexHelpQuit(Window(), "MESSAGES.HLP");
            return id == IDOK ? Confirm() : End(FALSE);
        }
    }

    void EnableFields() const
    {
        Enable({IDC_SECONDS, IDC_SECONDS_SPIN}, Checked(IDC_TIMED_POPUP));
        Enable({IDC_SOUND_FILE}, Checked(IDC_PLAY_SOUND));
    }

    void StepSeconds(int part) const
    {
        (part == VEV_SPIN_UP ? StepFieldUp : StepFieldDown)(Window(), IDC_SECONDS, kFewestSeconds, kMostSeconds, false);
        // No messages are dispatched while the arrow is held.
        UpdateWindow(Item(IDC_SECONDS));
    }

    void Confirm() const
    {
        const auto seconds = Number(IDC_SECONDS);
        if (!seconds || *seconds < kFewestSeconds || *seconds > kMostSeconds) {
            IDMessageBoxf(Resources(), Window(), IDS_BAD_SECONDS, IDS_POPUP_CAPTION, MB_ICONEXCLAMATION);
            // The number is wanted whichever choice is made, so the user must be able to correct it.
            Enable({IDC_SECONDS}, true);
            return Focus(IDC_SECONDS);
        }
        VevSetMsgFlags(Checked(IDC_NO_POPUP) ? m_flags & ~kPopUpFlag : m_flags | kPopUpFlag);
        // Without pop-ups the seconds are stored all the same, and the field shows them the next
        // time.
        VevSetMsgTimeout(Checked(IDC_POPUP_UNTIL_CLOSED) ? 0 : *seconds);
        if (!IsWindows30()) {
            if (Checked(IDC_PLAY_SOUND) != PlaysSound())
                SetPlaysSound(Checked(IDC_PLAY_SOUND));
            // The file is kept even when the sound is off. SoundFile() cuts the part from the
            // comma on when it reads the entry back.
            WriteProfileStringA(kSoundsSection, kSoundEvent, (Text(IDC_SOUND_FILE) + ",Orvex Message").c_str());
        }
        End(TRUE);
    }

    uint8_t m_flags = 0;
};

} // namespace
} // namespace support

DWORD WINAPI SetPopupOptions(HWND owner)
{
    return support::PopupOptionsDialog().Run(owner) == FALSE ? ERROR_SUCCESS : GetLastError();
}

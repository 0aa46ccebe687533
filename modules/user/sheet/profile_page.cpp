#include "modules/user/sheet/profile_page.h"

#include "modules/framework/store_change.h"
#include "modules/user/login_profile.h"
#include "modules/user/resource.h"
#include "orvex/accounts.h"
#include "platform/appfw/file_chooser.h"
#include "platform/base/files.h"
#include "platform/base/line_ends.h"
#include "platform/base/system_error.h"

namespace user {
namespace {

constexpr size_t kLongestShownProfile = kLongestProfile + 1;

/// The last line stays as it is.
std::string WithoutTrailingBlanks(std::string_view text)
{
    std::string cleaned;
    for (const char c : text) {
        if (c == '\r' || c == '\n')
            cleaned.erase(cleaned.find_last_not_of(" \t\v\f") + 1);
        cleaned += c;
    }
    return cleaned;
}

bool IsLongerThanAProfile(const std::string& path)
{
    WIN32_FILE_ATTRIBUTE_DATA file{};
    GetFileAttributesExA(path.c_str(), GetFileExInfoStandard, &file);
    return file.nFileSizeHigh || file.nFileSizeLow > kLongestProfile;
}

void ShowSystemError()
{
    appfw::ShowMessage(base::SystemErrorText(GetLastError()));
}

} // namespace

CProfile::CProfile(CUserDocument& document, UserSecurity& security)
    : CCountedPage(IDD_PROFILE), m_document(document), m_security(security)
{
    OnChange(IDC_PROFILE, [this] { SetModified(); });
    OnClick(IDC_READ_FILE, &CProfile::ReadFromFile);
    OnClick(IDC_WRITE_FILE, &CProfile::WriteToFile);
}

void CProfile::OnInitDialog()
{
    auto& user = m_document.User();
    const bool administrator = user.IsAnAdministrator();
    // A profile that is not shown must not be replaced by whatever is typed into the empty edit.
    const bool shown = (administrator || user.GetIsAnOwner()) && Load();
    const bool writable = shown && (administrator || m_security.Read(m_security.Choice()).password.canChangeProfile);

    m_edit.Attach(Item(IDC_PROFILE));
    m_edit.LimitText(kLongestProfile);
    m_edit.SetReadOnly(!writable);
    EnableItems({IDC_READ_FILE, IDC_WRITE_FILE}, writable);
}

bool CProfile::Load()
{
    auto& user = m_document.User();
    const auto text = ReadProfile(user);
    if (text && text->size() <= kLongestShownProfile) {
        m_stored = text;
        SetItemText(IDC_PROFILE, *text);
        return true;
    }
    if (text)
        user.SetObjectErrorCode(VEV_DV_PROFILE_TOO_LONG);
    ShowObjectError();
    return false;
}

bool CProfile::Save()
{
    const std::string text = WithoutTrailingBlanks(GetItemText(IDC_PROFILE));
    return modules::StoreChange(m_stored, text, [&] {
        WriteProfile(m_document.User(), text);
        return Succeeded(m_document.User());
    });
}

void CProfile::ReadFromFile()
{
    const auto path = appfw::ChooseFileToOpen({.filter = appfw::LoadText(IDS_FILE_FILTER)});
    if (!path)
        return;
    if (IsLongerThanAProfile(*path)) {
        appfw::ShowMessage(IDS_FILE_TOO_LONG, MB_ICONEXCLAMATION);
    } else if (const auto text = base::ReadWholeFile(*path)) {
        ReplaceText(base::WithCarriageReturns(*text));
    } else {
        ShowSystemError();
    }
}

void CProfile::ReplaceText(const std::string& text)
{
    // What outgrew the limit with its carriage returns could be stored, but never be shown or edited again.
    if (text.size() > kLongestProfile) {
        appfw::ShowMessage(IDS_FILE_TOO_LONG, MB_ICONEXCLAMATION);
        return;
    }
    SetItemText(IDC_PROFILE, text);
    SetModified();
}

void CProfile::WriteToFile() const
{
    const auto path = appfw::ChooseFileToSave({.filter = appfw::LoadText(IDS_FILE_FILTER)});
    if (path && !base::WriteWholeFile(*path, GetItemText(IDC_PROFILE)))
        ShowSystemError();
}

} // namespace user

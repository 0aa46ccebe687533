#include "automation/server/objects/user.h"

#include "automation/server/application.h"
#include "automation/server/objects/login_profile.h"
#include "lib/wire/codec.h"
#include "orvex/login.h"
#include "orvex/workstation.h"

namespace ole {
namespace {

using Self = CDirvaleUser;

constexpr size_t kRenameRecordSize = 1024;

bool ValidateExpirationDate(const std::string& date)
{
    const auto day = ParseDate(date);
    return day && LiesAhead(*day);
}

void Forget(appfw::Secret& password)
{
    base::Wipe(password.text.data(), password.text.size());
    password.text.clear();
}

} // namespace

const DispatchTable& CDirvaleUser::Members() const
{
    static const DispatchTable kTable{IDirvaleUser,
                                      {
                                          Property("UserName", &Self::FullName, Reported(&Self::Bind)),
                                          Method("Renew", Reported(&Self::Renew)),
                                          Method("New", Reported(&Self::New)),
                                          Method("CommitChanges", Reported(&Self::CommitChanges)),
                                          Method("Erase", Reported(&Self::Erase)),
                                          Method("Rename", Reported(&Self::Rename)),
                                          Method("GetRenameStatus", &Self::GetRenameStatus),
                                          Method("VerifyPassword", Reported(&Self::VerifyPassword)),
                                          Method("ChangePassword", Reported(&Self::ChangePassword)),
                                          Method("ReadProfileData", Reported(&Self::ReadProfileData)),
                                          Method("WriteProfileData", Reported(&Self::WriteProfileData)),
                                          Method("GetProfileEntry", Reported(&Self::GetProfileEntry)),
                                          Method("GetIsAnOwner", &Self::GetIsAnOwner),
                                          Method("ForceLogout", &Self::ForceLogout),
                                          Method("ValidateDvName", &Self::ValidateDvName),
                                      },
                                      {AccountMembers(), SecurityMembers(), ObjectMembers()}};
    return kTable;
}

DispatchMembers CDirvaleUser::AccountMembers()
{
    const auto flag = [](std::string_view name, UserAccount::Switch UserAccount::*field) {
        return Property(
            name, [field](Self& self) { return (self.m_account.*field).isOn; },
            [field](Self& self, bool value) { self.FinishStatus(self.SetAccountFlag(field, value)); });
    };
    const auto expiration = [](Self& self) {
        return self.m_account.expires ? FormatDate(self.m_account.expiration) : "";
    };
    const auto lastLogin = [](Self& self) {
        return self.m_account.lastLogin ? FormatTimeText(self.m_account.lastLogin) : App().Text(IDS_NEVER_LOGGED_IN);
    };
    const auto lastPasswordChange = [](Self& self) { return FormatTimeText(self.m_account.lastPasswordChange); };
    const auto isLoggedIn = [](Self& self) { return self.FinishStatus(VEV_OK) && self.m_loggedIn; };
    const auto forcesChange = [](Self& self) {
        return self.FinishStatus(VEV_OK) && self.m_security.Rules().forcePasswordChange;
    };
    return {
        flag("LoginDisabled", &UserAccount::loginDisabled),
        flag("MustChangePassword", &UserAccount::mustChangePassword),
        Property("ForcePasswordChange", forcesChange, Reported(&Self::SetForcePasswordChange)),
        Property(
            "HasExpirationDate", [](Self& self) { return self.m_account.expires; }, &Self::SetHasExpirationDate),
        Property("ExpirationDate", expiration, Reported(&Self::SetExpirationDate)),
        Method("ValidateExpirationDate", [](Self&, const std::string& date) { return ValidateExpirationDate(date); }),
        Property("LastLogin", lastLogin, &Self::DenyWrite),
        Property("LastPasswordChange", lastPasswordChange, &Self::DenyWrite),
        Property("UserIsLoggedIn", isLoggedIn, &Self::DenyWrite),
    };
}

void CDirvaleUser::Reset()
{
    m_security = {};
    m_account = {};
    m_loggedIn = false;
    ForgetPasswords();
}

void CDirvaleUser::ForgetPasswords()
{
    if (m_initialPassword)
        Forget(*m_initialPassword);
    m_initialPassword.reset();
    ForgetSent();
}

void CDirvaleUser::ForgetSent()
{
    for (Sent& sent : m_sent)
        Forget(sent.password);
    m_sent.clear();
}

Status CDirvaleUser::Bind(const std::string& name)
{
    Reset();
    if (const Status status = BindName(name, Nicknames::Resolve))
        return status;
    if (const Status status = SetObjectClass(kUser))
        return status;
    if (m_bound.classCode != kUser)
        return VEV_DV_NOT_FOUND;
    SelectFilter();
    return FirstFailure({m_bound.exists ? ReadAccount() : VEV_DV_NOT_FOUND, TestAdministrator(), ReadSecurity()});
}

Status CDirvaleUser::ReadAccount()
{
    const Status status = FirstFailure({ReadDescription(), m_account.Read(Address(), m_bound.description)});
    VEV_USER_PORTS ports{};
    m_loggedIn = !VevGetUserPorts(Session(), nullptr, FullName().c_str(), &ports) && ports.count > 0;
    return status;
}

Status CDirvaleUser::New(const appfw::Secret& password)
{
    if (m_bound.exists)
        return VEV_DV_EXISTS;
    if (m_initialPassword)
        Forget(*m_initialPassword);
    m_initialPassword = password;
    return VEV_OK;
}

Status CDirvaleUser::Create()
{
    if (EnsureSession())
        return VEV_DV_NO_SESSION;
    bool isTakenOver = false;
    const auto isOwn = [&] { return isTakenOver = IsOwnCreation(); };
    if (const Status status = CreateObject([this] { return Add(); }, isOwn))
        return status;
    if (const Status status = isTakenOver ? TakeOver() : VEV_OK)
        return status;
    ForgetPasswords();
    m_bound.exists = true;
    return VEV_OK;
}

Status CDirvaleUser::Add()
{
    if (!m_bound.mayBeCreated)
        ForgetSent();
    const auto isThis = [this](const Sent& sent) {
        return sent.password.text == m_initialPassword->text && sent.description == m_bound.description;
    };
    if (std::ranges::none_of(m_sent, isThis)) {
        Sent& sent = m_sent.emplace_back();
        sent.password = *m_initialPassword;
        sent.description = m_bound.description;
    }
    const Status status =
        VevAddSDvUser(Session(), FullName().c_str(), m_initialPassword->text.c_str(), m_bound.description.c_str(), "");
    m_bound.descriptionChanged &= status != VEV_OK;
    return status;
}

/// Whether it is the user that an earlier try of this object has created.
bool CDirvaleUser::IsOwnCreation()
{
    VEV_ASSOC_RECORD record{};
    std::string name, profile;
    // The password may have been changed since, to one that was sent with another description.
    const auto hasDescription = [&](const Sent& sent) {
        return base::TextIn(record.user.description) == sent.description;
    };
    const auto hasPassword = [this](const Sent& sent) { return !VerifyPassword(sent.password); };
    return !ReadMainRecord(Address(), record, name) && SameName(name, FullName()) &&
           std::ranges::any_of(m_sent, hasDescription) && !ReadProfile(Address(), profile) &&
           base::Trim(profile).empty() && std::ranges::any_of(m_sent, hasPassword);
}

/// Gives that user what it may lack. The client may have chosen another password meanwhile.
Status CDirvaleUser::TakeOver()
{
    if (const Status status = VevSetSDvProfile(Session(), FullName().c_str(), ""))
        return status;
    return VevSetSPassword(Session(), FullName().c_str(), m_initialPassword->text.c_str(), VEV_LOGIN_PASSWORD);
}

Status CDirvaleUser::CommitChanges()
{
    if (m_bound.classCode != kUser || (!m_bound.exists && !m_initialPassword))
        return VEV_DV_NOT_FOUND;
    if (const Status status = m_initialPassword ? Create() : VerifyName())
        return status;
    if (const Status status = WriteDescription())
        return status;
    if (const Status status = m_account.Write(Address()))
        return status;
    return WriteSecurity();
}

Status CDirvaleUser::Erase()
{
    const Status status = EraseWithNicknames(kUser, VevDeleteSDvUser);
    if (!status) {
        Reset();
        ResetObject();
    }
    return status;
}

Status CDirvaleUser::Rename(const std::string& oldName, const std::string& newName)
{
    return RenameObject(VEV_CLASS_USER, oldName, newName);
}

std::string CDirvaleUser::GetRenameStatus()
{
    ValuePiece piece;
    uint32_t offset = 0;
    FinishStatus(ReadPiece(Address(), kRenameAttribute, VEV_ATTR_BINARY, offset, kRenameRecordSize, piece));
    const std::string_view record = piece.bytes;
    wire::Reader reader({reinterpret_cast<const uint8_t*>(record.data()), record.size()});
    uint8_t lead = 0;
    uint32_t outcome = 0, time = 0;
    if (!reader(lead, outcome, time) || outcome != 0)
        return {};
    const std::string_view formerName = base::TextIn(record.substr(record.size() - reader.Remaining()));
    return App().Text(IDS_RENAMED, {FullName(), formerName, FormatTimeText(time)});
}

Status CDirvaleUser::SetAccountFlag(UserAccount::Switch UserAccount::*flag, bool value)
{
    if (m_account.readFailure)
        return VEV_DV_ACCESS_DENIED;
    (m_account.*flag).isOn = value;
    return VEV_OK;
}

void CDirvaleUser::SetHasExpirationDate(bool expires)
{
    m_account.expirationChanged |= std::exchange(m_account.expires, expires) != expires;
}

Status CDirvaleUser::SetExpirationDate(const std::string& date)
{
    return m_account.SetExpiration(date) ? VEV_OK : kReadOnly;
}

int32_t CDirvaleUser::SetForcePasswordChange(bool force)
{
    SecurityRules rules = m_security.Rules();
    rules.forcePasswordChange = force;
    const int32_t status = SetRules(rules);
    if (!status)
        SetAccountFlag(&UserAccount::mustChangePassword, force);
    return status;
}

Status CDirvaleUser::VerifyPassword(const appfw::Secret& password)
{
    return VevVerifySPassword(Session(), FullName().c_str(), password.text.c_str(), VEV_LOGIN_PASSWORD);
}

/// Administrators set passwords without knowing the old one. Another user may have logged in since the binding.
Status CDirvaleUser::ChangePassword(const appfw::Secret& oldPassword, const appfw::Secret& newPassword)
{
    if (const Status status = FirstFailure({VerifyName(), TestAdministrator()}))
        return status;
    const Status verified = m_bound.isAdministrator ? VEV_OK : VerifyPassword(oldPassword);
    // The answers to an earlier try may have been lost.
    if (verified == VEV_DV_WRONG_PASSWORD && VerifyPassword(newPassword) == VEV_OK)
        return VEV_OK;
    if (verified)
        return verified;
    return VevSetSPassword(Session(), FullName().c_str(), newPassword.text.c_str(), VEV_LOGIN_PASSWORD);
}

bool CDirvaleUser::GetIsAnOwner()
{
    NameBuffer caller;
    return FinishStatus(VevGetUserName(caller.data())) && !caller.empty() && caller == FullName();
}

bool CDirvaleUser::ForceLogout(int16_t delay, const std::string& message)
{
    const Status status = VerifyName();
    const bool done = StoreStatusOnly(status ? status : VevKillLogin(FullName().c_str(), delay, message.c_str()));
    m_loggedIn &= !done;
    return done;
}

bool CDirvaleUser::ValidateDvName(const std::string& name)
{
    return StoreStatusOnly(VevValidateDvName(VEV_CHARSET_LATIN1, name.c_str(), false));
}

Status CDirvaleUser::ReadProfileData(int16_t& length, int16_t& position, TextBuffer piece)
{
    return ReadProfilePiece(Address(), length, position, piece);
}

Status CDirvaleUser::WriteProfileData(int16_t& length, int16_t& position, const std::string& text)
{
    const Status status = VerifyName();
    return status ? status : WriteProfilePiece(Address(), length, position, text);
}

Status CDirvaleUser::GetProfileEntry(const std::string& keyword, bool flag, int16_t first, int16_t second,
                                     TextBuffer value, TextBuffer remark)
{
    if (EnsureSession())
        return VEV_DV_NO_SESSION;
    base::FixedString<VEV_PROFILE_VALUE_SIZE> found;
    base::FixedString<VEV_PROFILE_TEXT_SIZE> text;
    if (const Status status =
            VevGetDvProfileEntryEx(FullName().c_str(), keyword.c_str(), flag, first, second, found.data(), text.data()))
        return status;
    return value.Assign(found) && remark.Assign(text) ? VEV_OK : VEV_DV_VALUE_CUT;
}

} // namespace ole

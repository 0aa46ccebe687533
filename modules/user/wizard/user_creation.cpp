#include "modules/user/wizard/user_creation.h"

#include "automation/client/nickname_driver.h"
#include "lib/wire/outcome.h"
#include "modules/user/login_profile.h"
#include "modules/user/resource.h"
#include "modules/user/typed_values.h"
#include "modules/user/wizard/user_copy.h"
#include "orvex/attributes.h"
#include "platform/appfw/automation/ole_exception.h"

namespace user {
namespace {

constexpr int32_t kStandardVendor = 0;

/// Runs a step; false, after a message, when the automation server could not be asked.
bool ReportingOleFailure(const std::function<bool()>& step)
{
    try {
        return step();
    } catch (const appfw::COleException&) {
        appfw::ShowMessage("Ole Exception");
        return false;
    }
}

class UserCreation {
public:
    UserCreation(CUserDocument& document, const NewUser& wanted, std::string& claimed)
        : m_names(document.Name()), m_user(document.User()), m_wanted(wanted), m_claimed(claimed)
    {
    }

    bool Create(const std::string& password) { return ReadSource() && ClaimName() && Describe(password) && Commit(); }
    /// Adds what needs a user that exists.
    void Complete();

private:
    bool Copies(bool part) const { return part && !m_wanted.source.empty(); }
    bool ReadSource();
    bool ClaimName();
    bool Describe(const std::string& password);
    bool Commit();
    void ReportSecurityNotCopied(const dirvale::CDirvaleUserDriver& failed) const;
    void WriteAttributes();
    void CreateNickname() const;

    dirvale::CDirvaleNameSpaceDriver& m_names;
    dirvale::CDirvaleUserDriver& m_user;
    const NewUser& m_wanted;
    std::string& m_claimed;
    dirvale::CDirvaleUserDriver m_source;
    std::string m_profile;
    std::optional<CCopyUserSecurity> m_security;
};

/// Comes first, while a mistyped name can still be corrected.
bool UserCreation::ReadSource()
{
    const bool copiesAccount = m_wanted.copyProfile || Copies(m_wanted.copySecurity);
    if (!copiesAccount && !Copies(m_wanted.copyAttributes))
        return true;
    m_source.SetUserName(m_wanted.source);
    if (const int32_t status = m_source.ObjectErrorCode()) {
        const bool isNoUser = !copiesAccount && (status == VEV_DV_BAD_NAME || wire::MeansNoObject(status));
        appfw::ShowMessage(isNoUser ? appfw::LoadText(IDS_SOURCE_IS_NO_USER) : m_source.ErrorString());
        return false;
    }

    if (m_wanted.copyProfile) {
        m_profile = ReadProfile(m_source).value_or("");
        if (!Succeeded(m_source))
            return false;
    }
    if (m_wanted.copySecurity && !m_security.emplace().ReadFrom(m_source)) {
        m_security.reset();
        ReportSecurityNotCopied(m_source);
    }
    return true;
}

bool UserCreation::ClaimName()
{
    // Bound anew, the object would take what an earlier try has left for somebody else's user.
    if (m_claimed == m_wanted.name)
        return true;
    m_claimed.clear();
    m_names.SetASCIIName(HomeGroup::Of(m_wanted.name).FullName());
    if (!Succeeded(m_names))
        return false;
    if (!m_user.ValidateDvName(m_wanted.name)) {
        appfw::ShowMessage(IDS_INVALID_NAME);
        return false;
    }
    // A name that is taken is reported by New.
    m_user.SetUserName(m_wanted.name);
    if (m_user.ObjectErrorCode() != VEV_DV_NOT_FOUND)
        return Succeeded(m_user);
    // Bound without an answer to that question, the object refuses every step, and has to be bound again.
    if (m_user.IsAnAdministrator())
        m_claimed = m_wanted.name;
    return true;
}

bool UserCreation::Describe(const std::string& password)
{
    // An earlier try may have got as far as creating the user.
    if (m_claimed.empty() || !m_user.ObjectExists())
        m_user.New(password);
    else if (!m_user.VerifyPassword(password))
        m_user.ChangePassword({}, password);
    if (!Succeeded(m_user))
        return false;
    m_user.SetDescription(m_wanted.description);
    if (!Succeeded(m_user))
        return false;
    // For a user object this also sets MustChangePassword.
    m_user.SetForcePasswordChange(m_wanted.mustChangePassword);
    if (!Succeeded(m_user))
        return false;
    m_user.SetHasExpirationDate(false);
    if (m_wanted.expires && !SetExpiration(m_user, m_wanted.expirationDate)) {
        appfw::ShowMessage(IDS_INVALID_DATE);
        return false;
    }
    m_user.SetLoginDisabled(false);
    return Succeeded(m_user);
}

bool UserCreation::Commit()
{
    m_user.SetTypeOfSecurity(m_security ? dirvale::kUserSecurity : dirvale::kGroupSecurity);
    if (m_security && !m_security->ApplyTo(m_user)) {
        ReportSecurityNotCopied(m_user);
        // Half of the source's settings might allow more than the group's do.
        m_user.SetTypeOfSecurity(dirvale::kGroupSecurity);
    }
    m_user.CommitChanges();
    return Succeeded(m_user);
}

void UserCreation::ReportSecurityNotCopied(const dirvale::CDirvaleUserDriver& failed) const
{
    appfw::ShowMessage(appfw::SubstituteText(IDS_SECURITY_NOT_COPIED, m_wanted.source, failed.ErrorString()));
}

void UserCreation::Complete()
{
    if (!m_profile.empty() && !WriteProfile(m_user, m_profile))
        Succeeded(m_user);
    if (Copies(m_wanted.copyAttributes))
        CopyAttributes(m_wanted.collections, m_source, m_user);
    WriteAttributes();
    if (!m_wanted.nickname.empty())
        CreateNickname();
}

void UserCreation::WriteAttributes()
{
    for (const TextAttribute& attribute : m_wanted.attributes) {
        // By number, since the attribute view need not know the name.
        const dirvale::AttributeKey key{.vendor = kStandardVendor, .number = attribute.number};
        if (!attribute.text.empty() &&
            !m_user.WriteAttributeData(key, attribute.text, attribute.text.size() + 1, VEV_ATTR_STRING))
            ReportAttributeFailure(appfw::LoadText(attribute.name), m_user);
    }
}

void UserCreation::CreateNickname() const
{
    dirvale::CDirvaleNickNameDriver nickname;
    nickname.SetNickName(m_wanted.nickname);
    if (nickname.ObjectErrorCode() == VEV_DV_NOT_FOUND && nickname.New(m_user.UserName()))
        nickname.CommitChanges();
    if (nickname.ObjectErrorCode())
        appfw::ShowMessage(IDS_NICKNAME_NOT_CREATED);
}

} // namespace

bool CreateUser(CUserDocument& document, const NewUser& wanted, const std::string& password, std::string& claimed)
{
    UserCreation creation(document, wanted, claimed);
    if (!ReportingOleFailure([&] { return creation.Create(password); }))
        return false;
    ReportingOleFailure([&] {
        creation.Complete();
        return true;
    });
    return true;
}

} // namespace user

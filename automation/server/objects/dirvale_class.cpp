/*
 * Provides what the directory objects have in common: status and error text, binding a name, and
 * reading and changing class, description, administrator rights and nicknames. Binding resets
 * m_bound, opens the session and analyses the name; SetObjectClass then settles the class, and
 * most other methods rely on what these left in m_bound. Changes to the description and a
 * resignation are only marked there until a commit carries them out. FinishStatus is the usual
 * last step, turning a status into stored text and a bool.
 */
#include "automation/server/objects/dirvale_class.h"

#include "automation/server/application.h"
#include "automation/server/directory/error_text.h"
#include "automation/server/directory/nicknames.h"
#include "lib/wire/outcome.h"
#include "orvex/workstation.h"

namespace ole {
namespace {

/// From this revision on, a server tells an object's class through attributes.
constexpr uint32_t kClassAttributesRevision = 60000;

// The result is a view, so it has to be copied while the record is still there, as ReadDescription
// does.
std::string_view DescriptionIn(const VEV_ASSOC_RECORD& record)
{
    switch (record.kind) {
    case VEV_KIND_USER:
        return base::TextIn(record.user.description);
    case VEV_KIND_SERVICE:
        return base::TextIn(record.service.description);
    case VEV_KIND_LIST:
        return base::TextIn(record.list.description);
    case VEV_KIND_GROUP:
        return base::TextIn(record.group.description);
    default:
        return {};
    }
}

} // namespace

// This chooses a status but does not stop anything: calls written in the braces have all run, from
// left to right, before it starts. Of VEV_OK, VEV_DV_NAME_CUT and VEV_DV_NOT_FOUND it returns
// VEV_DV_NAME_CUT.
Status FirstFailure(std::initializer_list<Status> statuses)
{
    const auto failure = std::ranges::find_if(statuses, [](Status status) { return status != VEV_OK; });
    return failure == statuses.end() ? VEV_OK : *failure;
}

Status DeliverName(TextBuffer buffer, std::string_view name)
{
    return buffer.Assign(name) ? VEV_OK : VEV_DV_NAME_CUT;
}

bool CDirvaleClass::AlsoAnswers(REFIID id) const
{
    return id == IID_IDirvaleClass || CAutomationObject::AlsoAnswers(id);
}

void CDirvaleClass::StoreStatus(int32_t status, std::string text)
{
    m_status = status;
    m_errorText = std::move(text);
}

bool CDirvaleClass::StoreStatusOnly(Status status)
{
    // The error text is left as it was, unlike in FinishStatus, which replaces both.
    m_status = status;
    return status == VEV_OK;
}

bool CDirvaleClass::FinishStatus(int32_t status)
{
    StoreStatus(status, status ? ComputeErrorText(status) : "");
    return status == VEV_OK;
}

std::string CDirvaleClass::ComputeErrorText(int32_t status)
{
    // Formatting the text needs a session. If the user is not logged in, that is reported whatever
    // the status was; if the session fails otherwise, the text carries only the status number.
    const Status noSession = EnsureSession();
    if (noSession == VEV_NOT_LOGGED_IN)
        return App().Text(IDS_NOT_LOGGED_IN);
    return noSession ? App().Text(IDS_UNKNOWN_ERROR, {std::to_string(status)}) : FormatErrorText(status);
}

Status CDirvaleClass::AnalyseName(const std::string& name, Nicknames nicknames)
{
    // Renew passes the bound name itself.
    const std::string given = name;
    // Resetting before the session is opened means that a failure leaves the new name without any
    // data of the old object.
    ResetObject();
    m_bound.fullName = given;
    if (const Status status = EnsureSession())
        return status;
    return ole::AnalyseName(Session(), given, nicknames, m_bound);
}

Status CDirvaleClass::BindName(const std::string& name, Nicknames nicknames)
{
    const Status status = AnalyseName(name, nicknames);
    return AcceptMissing(m_bound, status);
}

Status CDirvaleClass::SetObjectClass(int32_t newClass)
{
    // The server comes first because its revision decides below how the class is read.
    if (const Status status = ReadServerInfo(Session(), m_bound.parts, m_bound.server))
        return status;

    const uint16_t type = TypeOfClass(newClass);
    if (m_bound.exists) {
        // Asked for any type, the directory would look through a nickname, and would not look for a group.
        m_bound.kind.type = type == VEV_CLASS_NICKNAME || type == VEV_CLASS_GROUP ? type : VEV_CLASS_ANY;
        return m_bound.server.revision < kClassAttributesRevision ? ReadClassFromRecord() : ReadClassFromAttributes();
    }
    // For a missing object the class is only assumed. A name analysed as a group can become only a
    // group, and one analysed as kObjectName any class but a group; anything else does not fit the
    // name.
    if (m_bound.classCode != (newClass == kGroup ? kGroup : kObjectName))
        return VEV_DV_BAD_NAME;
    m_bound.classCode = newClass;
    m_bound.kind = {type, 0, ViewClassOfType(type)};
    return VEV_OK;
}

Status CDirvaleClass::ReadClassFromRecord()
{
    VEV_ASSOC_RECORD record{};
    // The record's own name replaces the bound one here, whereas ReadDescription and VerifyName
    // read it into a local.
    if (const Status status = ReadMainRecord(Address(), record, m_bound.fullName))
        return status;
    const uint32_t type = record.kind == VEV_KIND_GROUP ? VEV_CLASS_GROUP : record.kind;
    m_bound.classCode = ClassOfType(type);
    // A negative subtype is raised to 0 before the cast, which would turn -1 into 4294967295.
    m_bound.kind = {type, static_cast<uint32_t>(std::max(SubtypeOf(record), 0)), ViewClassOfType(type)};
    return VEV_OK;
}

Status CDirvaleClass::ReadClassFromAttributes()
{
    ViewSubject& kind = m_bound.kind;
    if (const Status status = ReadValue(Address(), kTypeAttribute, kind.type))
        return status;

    Status status = ReadValue(Address(), kSubtypeAttribute, kind.subtype);
    // Groups keep this value derived from the type, since the attribute is read only for the
    // others.
    uint32_t viewClass = ViewClassOfType(kind.type);
    if (kind.type != VEV_CLASS_GROUP)
        status = ReadValue(Address(), kViewClassAttribute, viewClass);
    kind.viewClass = static_cast<int16_t>(viewClass);

    // A failure ends the binding, and a commit must not take the defaults for what it has not come to read.
    if (!status)
        m_bound.classCode = ClassOfType(kind.type);
    return status;
}

Status CDirvaleClass::ReadDescription()
{
    Status status = ReadValue(Address(), kDescriptionAttribute, m_bound.description);
    // Only a missing attribute leads on to the main record; success and other failures end here.
    if (status != VEV_ATTR_NOT_FOUND)
        return status;
    VEV_ASSOC_RECORD record{};
    std::string fullName;
    status = ReadMainRecord(Address(), record, fullName);
    m_bound.description = DescriptionIn(record);
    // A description found in neither place is no failure.
    return status == VEV_ATTR_NOT_FOUND ? VEV_OK : status;
}

Status CDirvaleClass::SetDescription(const std::string& text)
{
    // The longest text accepted has VEV_DESCRIPTION_SIZE - 1 bytes.
    if (text.size() >= VEV_DESCRIPTION_SIZE)
        return VEV_DV_TEXT_TOO_LONG;
    m_bound.description = text;
    m_bound.descriptionChanged = true;
    return VEV_OK;
}

Status CDirvaleClass::WriteDescription()
{
    if (!m_bound.descriptionChanged)
        return VEV_OK;
    // The toolkit's own call serves only users, services and lists.
    const ObjectAddress object = Address();
    const Status status = object.type == VEV_CLASS_GROUP || object.type == VEV_CLASS_NICKNAME
                              ? ReplaceValue(object, kDescriptionAttribute, m_bound.description)
                              : VevSetSDvDesc(object.session, object.name, object.type, m_bound.description.c_str());
    // After a failure the mark stays, so the next commit sends the description again.
    m_bound.descriptionChanged = status != VEV_OK;
    return status;
}

Status CDirvaleClass::TestAdministrator()
{
    // Testing also withdraws a resignation that has not been committed; SetAdministrator relies on
    // this.
    m_bound.resignationPending = false;
    if (!IsDefinite(m_bound.parts.group) || !IsDefinite(m_bound.parts.organization))
        return VEV_OK;

    NameBuffer user;
    if (const Status status = VevGetUserName(user.data()))
        return status;
    const std::string list = AdminListOf(m_bound.parts.GroupName());
    uint16_t isMember = 0;
    Status status = VevTestSDvMembership(Session(), user.c_str(), list.c_str(), VEV_MEMBER_INDIRECT, &isMember);

    // A group with no administrators, or no list of them, is anybody's. The directory has the last word on each write.
    bool isAnybodys = status == VEV_DV_NOT_FOUND;
    // Not being a member is not yet a refusal, because the list may be empty. Only a listing that
    // yields nothing and ends without an error proves that; its status replaces the one of the
    // test.
    if (!status && !isMember) {
        auto members = orvex::DirectoryListing::Members(Session(), list);
        isAnybodys = !members.Next() && !members.Status();
        status = members.Status();
    }
    // An outage tells nothing of anybody's rights.
    if (wire::IsOutage(status))
        return status;
    m_bound.isAdministrator = isAnybodys || (!status && isMember);
    // A missing list gave VEV_DV_NOT_FOUND, which is a definite answer here and not a failure.
    return isAnybodys ? VEV_OK : status;
}

Status CDirvaleClass::SetAdministrator(bool isAdministrator)
{
    if (m_bound.classCode != kGroup)
        return kReadOnly;
    if (m_bound.exists && m_bound.resignationPending)
        return TestAdministrator();
    // Nobody can appoint themselves to a group that exists.
    if (m_bound.exists && (isAdministrator || !m_bound.isAdministrator))
        return VEV_DV_ACCESS_DENIED;
    // Past the checks, an existing group can only be resigned from, which is done on commit. For a
    // group still to be created, false makes CreateGroup leave out AddAdministrators.
    m_bound.isAdministrator = isAdministrator;
    m_bound.resignationPending = !isAdministrator;
    return VEV_OK;
}

void CDirvaleClass::SetMatchString(const std::string& pattern)
{
    ClearStatus();
    m_bound.matchString = pattern;
    // The running listing was made with the old pattern, so the next read has to start a new one.
    m_bound.members.Restart();
}

void CDirvaleClass::SetNicknameScope(const std::string& scope)
{
    // The pattern serves ReadNextNickName and also decides which nicknames EraseWithNicknames
    // removes.
    m_searchPattern = PatternOfScope(scope);
}

bool CDirvaleClass::ReadNextNickName(TextBuffer name)
{
    if (!m_bound.exists)
        return FinishStatus(VEV_DV_NOT_FOUND);
    const auto next =
        m_bound.nicknames.Next(m_session, [this] { return ListNicknames(Session(), FullName(), m_searchPattern); });
    // The final test makes the result false when no name was read, even if the listing ended
    // without an error.
    return FinishStatus(next ? DeliverName(name, *next) : m_bound.nicknames.Ending()) && next;
}

Status CDirvaleClass::CreateObject(const std::function<Status()>& add, const std::function<bool()>& takeOver)
{
    const Status status = add();
    // An existing object counts as created only if an earlier try may have made it and takeOver
    // agrees. For example, a first add whose answer is lost sets mayBeCreated; the second gets
    // VEV_DV_EXISTS, and takeOver decides whether that becomes VEV_OK.
    if (status == VEV_DV_EXISTS || status == VEV_DV_GROUP_EXISTS)
        return m_bound.mayBeCreated && takeOver() ? VEV_OK : status;
    // Once set, the doubt outlasts later tries that fail for definite reasons.
    m_bound.mayBeCreated |= wire::MayBeDone(status);
    return status;
}

Status CDirvaleClass::VerifyName()
{
    // A group's name is never a nickname.
    if (m_bound.parts.item.empty())
        return VEV_OK;
    VEV_ASSOC_RECORD record{};
    std::string fullName;
    const Status status = ReadMainRecord(Address(), record, fullName);
    // A record with another name means that the bound name now leads to a different object, which
    // must not be renamed or erased in its place.
    return status || SameName(fullName, FullName()) ? status : VEV_DV_NOT_FOUND;
}

Status CDirvaleClass::RenameObject(uint16_t type, const std::string& oldName, const std::string& newName)
{
    // Whoever gives another name than the bound one means what it stands for now.
    if (const Status status = SameName(oldName, FullName()) ? VerifyName() : VEV_OK)
        return status;
    return VevRenameSDvObj(Session(), type, oldName.c_str(), newName.c_str());
}

Status CDirvaleClass::EraseWithNicknames(int32_t classCode, decltype(VevDeleteSDvUser)* erase)
{
    if (!IsBoundTo(classCode))
        return VEV_DV_NOT_FOUND;
    if (EnsureSession())
        return VEV_DV_NO_SESSION;
    // The name is verified before anything is deleted, nicknames included.
    if (const Status status = VerifyName())
        return status;
    // The nicknames go first, and a failure among them leaves the object in place, so the call can
    // be repeated. If the last step fails, the nicknames are already gone.
    const Status status = EraseNicknames(Session(), FullName(), m_searchPattern);
    return status ? status : erase(Session(), FullName().c_str());
}

} // namespace ole

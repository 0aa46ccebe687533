// The base of the automation objects: a session, the outcome of the last call, and the directory object to which
// the automation object is bound.
#pragma once

#include "automation/interfaces/interfaces.h"
#include "automation/server/attributes/attribute.h"
#include "automation/server/directory/name_walk.h"
#include "automation/server/directory/server_info.h"
#include "platform/appfw/automation/automation_object.h"

namespace ole {

using appfw::DispatchMembers;
using appfw::DispatchTable;
using appfw::Method;
using appfw::Property;
using appfw::TextBuffer;

/// All that is known of the bound object. Binding another starts from a fresh one.
struct Binding : AnalysedName {
    ViewSubject kind;
    ServerInfo server;
    std::string description;
    bool descriptionChanged = false;
    bool isAdministrator = false;
    /// The caller has asked not to be an administrator of this group.
    bool resignationPending = false;
    /// An earlier commit that failed may have created the object.
    bool mayBeCreated = false;
    int32_t memberType = kNoClass;
    std::string matchString;
    CNameWalk members;
    CNameWalk nicknames;
};

class CDirvaleClass : public appfw::CAutomationObject {
public:
    /// Stores a status with its text, for ObjectErrorCode and ErrorString. True for 0.
    bool FinishStatus(int32_t status);
    /// The setter of every read-only property.
    void RefuseWrite(const VARIANT&) { FinishStatus(kReadOnly); }
    /// The setter of every property that is not the client's to change.
    void DenyWrite(const VARIANT&) { FinishStatus(VEV_DV_ACCESS_DENIED); }

protected:
    /// ObjectErrorCode and ErrorString.
    static DispatchMembers StatusMembers();
    /// Those, the facts about the object and its server, its nicknames, its attributes and their collections.
    static DispatchMembers ObjectMembers();

    bool AlsoAnswers(REFIID id) const override;

    void ClearStatus() { StoreStatus(VEV_OK, {}); }
    void StoreStatus(int32_t status, std::string text);
    void AddToErrorText(const std::string& remark) { m_errorText += '\n' + remark; }
    /// Leaves the text of the last failure as it is.
    bool StoreStatusOnly(Status status);

    // The steps of binding a name, in their order.

    void ResetObject() { m_bound = {}; }
    /// Forgets the object bound before. A name that is still free is no failure.
    Status BindName(const std::string& name, Nicknames nicknames);
    Status AnalyseName(const std::string& name, Nicknames nicknames);
    /// Finds the object's server and its class. An object that does not exist yet is given `newClass`, provided
    /// that its name has the right shape.
    Status SetObjectClass(int32_t newClass);
    Status ReadDescription();
    Status TestAdministrator();
    void SelectFilter() { m_filter.SelectFilter(m_bound.kind); }

    bool IsBoundTo(int32_t classCode) const { return m_bound.exists && m_bound.classCode == classCode; }
    const std::string& FullName() const { return m_bound.fullName; }
    Status EnsureSession() { return m_session.Ensure(); }
    VEV_DV_SESS* Session() { return m_session.Get(); }
    ObjectAddress Address() { return {Session(), FullName().c_str(), static_cast<uint16_t>(m_bound.kind.type)}; }

    Status SetDescription(const std::string& text);
    Status WriteDescription();
    /// For groups and servers.
    Status SetAdministrator(bool isAdministrator);
    void SetMatchString(const std::string& pattern);
    /// Where nicknames are looked for. It outlives a binding.
    const std::string& NicknamePattern() const { return m_searchPattern; }
    void SetNicknameScope(const std::string& scope);
    /// Runs `add`, which creates the bound object. When there is one already, that is success only if an earlier try
    /// may have made it, and `takeOver` finds it as such a try leaves it.
    Status CreateObject(const std::function<Status()>& add, const std::function<bool()>& takeOver);
    /// Fails if the bound name has since become another object's nickname, which every request would follow.
    Status VerifyName();
    Status RenameObject(uint16_t type, const std::string& oldName, const std::string& newName);
    /// Deletes the bound object, which must be of this class, after the nicknames that point to it.
    Status EraseWithNicknames(int32_t classCode, decltype(VevDeleteSDvUser)* erase);

    CDirectorySession m_session;
    Binding m_bound;

private:
    static DispatchMembers AttributeMembers();
    static DispatchMembers CollectionMembers();
    template <typename... Own>
    static auto OnChosen(Status (CAttribute::*work)(const AttributeChoice&, Own...));
    template <typename... Own>
    static auto ChangeChosen(Status (CAttribute::*work)(const AttributeChoice&, Own...));
    template <typename Result, typename... Parameter>
    static auto OnFilter(Result (CFilter::*work)(Parameter...));

    std::string ComputeErrorText(int32_t status);
    Status ReadClassFromRecord();
    Status ReadClassFromAttributes();
    bool ReadNextNickName(TextBuffer name);

    AttributeChoice Choose(const std::string& name, int32_t vendor, int32_t number);
    Status VerifyChosen(const AttributeChoice& choice);
    bool FinishAttributeStatus(Status status);

    int32_t m_status = VEV_OK;
    std::string m_errorText;
    std::string m_searchPattern;
    CAttribute m_attribute;
    CFilter m_filter;
};

/// Makes a member of a function that returns a status: the status is stored, and the answer is whether it is 0.
template <typename Code, typename Object, typename... Parameter>
auto Reported(Code (Object::*work)(Parameter...))
{
    return [work](Object& object, Parameter... arguments) { return object.FinishStatus((object.*work)(arguments...)); };
}

/// A property whose write stores kReadOnly.
template <typename Getter>
appfw::DispatchMember ReadOnly(std::string_view name, Getter getter)
{
    return Property(name, getter, &CDirvaleClass::RefuseWrite);
}

/// The first of several statuses that is not 0. In a braced list the calls are all made, from left to right.
Status FirstFailure(std::initializer_list<Status> statuses);

/// A cut name would be another object's, so a buffer that is too short is a failure.
Status DeliverName(TextBuffer buffer, std::string_view name);

} // namespace ole

// The members that several objects have, each under an id of the object's own interface.
#include "automation/server/application.h"
#include "automation/server/directory/dates.h"
#include "automation/server/objects/dirvale_class.h"
#include "platform/base/memory.h"
#include "platform/base/wide_strings.h"

namespace ole {
namespace {

using Self = CDirvaleClass;
using Text = const std::string&;

/// The only kind of directory that there is.
constexpr int32_t kDirvaleDirectory = 1;

/// All characters of a text. Members usually take one up to its first zero, but a value may hold some.
std::string DataIn(const VARIANT& argument)
{
    const VARIANT* value = &argument;
    while (value && value->vt == (VT_BYREF | VT_VARIANT))
        value = value->pvarVal;
    const bool leadsNowhere = !value || ((value->vt & VT_BYREF) && !value->byref);
    appfw::Variant text;
    if (leadsNowhere || FAILED(VariantChangeType(&text, const_cast<VARIANT*>(value), 0, VT_BSTR)))
        throw appfw::COleException(DISP_E_TYPEMISMATCH);
    return base::Narrow({text.bstrVal, SysStringLen(text.bstrVal)});
}

} // namespace

DispatchMembers CDirvaleClass::StatusMembers()
{
    return {
        Property("ObjectErrorCode", &Self::m_status, &Self::FinishStatus),
        ReadOnly("ErrorString", &Self::m_errorText),
    };
}

DispatchMembers CDirvaleClass::ObjectMembers()
{
    DispatchMembers members{
        ReadOnly("ActiveObject", [](Self& self) { return self.m_session.IsOpen(); }),
        ReadOnly("DirectoryType", [](Self&) { return kDirvaleDirectory; }),
        ReadOnly("ObjectExists", [](Self& self) { return self.m_bound.exists; }),
        ReadOnly("ServerName", [](Self& self) { return self.m_bound.server.name; }),
        ReadOnly("ServerRevision", [](Self& self) -> int32_t { return self.m_bound.server.revision; }),
        ReadOnly("ServerRevisionString", [](Self& self) { return RevisionText(self.m_bound.server.revision); }),
        ReadOnly("ServerSerialNumber", [](Self& self) -> int32_t { return self.m_bound.server.serialNumber; }),
        Property(
            "IsAnAdministrator", [](Self& self) { return self.m_bound.isAdministrator; }, &Self::DenyWrite),
        Property(
            "Description", [](Self& self) { return self.m_bound.description; }, Reported(&Self::SetDescription)),
        Property(
            "MatchString", [](Self& self) { return self.m_bound.matchString; }, &Self::SetMatchString),
        Property(
            "InternationalCharacters", [](Self& self) { return self.m_session.IsInternational(); },
            [](Self& self, bool international) {
                self.ClearStatus();
                self.m_session.SetInternational(international);
            }),
        Method("PositionMemberAtStart",
               [](Self& self) {
                   self.m_bound.members.Restart();
                   return true;
               }),

        Property(
            "NickNameMatchString", [](Self&) { return std::string(); }, [](Self&, Text) {}),
        Property("SearchPattern", &Self::NicknamePattern, &Self::SetNicknameScope),
        Method("ReadNextNickName", &Self::ReadNextNickName),
        Method("PositionNickNameAtStart",
               [](Self& self) {
                   self.m_bound.nicknames.Restart();
                   return true;
               }),
    };
    for (const DispatchMembers& more : {StatusMembers(), AttributeMembers(), CollectionMembers()})
        members.insert(members.end(), more.begin(), more.end());
    return members;
}

AttributeChoice CDirvaleClass::Choose(Text name, int32_t vendor, int32_t number)
{
    return {Address(), m_filter.Filter(), name, vendor, number};
}

/// VerifyName, after which the attribute is the current one also when that fails: the next call may mean it as such.
Status CDirvaleClass::VerifyChosen(const AttributeChoice& choice)
{
    const Status status = VerifyName();
    if (status)
        m_attribute.Note(choice);
    return status;
}

bool CDirvaleClass::FinishAttributeStatus(Status status)
{
    if (status != kMoreFollows && status != kMoreData)
        return FinishStatus(status);
    StoreStatus(status, status == kMoreData ? App().Text(IDS_MORE_DATA) : "");
    return status == kMoreFollows;
}

/// Clients pass a member's own arguments first, then the three that choose the attribute.
template <typename... Own>
auto CDirvaleClass::OnChosen(Status (CAttribute::*work)(const AttributeChoice&, Own...))
{
    return [work](Self& self, Own... own, Text name, int32_t vendor, int32_t number) {
        return self.FinishAttributeStatus((self.m_attribute.*work)(self.Choose(name, vendor, number), own...));
    };
}

/// For members that change the attribute.
template <typename... Own>
auto CDirvaleClass::ChangeChosen(Status (CAttribute::*work)(const AttributeChoice&, Own...))
{
    return [work](Self& self, Own... own, Text name, int32_t vendor, int32_t number) {
        const AttributeChoice choice = self.Choose(name, vendor, number);
        const Status status = self.VerifyChosen(choice);
        return self.FinishStatus(status ? status : (self.m_attribute.*work)(choice, own...));
    };
}

template <typename Result, typename... Parameter>
auto CDirvaleClass::OnFilter(Result (CFilter::*work)(Parameter...))
{
    return [work](Self& self, Parameter... arguments) {
        self.ClearStatus();
        return (self.m_filter.*work)(arguments...);
    };
}

DispatchMembers CDirvaleClass::AttributeMembers()
{
    const auto size = [](uint32_t VEV_ATTR_INFO::*field) {
        return [field](Self& self) -> int32_t { return self.m_attribute.Info().*field; };
    };
    const auto time = [](uint32_t VEV_ATTR_INFO::*field) {
        return [field](Self& self) {
            self.ClearStatus();
            return FormatTimeText(self.m_attribute.Info().*field);
        };
    };
    const auto writer = [](decltype(&CAttribute::WriteAttributeData) write) {
        return [write](Self& self, int32_t count, int32_t& offset, const VARIANT& argument, Text name, int32_t vendor,
                       int32_t number, int32_t type) {
            std::string data = DataIn(argument);
            const base::WipeOnExit mayBeAPassword(data.data(), data.size());
            const AttributeChoice choice = self.Choose(name, vendor, number);
            const Status status = self.VerifyChosen(choice);
            return self.FinishStatus(status ? status : (self.m_attribute.*write)(choice, count, offset, data, type));
        };
    };

    return {
        Property(
            "AttributeName",
            [](Self& self) {
                self.ClearStatus();
                return self.m_attribute.Name();
            },
            [](Self& self, Text) { self.ClearStatus(); }),
        ReadOnly("VendorID", [](Self& self) { return self.m_attribute.VendorId(); }),
        ReadOnly("AttributeNumber", [](Self& self) { return self.m_attribute.Number(); }),
        ReadOnly("AttributeExists", [](Self& self) { return self.m_attribute.Exists(); }),
        ReadOnly("AttributeType", size(&VEV_ATTR_INFO::type)),
        ReadOnly("AttributeSize", size(&VEV_ATTR_INFO::count)),
        ReadOnly("AttributeByteSize", size(&VEV_ATTR_INFO::size)),
        ReadOnly("CreateTime", time(&VEV_ATTR_INFO::created)),
        ReadOnly("LastModifiedTime", time(&VEV_ATTR_INFO::modified)),
        ReadOnly("LastAccessedTime", time(&VEV_ATTR_INFO::accessed)),

        Method("GetAttribute", OnChosen(&CAttribute::GetAttribute)),
        Method("DeleteAttribute", ChangeChosen(&CAttribute::DeleteAttribute)),
        Method("ReadAttributeData", OnChosen(&CAttribute::ReadAttributeData)),
        Method("ReadByteAttributeData", OnChosen(&CAttribute::ReadByteAttributeData)),
        Method("ReadIntegerAttribute", OnChosen(&CAttribute::ReadIntegerAttribute)),
        Method("WriteIntegerAttribute", ChangeChosen(&CAttribute::WriteIntegerAttribute)),
        Method("WriteIntegerAttributeArray", ChangeChosen(&CAttribute::WriteIntegerAttributeArray)),
        Method("WriteAttributeData", writer(&CAttribute::WriteAttributeData)),
        Method("WriteByteAttributeData", writer(&CAttribute::WriteByteAttributeData)),
        Method("ReadIntegerAttributeArray",
               [](Self& self, int32_t& offset, int32_t& value, Text name, int32_t vendor, int32_t number) {
                   std::optional<int32_t> read;
                   self.FinishStatus(
                       self.m_attribute.ReadIntegerAttributeArray(self.Choose(name, vendor, number), offset, read));
                   value = read.value_or(value);
                   return read.has_value();
               }),
    };
}

DispatchMembers CDirvaleClass::CollectionMembers()
{
    return {
        Property("CurrentCollectionName", OnFilter(&CFilter::CurrentCollectionName),
                 OnFilter(&CFilter::SetCurrentCollectionName)),
        Property("CurrentCollectionKey", OnFilter(&CFilter::CurrentCollectionKey),
                 OnFilter(&CFilter::SetCurrentCollectionKey)),
        Method("PositionCollectionAtStart", OnFilter(&CFilter::PositionCollectionAtStart)),
        Method("ReadNextCollection", OnFilter(&CFilter::ReadNextCollection)),
        Method("PositionAttributeAtStart", OnFilter(&CFilter::PositionAttributeAtStart)),
        Method("ReadNextAttribute", OnFilter(&CFilter::ReadNextAttribute)),
        Method("RenewCollections",
               [](Self& self) {
                   self.SelectFilter();
                   return self.FinishStatus(VEV_OK);
               }),
    };
}

} // namespace ole

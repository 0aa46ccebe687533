#include "modules/user/wizard/user_copy.h"

#include "orvex/attributes.h"
#include "platform/appfw/message_box.h"

namespace user {
namespace {

using dirvale::AttributeKey;
using dirvale::CDirvaleUserDriver;

bool IsDescription(const AttributeKey& key)
{
    return key.vendor == 0 && key.number == 1;
}

/// As hexadecimal digits.
std::optional<std::string> ValueOf(CDirvaleUserDriver& user, const AttributeKey& key)
{
    return user.GetAttribute(key) ? user.ReadByteAttributeData(key, user.AttributeByteSize()) : std::nullopt;
}

void CopyAttribute(const AttributeKey& named, CDirvaleUserDriver& source, CDirvaleUserDriver& target)
{
    const AttributeKey key{.vendor = named.vendor, .number = named.number};
    const auto value = ValueOf(source, key);
    if (!value) {
        if (source.ObjectErrorCode() != VEV_ATTR_NOT_FOUND)
            ReportAttributeFailure(named.name, source);
        return;
    }
    // The directory's own attributes, such as the class, are alike already and cannot be written.
    if (!value->empty() && ValueOf(target, key) != value &&
        !target.WriteByteAttributeData(key, *value, source.AttributeType()))
        ReportAttributeFailure(named.name, target);
}

void CopyCollection(const std::string& collection, CDirvaleUserDriver& source, CDirvaleUserDriver& target)
{
    source.SetCurrentCollectionName(collection);
    if (!source.PositionAttributeAtStart())
        return;
    while (const auto attribute = source.ReadNextAttribute()) {
        if (!IsDescription(*attribute) || target.Description().empty())
            CopyAttribute(*attribute, source, target);
    }
}

} // namespace

bool CCopyUserSecurity::ApplyTo(CDirvaleUserDriver& target) const
{
    modules::SecuritySettings settings = m_settings;
    settings.password.forceChange = target.ForcePasswordChange();
    return modules::WriteSecurity(target, settings);
}

void CopyAttributes(const std::vector<std::string>& collections, CDirvaleUserDriver& source, CDirvaleUserDriver& target)
{
    for (const std::string& collection : collections)
        CopyCollection(collection, source, target);
}

void ReportAttributeFailure(const std::string& attribute, const CDirvaleUserDriver& failed)
{
    appfw::ShowMessage(attribute + ": " + failed.ErrorString());
}

} // namespace user

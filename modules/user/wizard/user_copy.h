// Gives a new user the security settings and the attributes of an existing one.
#pragma once

#include "automation/client/user_driver.h"
#include "modules/objects/security/security_settings.h"

namespace user {

/// After a failure, the object that was passed has the reason.
class CCopyUserSecurity {
public:
    bool ReadFrom(dirvale::CDirvaleUserDriver& source) { return modules::ReadSecurity(source, m_settings); }
    /// Whether the password must be changed stays the target's own affair.
    bool ApplyTo(dirvale::CDirvaleUserDriver& target) const;

private:
    modules::SecuritySettings m_settings;
};

/// Copies those attributes of the collections that the source has, and tells the user of any that fails. A
/// description that the target has already is kept.
void CopyAttributes(const std::vector<std::string>& collections, dirvale::CDirvaleUserDriver& source,
                    dirvale::CDirvaleUserDriver& target);

void ReportAttributeFailure(const std::string& attribute, const dirvale::CDirvaleUserDriver& failed);

} // namespace user

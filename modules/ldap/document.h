// The document of an LDAP service.
#pragma once

#include "modules/framework/service/service_doc.h"

namespace ldap {

class CZelLdapDoc : public modules::CZelServiceDoc {
public:
    /// Makes the configuration program open this service at its next start. False, with nothing written, while the
    /// directory cannot tell the service's address.
    bool WriteManagerSettings();
};

} // namespace ldap

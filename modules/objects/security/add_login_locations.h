// The dialog that asks for a login location: a server, perhaps one of its links, and perhaps a node on that link.
#pragma once

#include "modules/framework/control_help.h"
#include "modules/objects/object_sheet.h"
#include "modules/objects/security/security_subject.h"

namespace modules {

/// "1-0"; empty for a location that allows every link.
std::string LinkText(const dirvale::LoginLocation& place);

class CAddLoginLocs : public CModuleDialog {
public:
    struct Ids {
        UINT dialog;
        UINT server, link, node;
    };

    CAddLoginLocs(const Ids& ids, SecuritySubject& subject, const CObjectSheet& sheet);

    /// Its server is empty when none was chosen.
    const dirvale::LoginLocation& Location() const { return m_location; }

private:
    void OnInitDialog() override;
    void OnOK() override;
    void ListLinks();

    const Ids& m_ids;
    SecuritySubject& m_subject;
    const CObjectSheet& m_sheet;
    std::vector<dirvale::ServerLink> m_links;
    dirvale::LoginLocation m_location;
};

} // namespace modules

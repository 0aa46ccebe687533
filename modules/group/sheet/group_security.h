// A group as the subject of the security pages.
#pragma once

#include "modules/group/group_document.h"
#include "modules/objects/security/security_subject.h"

namespace group {

class GroupSecurity : public modules::SecuritySubjectOf<dirvale::CDirvaleContainerDriver> {
public:
    explicit GroupSecurity(CGroupDoc& document)
        : SecuritySubjectOf(document.Group(), dirvale::kGroupSecurity, dirvale::kDefaultSecurity), m_document(document)
    {
    }

    bool IsAnAdministrator() const override { return m_document.MayChange(); }

private:
    /// A group that is at the default level already shows what the directory takes for the defaults.
    modules::SecuritySettings ReadInherited() override
    {
        const bool foundSo = !HasChosen() && Choice() == modules::SecurityChoice::Inherited;
        return foundSo ? Read(modules::SecurityChoice::Own) : modules::SecuritySettings();
    }

    const CGroupDoc& m_document;
};

} // namespace group

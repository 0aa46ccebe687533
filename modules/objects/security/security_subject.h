// The user or group whose login security the three security pages of a sheet edit.
#pragma once

#include "modules/objects/object_messages.h"
#include "modules/objects/security/security_settings.h"

namespace modules {

/// "Security in effect". A user inherits from the group, and a group from the defaults.
enum class SecurityChoice {
    Inherited,
    Own,
};

class SecuritySubject {
public:
    virtual ~SecuritySubject() = default;

    virtual bool IsAnAdministrator() const = 0;
    virtual int MaximumLoginLocations() const = 0;
    /// False on failure, as for all that follow; the sheet has the reason.
    virtual bool ListLinks(const std::string& server, std::vector<dirvale::ServerLink>& links) = 0;

    /// The choice that the pages share. It is the directory's until one of them changes it.
    virtual SecurityChoice Choice() const = 0;
    /// Choosing the inherited settings replaces the object's own by a copy of them, from which later edits start.
    virtual void Choose(SecurityChoice choice) = 0;
    /// Grows with each such choice, which voids the edits made before.
    virtual int Round() const = 0;
    /// Has the next commit store the choice.
    virtual void WriteChoice() = 0;

    virtual SecuritySettings Read(SecurityChoice whose) = 0;
    virtual bool WriteOwn(const SecuritySettings& settings) = 0;
};

/// A subject that is bound to an automation object. The derived class adds what it inherits.
template <typename Driver>
class SecuritySubjectOf : public SecuritySubject {
public:
    bool IsAnAdministrator() const override { return m_object.IsAnAdministrator(); }
    int MaximumLoginLocations() const override { return m_object.MaximumLoginLocations(); }

    bool ListLinks(const std::string& server, std::vector<dirvale::ServerLink>& links) override
    {
        for (bool more = true; more;) {
            dirvale::ServerLink link;
            more = m_object.GetLANInfo(server, link);
            if (m_object.ObjectErrorCode())
                return false;
            links.push_back(link);
        }
        return true;
    }

    SecurityChoice Choice() const override { return m_choice.value_or(WrittenChoice()); }
    int Round() const override { return m_round; }

    void Choose(SecurityChoice choice) override
    {
        if (choice == SecurityChoice::Inherited) {
            m_adopted = Read(choice);
            ++m_round;
        }
        m_choice = choice;
    }

    void WriteChoice() override
    {
        if (Choice() == WrittenChoice())
            return;
        // The object would keep the settings that the commit deletes, and the next edit would store them again.
        if (Choice() == SecurityChoice::Inherited)
            WriteOwn(Read(SecurityChoice::Inherited));
        m_object.SetTypeOfSecurity(Choice() == SecurityChoice::Own ? m_ownLevel : m_inheritedLevel);
    }

    SecuritySettings Read(SecurityChoice whose) override
    {
        if (m_adopted)
            return *m_adopted;
        if (whose == SecurityChoice::Inherited)
            return ReadInherited();
        SecuritySettings settings;
        ReadSecurity(m_object, settings);
        return settings;
    }

    bool WriteOwn(const SecuritySettings& settings) override
    {
        const bool written = WriteSecurity(m_object, settings);
        if (written)
            m_adopted.reset();
        return written;
    }

    /// Commits the whole object. False after a message.
    bool CommitChanges()
    {
        m_object.CommitChanges();
        return Succeeded(m_object);
    }

protected:
    SecuritySubjectOf(Driver& object, dirvale::SecurityLevel own, dirvale::SecurityLevel inherited)
        : m_object(object), m_ownLevel(own), m_inheritedLevel(inherited)
    {
    }

    virtual SecuritySettings ReadInherited() = 0;
    /// Whether a page has made a choice yet.
    bool HasChosen() const { return m_choice.has_value(); }

private:
    SecurityChoice WrittenChoice() const
    {
        return m_object.TypeOfSecurity() == m_ownLevel ? SecurityChoice::Own : SecurityChoice::Inherited;
    }

    Driver& m_object;
    dirvale::SecurityLevel m_ownLevel;
    dirvale::SecurityLevel m_inheritedLevel;
    std::optional<SecurityChoice> m_choice;
    /// The inherited settings, until they are written to the object as its own.
    std::optional<SecuritySettings> m_adopted;
    int m_round = 0;
};

} // namespace modules

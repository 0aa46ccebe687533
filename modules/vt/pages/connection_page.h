// The base of the pages that edit a connection.
#pragma once

#include "modules/framework/control_help.h"
#include "modules/vt/document.h"
#include "platform/appfw/property_sheet.h"

namespace vt {

/// What the pages of one sheet share.
struct Editing {
    CZelVTDoc& document;
    /// Null while the wizard is on its first page.
    CVTConnection* connection = nullptr;
    /// How many connections the wizard has made: going back to the first page discards one.
    unsigned creations = 0;
    bool changed = false;
};

class CZelVTConnPg : public appfw::CPropertyPage {
public:
    const DWORD* GetHelpIds() const override { return modules::ControlHelpIds(*this); }

protected:
    CZelVTConnPg(UINT templateId, Editing& editing) : CPropertyPage(templateId), m_editing(editing) {}

    template <typename Derived = CVTConnection>
    Derived& Connection() const
    {
        return static_cast<Derived&>(*m_editing.connection);
    }

    /// Moves the members into the connection; false, after a message, when they are refused. A sheet calls it only
    /// for a page that was edited.
    virtual bool Store() { return true; }

    Editing& m_editing;

private:
    /// Back must not be refused: the connection may be gone by then.
    bool OnKillActive() override { return Sheet().IsWizard() || ReadControls(); }

    bool OnApply() override
    {
        if (IsModified() && !Store())
            return false;
        m_editing.changed |= IsModified();
        return true;
    }

    appfw::WizardStep OnWizardNext() override { return Store() ? appfw::kAdjacentPage : appfw::kStayOnPage; }
    bool OnWizardFinish() override { return Store(); }
};

} // namespace vt

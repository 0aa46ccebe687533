// What the dialogs of this library share: their place, their help, and their manners as a step of setup.
#pragma once

#include "platform/base/plain_dialog.h"
#include "setup/library/dialogs/texts.h"
#include "setup/library/setting.h"

namespace setup {

struct HelpTopic {
    DWORD context = 0;
    const char* file = "ORXSETUP.HLP";
    const char* window = "proced";
};

class SetupDialog : public base::PlainDialog {
protected:
    /// In setup mode OK and Cancel get the captions of a step of setup, and Cancel asks whether to quit.
    SetupDialog(int templateId, bool setupMode = false, HelpTopic help = {});

    /// Fills the controls.
    virtual void Load() {}
    /// Takes the controls' values; false keeps the dialog open.
    virtual bool Store() { return true; }
    /// A command from any control but OK, Cancel and Help.
    virtual void OnControl(int /*id*/, int /*notification*/) {}

    /// Says what is wrong with a control and returns the user to it. Always false.
    bool Refuse(int id, const std::string& reason) const;
    /// Stores a control's number, or refuses.
    bool TakeNumber(int id, DWORD& number) const;

    void AddToList(int id, const Strings& texts) const;
    Strings ListTexts(int id) const;
    /// Empty when nothing is selected.
    std::string ListSelection(int id) const;
    /// The index of the entry that equals the text, or LB_ERR.
    int FindInList(int id, const std::string& text) const;

private:
    void OnInit() final;
    void OnCommand(int id, int notification) final;
    void Close(int result) const;

    bool m_setupMode;
    HelpTopic m_help;
};

} // namespace setup

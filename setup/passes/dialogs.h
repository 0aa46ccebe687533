// The windows that the passes show themselves; those of the settings belong to the setup library.
#pragma once

#include "platform/base/plain_dialog.h"

#include <functional>

namespace setup {

/// A dialog in the middle of the screen, with a button for its topic of setup's help.
class PassDialog : public base::PlainDialog {
public:
    using PlainDialog::PlainDialog;

protected:
    void OnInit() override;
    void OnCommand(int id, int notification) override;

private:
    virtual void ShowHelp() const = 0;
};

class WelcomeDialog : public PassDialog {
public:
    /// Continue runs `proceed` over the dialog, which then ends with its result.
    WelcomeDialog(HMODULE resources, bool isPatch, std::function<int(HWND)> proceed);

private:
    void OnInit() override;
    void OnCommand(int id, int notification) override;
    void ShowHelp() const override;

    bool m_isPatch;
    std::function<int(HWND)> m_proceed;
};

/// Stands behind the dialogs of an installation.
class StatusDialog : public base::PlainDialog {
public:
    StatusDialog(HMODULE resources, bool isRevisionUpdate);

private:
    void OnInit() override;
    void OnCommand(int, int) override {}

    bool m_isRevisionUpdate;
};

bool AskToRestart(HMODULE resources);

} // namespace setup

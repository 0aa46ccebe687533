// Collects the objects to which a value is to be copied, and shows how each of them fares.
#pragma once

#include "attredit/dialogs/work_dialog.h"
#include "automation/interfaces/values.h"
#include "platform/appfw/list_control.h"

#include <map>

namespace attredit {

/// The caller makes the runs: WaitForCommand, then a Mark for each NextTargetName, then FinishRun.
class CPropagateDlg : public CWorkDialog {
public:
    /// Only objects of that type become targets.
    CPropagateDlg(dirvale::ClassCode objectType, const std::string& documentTitle);

    /// True when the user starts a run, false when they are done.
    bool WaitForCommand();
    /// Nothing at the end of the run, or when the user has cancelled it.
    std::optional<std::string> NextTargetName();
    void MarkInProgress(const std::string& name, std::optional<unsigned> percent = std::nullopt);
    void MarkCompleted(const std::string& name);
    void MarkFailed(const std::string& name, const std::string& reason);
    /// Whether every target now has the value, and no further name has been typed.
    bool FinishRun();

    const DWORD* GetHelpIds() const override;

private:
    struct CPropagateName {
        bool completed = false;
    };

    void OnInitDialog() override;
    void OnCancel() override;

    appfw::CListCtrl List() const;
    appfw::CProgressBar Bar() const;
    void EnableButtons() const;
    void Browse() const;
    void AddTargets();
    void AddTargetName(const std::string& name);
    void RemoveTarget(int row);
    void RemoveSelected();
    void StartOrCancel();
    void EndWait();
    void SetStatusText(const std::string& name, const appfw::Text& status) const;

    dirvale::ClassCode m_objectType;
    std::map<std::string, CPropagateName> m_targets;
    int m_nextRow = 0;
    bool m_commandGiven = false;
    bool m_running = false;
    bool m_cancelRequested = false;
    bool m_done = false;
};

} // namespace attredit

// The processing dialog: it finds the groups, runs the workers, shows their progress and offers the report.
#pragma once

#include "console/optimizer/worker.h"
#include "platform/appfw/dialog.h"

namespace optimizer {

class COptimizerDlg : public appfw::CDialog {
public:
    COptimizerDlg();
    ~COptimizerDlg() override;

    Settings& Configuration() { return m_run.settings; }

private:
    void OnInitDialog() override;
    void OnOK() override {}
    void OnCancel() override;
    void ShowHelp() override;

    bool ChooseGroups();
    void StartWorkers();
    void StopWorkers();
    void OnWorkerFinished();
    void ShowProgress();
    void ShowReport();
    std::string ReportPath() const;

    Run m_run;
    Workers m_workers;
    size_t m_unfinished = 0;
    std::string m_temporaryReport;
};

} // namespace optimizer

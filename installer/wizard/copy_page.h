#pragma once

#include "installer/engine/file_engine.h"
#include "installer/wizard/billboards.h"
#include "installer/wizard/gauge.h"
#include "installer/wizard/wizard_page.h"

namespace installer {

/// Copies the files, writes the log and creates the Program Manager items.
class CCopyPage : public CWorkingPage, private CopyObserver {
public:
    CCopyPage(CInstallApp& app, PageId id, PageId followUp);

private:
    void OnInitDialog() override;
    void PlaceWindow() override;
    bool DoWork() override;

    void OnEntry(const std::string& name) override;
    bool OnProgress(uint32_t position, const CInstallPath& destination) override;
    bool AskForDiskette(int number, const CInstallPath& file) override;
    bool AskToContinue(const std::string& entryName, const CXException& failure) override;

    CGauge m_gauge;
    BillboardSequence m_billboards;
    std::string m_shownDestination;
};

} // namespace installer

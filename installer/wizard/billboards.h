#pragma once

#include "installer/wizard/setup_dialog.h"

namespace installer {

class CInstallApp;

/// The three billboards, each shown for a third of the copy run.
class BillboardSequence {
public:
    explicit BillboardSequence(CInstallApp& app) : m_app(app) {}

    void StartBillboards(uint32_t total);
    void UpdateBillboards(uint32_t position);
    void EndBillboards() { m_current.reset(); }

private:
    CInstallApp& m_app;
    std::unique_ptr<CSetupDialog> m_current;
    int m_index = -1;
    uint32_t m_scale = 0;
};

} // namespace installer

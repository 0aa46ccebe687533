// The dialogs that edit one direct line and one dial-out. Each works on a copy, for the caller to take after OK.
#pragma once

#include "modules/framework/control_help.h"
#include "modules/vt/connections/connection.h"

namespace vt {

class CDirectParamsDlg : public modules::CModuleDialog {
public:
    explicit CDirectParamsDlg(CVTDirect line);

    const CVTDirect& Line() const { return m_line; }

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    void OnInitDialog() override;

    CVTDirect m_line;
};

class CDialOutParamsDlg : public modules::CModuleDialog {
public:
    explicit CDialOutParamsDlg(CVTDialOut line);

    /// Its speeds are those before the first that is empty.
    CVTDialOut Line() const;

private:
    void DoDataExchange(appfw::DataExchange& data) override;
    void OnInitDialog() override;
    void EnableSpeeds() const;

    /// With a speed for every row of the dialog.
    CVTDialOut m_line;
};

} // namespace vt

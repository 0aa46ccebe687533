#pragma once

#include "platform/appfw/form_view.h"

namespace attredit {

class CAttrNullView : public appfw::CFormView {
public:
    CAttrNullView();

    const DWORD* GetHelpIds() const override;

private:
    void OnInitialUpdate() override;
    void OnViewUpdate(int code, const appfw::CObject* hint) override;
    appfw::CComboBox Choice() const;
};

} // namespace attredit

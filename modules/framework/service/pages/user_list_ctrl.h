// The list of those who use a service, with the number of sessions of each.
#pragma once

#include "modules/framework/service/service_doc.h"
#include "platform/appfw/graphics.h"
#include "platform/appfw/list_control.h"

namespace modules {

class CUserListCtrl : public appfw::CListCtrl {
public:
    explicit CUserListCtrl(CZelServiceDoc& document);

    /// Once it is attached: its columns, its images, and the view that the user last chose.
    void Init();
    void OnRefresh();

private:
    int ImageOf(const std::string& name);
    void ChooseView(DWORD mode);
    void OnRightClick(const appfw::Message& contextMenu);

    CZelServiceDoc& m_document;
    dirvale::CDirvaleNameSpaceDriver m_nameSpace;
    appfw::CImageList m_smallImages;
    appfw::CImageList m_largeImages;
};

} // namespace modules

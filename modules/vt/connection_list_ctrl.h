// The list of a service's connections, with the commands that add, change and delete them.
#pragma once

#include "modules/vt/document.h"
#include "platform/appfw/graphics.h"
#include "platform/appfw/list_control.h"

namespace vt {

class CConnectionListCtrl : public appfw::CListCtrl {
public:
    /// `onChanged` runs when the selection or the connections have changed.
    CConnectionListCtrl(CZelVTDoc& document, std::function<void()> onChanged);

    /// Once it is attached: its columns and images, and the connections from the directory.
    void Init();

    /// Not while some connections could not be read.
    bool IsEditable() const { return m_document.Connections().IsComplete(); }
    bool CanEditSelection() const { return IsEditable() && SelectedRow() >= 0; }

private:
    void Load();
    void Fill(const CVTConnection* selection = nullptr);
    void OnNew();
    void OnProperties();
    void OnDelete();
    void OnRefresh();

    CZelVTDoc& m_document;
    std::function<void()> m_onChanged;
    appfw::CImageList m_smallImages;
    appfw::CImageList m_largeImages;
};

} // namespace vt

// The windows of the documents.
#pragma once

#include "attredit/resources/resource.h"
#include "attredit/views/text_views.h"
#include "platform/appfw/mdi_child.h"
#include "platform/appfw/splitter.h"

namespace attredit {

template <typename View>
class CChildFrame : public appfw::MdiChild {
    HWND CreateClient() override
    {
        return m_view.CreateView(*this, IDC_VALUE_PANE, Document()) ? m_view.Handle() : nullptr;
    }

    View m_view;
};

/// The characters of a raw value above its dump.
class CAttrSplitView : public appfw::MdiChild {
    static constexpr int kUpperHeight = 200;

    HWND CreateClient() override
    {
        // The splitter is made first because it is the parent of both panes. The first step that
        // fails ends the chain.
        if (!m_splitter.Create(*this, IDC_PANE_SPLITTER) ||
            !m_characters.CreateView(m_splitter, IDC_CHARACTER_PANE, Document()) ||
            !m_dump.CreateView(m_splitter, IDC_VALUE_PANE, Document()))
            return nullptr;
        // The upper pane gets 200 pixels but at most half the window: a client height of 300 gives
        // 150, and 600 gives 200.
        m_splitter.SetPanes(m_characters, m_dump, std::min(kUpperHeight, appfw::Height(ClientRect()) / 2));
        return m_splitter;
    }

    // Declared before the views, so that it is destroyed after them.
    appfw::Splitter m_splitter{appfw::Splitter::Arrangement::Stacked};
    CAttrAsciiView m_characters;
    CAttrHexView m_dump;
};

} // namespace attredit

// What the tree and the list have in common: the commands on an item, its context menu, and embedded objects.
#pragma once

#include "console/document/enum_document.h"

namespace console {

class CMainFrame;

class ItemPane {
protected:
    using Action = std::function<void(CDirvaleItem&)>;
    using Condition = std::function<bool(const CDirvaleItem&)>;

    /// `window` is the pane itself.
    ItemPane(appfw::CWnd& window, CMainFrame& frame, CEnumDocument& document);
    ~ItemPane() = default;

    /// The item on which a command would act; null when there is none.
    virtual CDirvaleItem* CommandItem() const = 0;

    void OnItemCommand(UINT id, Action action, Condition applies);
    /// The caption and the first menu follow the item.
    void Address(const CDirvaleItem& item) const;
    void ShowContextMenu(UINT menuId, POINT screen) const;

    CMainFrame& m_frame;
    CEnumDocument& m_model;

private:
    void AddItemCommands();
    void AddEmbeddingCommands();

    appfw::CWnd& m_window;
};

bool HasProperties(const CDirvaleItem& item);

template <int32_t kType>
bool IsOfType(const CDirvaleItem& item)
{
    return item.Type() == kType;
}

} // namespace console

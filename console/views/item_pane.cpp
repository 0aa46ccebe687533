#include "console/views/item_pane.h"

#include "console/frame/main_frame.h"
#include "console/items/optimizer_run.h"
#include "console/ole/printing.h"
#include "console/resources/resource.h"

namespace console {

bool HasProperties(const CDirvaleItem& item)
{
    return item.IsObject() && item.Type() != kOrganizationType;
}

ItemPane::ItemPane(appfw::CWnd& window, CMainFrame& frame, CEnumDocument& document)
    : m_frame(frame), m_model(document), m_window(window)
{
    AddItemCommands();
    AddEmbeddingCommands();
}

void ItemPane::OnItemCommand(UINT id, Action action, Condition applies)
{
    const auto run = [this, action] {
        // The tree would take an unfinished name when a dialog opens, and destroy the items below its pattern.
        m_frame.CancelLabelEdit();
        action(*CommandItem());
    };
    m_window.OnCommand(id, run, [this, applies] {
        const CDirvaleItem* item = CommandItem();
        return item && applies(*item);
    });
}

void ItemPane::AddItemCommands()
{
    for (const UINT id : {ID_PROPERTIES, ID_FILE_OPEN, ID_ALT_ENTER})
        OnItemCommand(id, &CDirvaleItem::ShowProperties, HasProperties);
    OnItemCommand(ID_COMMUNICATIONS, &CDirvaleItem::ShowCommInfo, IsOfType<kServerType>);
    OnItemCommand(ID_STATISTICS, &CDirvaleItem::ShowStatistics, IsOfType<kServerType>);
    OnItemCommand(
        ID_NICKNAMES, [this](CDirvaleItem& item) { item.ShowNicknames(m_model.Source().Client()); },
        &CDirvaleItem::IsObject);

    const auto hasParent = [](const CDirvaleItem& item) { return item.Parent() != nullptr; };
    OnItemCommand(
        ID_AUDIT, [this](CDirvaleItem& item) { RunOptimizer(m_model.Commands(), item, OptimizerMode::Audit); },
        hasParent);
    OnItemCommand(
        ID_OPTIMIZE, [this](CDirvaleItem& item) { RunOptimizer(m_model.Commands(), item, OptimizerMode::Optimize); },
        hasParent);
}

void ItemPane::AddEmbeddingCommands()
{
    m_window.OnCommand(ID_INSERT_OBJECT, [this] { m_model.Embedded().InsertNewObject(m_window, m_frame); });
    m_window.OnCommands(ID_OBJECT_VERB, ID_LAST_OBJECT_VERB,
                        [this](UINT id) { m_model.Embedded().SelectedIn(m_window)->DoVerb(id - ID_OBJECT_VERB); });
    m_window.OnUpdates(ID_OBJECT_VERB, ID_LAST_OBJECT_VERB,
                       [this](appfw::CommandState& state) { state.enabled = m_model.Embedded().SelectedIn(m_window); });
    m_window.OnCommand(ID_CANCEL_EMBEDDED_EDIT, [this] {
        if (CZelCntrItem* active = m_model.Embedded().ActiveIn(m_window))
            active->Close();
    });

    const auto draw = [this](HDC page) {
        if (const CZelCntrItem* selected = m_model.Embedded().SelectedIn(m_window))
            selected->Draw(page, CZelCntrItem::kPosition);
    };
    m_window.OnCommand(ID_PRINT, [draw] { Print(draw, PrinterChoice::Ask); });
    m_window.OnCommand(ID_PRINT_DIRECT, [draw] { Print(draw, PrinterChoice::AsBefore); });
    m_window.OnCommand(ID_PRINT_PREVIEW, [draw] { ShowPrintPreview(draw); });

    m_window.OnMessage(WM_SIZE, [this] {
        if (const CZelCntrItem* active = m_model.Embedded().ActiveIn(m_window))
            active->Reposition();
    });
    m_window.OnMessage(WM_SETFOCUS, [this]() -> appfw::Reply {
        // The framework cannot find the frame while the panes lie in another program's window.
        m_frame.SetActiveView(dynamic_cast<appfw::CView&>(m_window));
        const CZelCntrItem* active = m_model.Embedded().ActiveIn(m_window);
        return active && active->TakeFocus() ? appfw::Reply(0) : std::nullopt;
    });
}

void ItemPane::Address(const CDirvaleItem& item) const
{
    m_frame.ShowBrowsingTitle(item.GetName());
    m_frame.SetContextMenuId(item.GetContextMenuId());
}

void ItemPane::ShowContextMenu(UINT menuId, POINT screen) const
{
    // The choice goes to the pane that has the focus.
    m_window.Focus();
    m_frame.TrackContextMenu(menuId, screen);
}

} // namespace console

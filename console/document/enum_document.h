// The console's one document: the items behind the two panes, and which of them the user is looking at.
#pragma once

#include "console/document/browse_source.h"
#include "console/document/update_hint.h"
#include "console/items/directory_items.h"
#include "console/items/server_items.h"
#include "console/ole/embedded_objects.h"

#include "automation/client/name_space_driver.h"

namespace console {

class CEnumDocument : public appfw::CDocument {
public:
    CEnumDocument() = default;
    /// Closes all sheets, and waits a while for what they are storing.
    ~CEnumDocument() override;

    bool OnNewDocument() override;
    void OnCloseDocument() override;

    CTypeList& Types() { return m_surroundings.types; }
    const TypeImages& Images() const { return m_surroundings.images; }
    Enumerations& Reads() { return m_surroundings.enumerations; }
    ModuleCommands& Commands() { return m_surroundings.commands; }
    BrowseSource& Source() { return m_source; }
    EmbeddedObjects& Embedded() { return m_embedded; }
    CDvRootItem& DirectoryRoot() { return m_directoryRoot; }
    CSvrRootItem& ServersRoot() { return m_serversRoot; }

    /// The container that is selected in the tree and shown in the list; null during a refresh.
    CContainerItem* CurrentContainer() const { return m_current; }
    /// The one whose context menu is in use, or else the current one.
    CContainerItem* GetTargetContainer() const { return m_context ? m_context : m_current; }
    void SetCurrentContainer(CContainerItem* container);
    void SetContextContainer(CContainerItem* container) { m_context = container; }

    /// Which members of a group are shown. The categories are only kept.
    int32_t BrowseType() const { return m_browseType; }
    void SetBrowseType(int32_t mask, bool refresh);
    void SetBrowseCategories(CServiceCategoryArray categories, bool refresh);

    /// Starts reading a container, as the filter and the settings now are.
    void Enumerate(CContainerItem& container);
    void StopAllEnumerations() { Reads().StopAll(); }
    /// Reads everything on the way to the current container again.
    void Refresh();
    /// Takes an item out of the views and destroys it, and with it an organization that it leaves empty.
    void Remove(CDirvaleItem& item);

    /// A message with which a read or a command has ended. Returns a failure that the user is still to be told of.
    struct Failure {
        std::string text;
        /// The read is being tried again, so there is no need to interrupt the user.
        bool recovering;
    };
    std::optional<Failure> HandleResult(UINT message, LPARAM ticket);

    void UpdateViews(const appfw::CView* sender, Hint hint, CDirvaleItem* item = nullptr);

private:
    void ShowFilter(Hint hint);
    Failure HandleEnumError(Enumerations::Outcome outcome);
    void HandleEnumCurrent(CContainerItem& container);
    void HandlePatternDone(Enumerations::Outcome outcome);
    void HandleEnumDone(Enumerations::Outcome outcome);

    /// Loads the automation server at the start, where a failure can be told.
    dirvale::CDirvaleNameSpaceDriver m_nameSpace;
    // The items stop their sheets, which use what is declared before them.
    BrowseSource m_source;
    Surroundings m_surroundings;
    CDvRootItem m_directoryRoot{m_surroundings};
    CSvrRootItem m_serversRoot{m_surroundings};
    EmbeddedObjects m_embedded{*this};

    CContainerItem* m_current = nullptr;
    CContainerItem* m_context = nullptr;
    int32_t m_browseType = kAllMemberTypes;
    CServiceCategoryArray m_browseCategories;
};

} // namespace console

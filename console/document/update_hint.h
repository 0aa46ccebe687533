// What the document and its two panes tell each other.
#pragma once

#include "platform/appfw/document.h"

namespace console {

class CDirvaleItem;

enum class Hint {
    TypesChanged = 1,
    CategoriesChanged = 2,
    ChildrenRead = 3,
    ChildrenCurrent = 4,
    ReadFailed = 5,
    Stopped = 6,
    Explore = 7,
    /// The item is the root.
    PatternAdded = 9,
    /// From the tree: the list is to show this container. To the tree: a refresh begins (no item), or goes ahead.
    ShowContainer = 11,
    PatternSearchEnded = 12,
    /// The item is destroyed right after.
    Deleted = 13,
    PatternEdited = 14,
};

struct CUpdateViewHint : appfw::CObject {
    explicit CUpdateViewHint(CDirvaleItem* concerned) : item(concerned) {}

    CDirvaleItem* item;
};

} // namespace console

// One kind of object, and the module that administers it.
#pragma once

#include "console/plugin/module_interface.h"
#include "console/types/categories.h"
#include "platform/appfw/graphics.h"

#include <functional>
#include <string>

namespace console {

struct TypeRecord {
    int32_t typeId = kUnknownType;
    CServiceCategoryArray categories{kAnyCategory};
    /// 0 when the type cannot be created, or browsed.
    UINT newCommand = 0;
    UINT browseCommand = 0;
    /// In both image lists.
    int image = 0;
    appfw::CBitmap smallImage;
    appfw::CBitmap largeImage;
    appfw::CBitmap newButton;
    appfw::CBitmap browseButton;
    std::string description;
    std::string path;
};

/// The module is loaded when it is first called, and stays loaded. A call answers null or 0 when the module does not
/// load, lacks the export, or throws.
class CTypeItem : public TypeRecord {
public:
    explicit CTypeItem(TypeRecord record) : TypeRecord(std::move(record)) {}

    bool HasCategory(int32_t category) const;
    /// Whether the list can be restricted to this type.
    bool IsBrowseable() const;

    appfw::MessageThread* ShowWizard(const std::string& container);
    appfw::MessageThread* ShowProperties(const std::string& name);
    appfw::MessageThread* ShowCommInfo(const std::string& server);
    appfw::MessageThread* ShowStatistics(const std::string& server);
    appfw::MessageThread* ShowNicknames(const std::string& name, CDvdaClient* client);

    /// What these three return makes the call, on any thread.
    using Command = std::function<int()>;
    Command RenameDirvaleItem(const std::string& name);
    Command MoveDirvaleGroup(const std::string& group);
    /// A service whose own module cannot delete it is left to the generic one.
    Command DeleteDirvaleItem(const std::string& name, const std::string& genericServiceModule);

private:
    HMODULE GetModule();

    base::Library m_module;
    base::Library m_genericModule;
};

} // namespace console

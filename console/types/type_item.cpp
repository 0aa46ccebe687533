#include "console/types/type_item.h"

#include "platform/appfw/window.h"
#include "platform/base/guarded.h"

#include <algorithm>

namespace console {
namespace {

HMODULE LoadOnce(base::Library& library, const std::string& path)
{
    if (!library && !path.empty())
        library.Reset(LoadLibraryA(path.c_str()));
    return library.Get();
}

} // namespace

bool CTypeItem::HasCategory(int32_t category) const
{
    return std::ranges::find(categories, category) != categories.end();
}

bool CTypeItem::IsBrowseable() const
{
    return browseCommand && typeId > kNoType && typeId != kAllMemberTypes && typeId != kGroupType &&
           typeId != kOrganizationType;
}

HMODULE CTypeItem::GetModule()
{
    return LoadOnce(m_module, path);
}

template <typename Export, typename Argument>
auto CTypeItem::Call(const char* exportName, const std::string& name, Argument argument)
{
    const auto entry = base::FindExport<Export>(GetModule(), exportName);
    const decltype(entry(nullptr, argument)) failure{};
    return entry ? base::Guarded(failure, [&] { return entry(name.c_str(), argument); }) : failure;
}

appfw::MessageThread* CTypeItem::ShowWizard(const std::string& container)
{
    return Call<decltype(::ShowWizard)>("ShowWizard", container, 0);
}

appfw::MessageThread* CTypeItem::ShowProperties(const std::string& name)
{
    return Call<decltype(::ShowProperties)>("ShowProperties", name, kDefaultPage);
}

appfw::MessageThread* CTypeItem::ShowCommInfo(const std::string& server)
{
    return Call<decltype(::ShowCommInfo)>("ShowCommInfo", server, kDefaultPage);
}

appfw::MessageThread* CTypeItem::ShowStatistics(const std::string& server)
{
    return Call<decltype(::ShowStatistics)>("ShowStatistics", server, kDefaultPage);
}

appfw::MessageThread* CTypeItem::ShowNicknames(const std::string& name, CDvdaClient* client)
{
    return Call<decltype(::ShowNicknames)>("ShowNicknames", name, client);
}

int CTypeItem::RenameDirvaleItem(const std::string& name)
{
    return Call<decltype(::RenameDirvaleItem)>("RenameDirvaleItem", name, 0);
}

int CTypeItem::MoveDirvaleGroup(const std::string& group)
{
    return Call<decltype(::MoveDirvaleGroup)>("MoveDirvaleGroup", group, 0);
}

int CTypeItem::DeleteDirvaleItem(const std::string& name, const std::string& genericServiceModule)
{
    if (!GetModule())
        return 0;
    const auto exportOf = [](HMODULE module) {
        return base::FindExport<decltype(::DeleteDirvaleItem)>(module, "DeleteDirvaleItem");
    };
    auto entry = exportOf(GetModule());
    if (!entry && typeId == kServiceType)
        entry = exportOf(LoadOnce(m_genericModule, genericServiceModule));

    const appfw::WaitCursor waiting;
    return entry ? base::Guarded(IDCANCEL, [&] { return entry(name.c_str(), 0); }) : IDCANCEL;
}

} // namespace console

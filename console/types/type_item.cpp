#include "console/types/type_item.h"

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

/// The call that is still to be made. It answers null or 0 when there is no such export.
template <typename Export, typename Argument>
auto Call(HMODULE module, const char* exportName, const std::string& name, Argument argument)
{
    const auto entry = base::FindExport<Export>(module, exportName);
    return [entry, name, argument] {
        const decltype(entry(nullptr, argument)) failure{};
        return entry ? base::Guarded(failure, [&] { return entry(name.c_str(), argument); }) : failure;
    };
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

appfw::MessageThread* CTypeItem::ShowWizard(const std::string& container)
{
    return Call<decltype(::ShowWizard)>(GetModule(), "ShowWizard", container, 0)();
}

appfw::MessageThread* CTypeItem::ShowProperties(const std::string& name)
{
    return Call<decltype(::ShowProperties)>(GetModule(), "ShowProperties", name, kDefaultPage)();
}

appfw::MessageThread* CTypeItem::ShowCommInfo(const std::string& server)
{
    return Call<decltype(::ShowCommInfo)>(GetModule(), "ShowCommInfo", server, kDefaultPage)();
}

appfw::MessageThread* CTypeItem::ShowStatistics(const std::string& server)
{
    return Call<decltype(::ShowStatistics)>(GetModule(), "ShowStatistics", server, kDefaultPage)();
}

appfw::MessageThread* CTypeItem::ShowNicknames(const std::string& name, CDvdaClient* client)
{
    return Call<decltype(::ShowNicknames)>(GetModule(), "ShowNicknames", name, client)();
}

CTypeItem::Command CTypeItem::RenameDirvaleItem(const std::string& name)
{
    return Call<decltype(::RenameDirvaleItem)>(GetModule(), "RenameDirvaleItem", name, 0);
}

CTypeItem::Command CTypeItem::MoveDirvaleGroup(const std::string& group)
{
    return Call<decltype(::MoveDirvaleGroup)>(GetModule(), "MoveDirvaleGroup", group, 0);
}

CTypeItem::Command CTypeItem::DeleteDirvaleItem(const std::string& name, const std::string& genericServiceModule)
{
    constexpr char kExport[] = "DeleteDirvaleItem";
    const bool isLeft = typeId == kServiceType && GetModule() && !GetProcAddress(GetModule(), kExport);
    const HMODULE module = isLeft ? LoadOnce(m_genericModule, genericServiceModule) : GetModule();
    return Call<decltype(::DeleteDirvaleItem)>(module, kExport, name, 0);
}

} // namespace console

#include "console/items/pattern_items.h"

#include "console/plugin/settings.h"
#include "console/reading/name_parts.h"
#include "platform/base/registry.h"
#include "platform/base/strings.h"

namespace console {
namespace {

std::string ValueName(int index)
{
    return base::Format("Search%d", index);
}

} // namespace

bool CPatternItem::IsFixed() const
{
    return GetName() == kWildcard;
}

CRootItem::CRootItem(Surroundings& surroundings, TypeId type, UINT nameId, const char* section)
    : CContainerItem(surroundings, {appfw::LoadText(nameId), type}), m_key(std::string(kConsoleKey) + section)
{
}

UINT CRootItem::GetContextMenuId() const
{
    return IDR_ROOT_MENU;
}

CPatternItem* CRootItem::FindPattern(const std::string& text) const
{
    for (const auto& pattern : GetChildList()) {
        if (pattern->GetName() == text)
            return static_cast<CPatternItem*>(pattern.get());
    }
    return nullptr;
}

void CRootItem::RemovePattern(const CDirvaleItem& pattern)
{
    RemoveChild(pattern);
    SavePatterns();
}

void CRootItem::StartEnumeration()
{
    const auto key = base::RegistryKey::Open(HKEY_CURRENT_USER, m_key);
    std::vector<std::string> patterns{kWildcard};
    for (int index = 0;; ++index) {
        const std::string text = key.ReadString(ValueName(index).c_str()).value_or("");
        if (text.empty())
            return Complete(patterns);
        if (text != kWildcard)
            patterns.push_back(text);
    }
}

void CRootItem::SavePatterns() const
{
    RegDeleteKeyA(HKEY_CURRENT_USER, m_key.c_str());
    const auto key = base::RegistryKey::Create(HKEY_CURRENT_USER, m_key);
    int count = 0;
    for (const auto& pattern : GetChildList()) {
        if (pattern->GetName() != kWildcard)
            key.WriteString(ValueName(count++).c_str(), pattern->GetName());
    }
    key.WriteDword("SearchCount", count);
}

} // namespace console

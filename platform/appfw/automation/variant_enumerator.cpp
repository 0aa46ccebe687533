#include "platform/appfw/automation/variant_enumerator.h"

#include <algorithm>

namespace appfw {

HRESULT CVariantEnumerator::Advance(ULONG count, VARIANT* items, ULONG& done)
{
    done = 0;
    const HRESULT result = ComGuarded([&] {
        for (; done < count; ++done) {
            std::optional<Variant> item = NextItem();
            if (!item)
                return S_FALSE;
            if (items)
                items[done] = item->Detach();
        }
        return S_OK;
    });
    return FAILED(result) && done > 0 ? S_FALSE : result;
}

HRESULT CVariantEnumerator::Next(ULONG count, VARIANT* items, ULONG* fetched)
{
    if (!items && count > 0)
        return E_POINTER;
    std::for_each_n(items, count, [](VARIANT& item) { VariantInit(&item); });
    ULONG unasked;
    return Advance(count, items, fetched ? *fetched : unasked);
}

HRESULT CVariantEnumerator::Skip(ULONG count)
{
    ULONG skipped;
    return Advance(count, nullptr, skipped);
}

HRESULT CVariantEnumerator::Reset()
{
    return ComGuarded([&] {
        Rewind();
        return S_OK;
    });
}

HRESULT CVariantEnumerator::Clone(IEnumVARIANT** copy)
{
    if (!copy)
        return E_POINTER;
    *copy = nullptr;
    return ComGuarded([&] {
        *copy = Copy().Detach();
        return S_OK;
    });
}

} // namespace appfw

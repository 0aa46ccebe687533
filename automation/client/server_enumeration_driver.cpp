#include "automation/client/server_enumeration_driver.h"

namespace dirvale {

appfw::ComPtr<IEnumVARIANT> CDvServerEnumerationDriver::NewEnum() const
{
    return Get<appfw::ComPtr<IUnknown>>(DISPID_NEWENUM).As<IEnumVARIANT>();
}

std::vector<std::string> CDvServerEnumerationDriver::Names() const
{
    std::vector<std::string> names;
    if (const auto enumerator = NewEnum()) {
        for (const appfw::Variant& item : appfw::ItemsOf(*enumerator))
            names.push_back(appfw::ValueOf<std::string>(item));
    }
    return names;
}

} // namespace dirvale

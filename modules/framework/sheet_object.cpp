#include "modules/framework/sheet_object.h"

#include "modules/framework/module_description.h"

namespace modules {

const appfw::DispatchTable& CSheetObject::Members() const
{
    static const appfw::DispatchTable table(IShowProperties,
                                            {appfw::Method("IShowProperties", &CSheetObject::ShowProperties)});
    return table;
}

int16_t CSheetObject::ShowProperties(const std::string& name, int16_t operation)
{
    return kModule.propertySheet()->Show(name, static_cast<uint16_t>(operation));
}

} // namespace modules

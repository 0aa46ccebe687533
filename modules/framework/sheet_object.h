// The automation object through which other programs open a module's property sheet.
#pragma once

#include "modules/framework/item_sheet.h"
#include "platform/appfw/automation/server.h"

namespace modules {

inline constexpr std::string_view kShowPropertiesMembers[] = {"IShowProperties"};
inline constexpr appfw::DispatchInterface IShowProperties{
    {0x6309E784, 0x6074, 0x11CF, {0x80, 0x68, 0x02, 0x60, 0x8C, 0xAF, 0x07, 0x51}}, kShowPropertiesMembers};

/// Runs the module's `propertySheet` on the caller's thread. Serve it under a class whose interface is IShowProperties.
class CSheetObject : public appfw::CAutomationObject {
private:
    const appfw::DispatchTable& Members() const override;
    int16_t ShowProperties(const std::string& name, int16_t operation);
};

} // namespace modules

// Steps on any directory object that tell the user when they go wrong.
#pragma once

#include "automation/client/object_driver.h"
#include "orvex/attributes.h"
#include "platform/appfw/message_box.h"
#include "platform/base/wait_cursor.h"

namespace modules {

/// Whether an object's last call went well. If not, the user is told why.
bool Succeeded(const auto& object)
{
    const int32_t status = object.ObjectErrorCode();
    if (status != VEV_OK)
        appfw::ShowMessage(status == VEV_ATTR_GONE ? dirvale::kSettingsGoneText : object.ErrorString());
    return status == VEV_OK;
}

/// Whether an object that has just been bound exists and is the caller's to administer.
bool MayAdminister(const auto& object, const appfw::Text& refusal)
{
    if (!Succeeded(object))
        return false;
    const bool may = object.IsAnAdministrator();
    if (!may)
        appfw::ShowMessage(refusal);
    return may;
}

/// Enter answers No.
inline bool ConfirmDeletion(const std::string& question)
{
    return appfw::ShowMessage(question, MB_YESNO | MB_DEFBUTTON2) == IDYES;
}

bool EraseObject(auto& object)
{
    const base::WaitCursor wait;
    object.Erase();
    return Succeeded(object);
}

} // namespace modules

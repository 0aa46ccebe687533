#include "modules/objects/server_combo_box.h"

#include "automation/client/server_enumeration_driver.h"
#include "platform/appfw/automation/ole_exception.h"

namespace modules {

void FillServers(const appfw::CComboBox& box)
{
    if (box.Count() > 0)
        return;
    const appfw::WaitCursor wait;
    try {
        for (const std::string& server : dirvale::CDvServerEnumerationDriver().Names())
            box.Add(server);
    } catch (const appfw::COleException&) {
        // An enumerator has no words for its failure but the system's "Catastrophic failure".
        throw std::runtime_error("The servers could not be listed.");
    }
}

} // namespace modules

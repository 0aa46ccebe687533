// The automation object through which scripts reach the browse dialog.
#pragma once

#include "platform/appfw/automation/automation_object.h"

namespace browse {

inline constexpr std::string_view kAutoBrowseMembers[] = {"DialogTitle", "AVDFilePath", "MultipleSelections",
                                                          "Configure", "RunBrowser"};
inline constexpr appfw::DispatchInterface IAutoBrowse{
    {0x956136E6, 0xFB52, 0x11CF, {0x8A, 0x71, 0x00, 0x80, 0x5F, 0x5A, 0x0E, 0xB9}}, kAutoBrowseMembers};
inline constexpr appfw::AutomationClass kAutoBrowseClass{
    "DVBROWSE", {0x5A6DFBE0, 0xFB70, 0x11CF, {0x8A, 0x71, 0x00, 0x80, 0x5F, 0x5A, 0x0E, 0xB9}}, IAutoBrowse};

class CAutoBrowse : public appfw::CAutomationObject {
public:
    struct Properties {
        std::string dialogTitle;
        std::string avdFilePath;
        /// Only kept: RunBrowser can return no more than one name.
        bool singleSelection = true;
    };

private:
    const appfw::DispatchTable& Members() const override;

    template <auto kField>
    static appfw::DispatchMember PlainProperty(std::string_view name);

    bool GetMultipleSelections() { return !m_properties.singleSelection; }
    void SetMultipleSelections(bool multiple) { m_properties.singleSelection = !multiple; }
    void Configure();
    /// Empty when no name was chosen, for whatever reason.
    std::string RunBrowser();

    Properties m_properties;
};

} // namespace browse

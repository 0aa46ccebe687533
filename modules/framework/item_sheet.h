// The base of every property sheet and wizard of a module.
#pragma once

#include "platform/appfw/property_sheet.h"

#include <cstdint>
#include <memory>

namespace modules {

/// The operation with which the console opens a property sheet: the sheet chooses its first page.
constexpr uint16_t kDefaultOperation = 0xFFFF;

class CItemSheet : public appfw::CPropertySheet {
public:
    explicit CItemSheet(const appfw::Text& caption) : CPropertySheet(caption) {}

    /// Runs the sheet for an object, or the wizard for a container. Returns what DoModal did, or appfw::kNotShown.
    virtual int16_t Show(const std::string& name, uint16_t operation) = 0;
    /// The directory name of the object that is shown.
    virtual std::string GetItemName() const { return {}; }
    /// Every control of the current page has help; see ControlHelpIds.
    const DWORD* GetHelpIds() const override;

protected:
    virtual void AddPages() = 0;
    virtual void RemovePages() { RemoveAllPages(); }

    /// The end of every Show: adds the pages, runs the sheet from `start` or its first page, and removes them.
    int16_t RunPages(appfw::CPropertyPage* start = nullptr);

    void OnInitDialog() override;
};

using SheetMaker = std::unique_ptr<CItemSheet> (*)();

template <typename Sheet>
std::unique_ptr<CItemSheet> MakeSheet()
{
    return std::make_unique<Sheet>();
}

} // namespace modules

// The thread on which one sheet or wizard runs, so that the console stays responsive.
#pragma once

#include "modules/framework/item_sheet.h"
#include "platform/appfw/threads.h"

#include <functional>

namespace modules {

/// Posted to the thread, it raises the sheet, or the dialog that is open above it.
constexpr UINT WM_SHOW_SHEET = WM_APP + 5;

/// Outlives its sheet, until WM_QUIT: the console takes its share of the object only after the export has returned.
class CUIThread : public appfw::MessageThread {
public:
    /// Called on the thread, inside its apartment.
    using Maker = std::function<std::unique_ptr<CItemSheet>()>;

    /// The whole of a Show export. Null when there is no maker, or the thread cannot be started.
    static CUIThread* Begin(Maker makeSheet, const char* name, int operation = 0) noexcept;

    CUIThread(Maker makeSheet, std::string name, uint16_t operation);

    bool PreTranslateMessage(MSG& message) override;

private:
    bool InitInstance() override;
    void RunSheet() const;

    Maker m_makeSheet;
    std::string m_name;
    uint16_t m_operation;
};

} // namespace modules

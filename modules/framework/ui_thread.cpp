#include "modules/framework/ui_thread.h"

#include "platform/appfw/automation/com_ptr.h"
#include "platform/appfw/guarded.h"
#include "platform/base/guarded.h"
#include "platform/base/strings.h"

namespace modules {

CUIThread* CUIThread::Begin(Maker makeSheet, const char* name, int operation) noexcept
{
    if (!makeSheet)
        return nullptr;
    return base::Guarded<CUIThread*>(nullptr, [&] {
        const auto thread =
            std::make_shared<CUIThread>(makeSheet, std::string(base::OrEmpty(name)), static_cast<uint16_t>(operation));
        return thread->Start() ? thread.get() : nullptr;
    });
}

CUIThread::CUIThread(Maker makeSheet, std::string name, uint16_t operation)
    : m_makeSheet(std::move(makeSheet)), m_name(std::move(name)), m_operation(operation)
{
}

bool CUIThread::InitInstance()
{
    const appfw::OleApartment apartment;
    // A sheet that fails must not end the thread either.
    return appfw::ReportingFailure(true, [this] {
        RunSheet();
        return true;
    });
}

void CUIThread::RunSheet() const
{
    if (const auto sheet = m_makeSheet())
        sheet->Show(m_name, m_operation);
}

bool CUIThread::PreTranslateMessage(MSG& message)
{
    if (message.hwnd || message.message != WM_SHOW_SHEET)
        return false;
    if (const HWND window = appfw::FindModalWindow(MainWindow()))
        SetForegroundWindow(window);
    return true;
}

} // namespace modules

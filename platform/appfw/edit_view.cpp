#include "platform/appfw/edit_view.h"

#include "platform/appfw/document_commands.h"
#include "platform/appfw/printer.h"

namespace appfw {
namespace {

constexpr int kPointSize = 10;
constexpr int kPointsPerInch = 72;
constexpr DWORD kStyle = ES_MULTILINE | ES_AUTOHSCROLL | ES_AUTOVSCROLL | ES_NOHIDESEL | WS_HSCROLL | WS_VSCROLL;

} // namespace

CEditView::CEditView()
{
    OnOwnNotice(EN_CHANGE, [this] {
        if (!m_replacing)
            Document()->SetModified();
    });
    OnCommand(
        ID_PRINT, [this] { PrintText(Document<MdiDocument>()->Title(), GetText()); },
        [this] { return GetWindowTextLengthA(*this) > 0; });
}

bool CEditView::CreateView(HWND parent, UINT id, MdiDocument& document)
{
    if (!CreateViewWindow(WC_EDITA, kStyle, parent, id, document))
        return false;
    const int pixelsPerInch = GetDeviceCaps(ClientCanvas(*this).Get(), LOGPIXELSY);
    m_font = CFont(LOGFONTA{.lfHeight = -MulDiv(kPointSize, pixelsPerInch, kPointsPerInch),
                            .lfCharSet = DEFAULT_CHARSET,
                            .lfPitchAndFamily = FIXED_PITCH | FF_MODERN,
                            .lfFaceName = "Courier New"});
    SetFont(m_font.Get());
    // Which is as much as the control can hold.
    LimitText(0);
    return true;
}

void CEditView::ShowText(const std::string& text)
{
    m_replacing = true;
    SetText(text);
    m_replacing = false;
}

} // namespace appfw

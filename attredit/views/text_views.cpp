#include "attredit/views/text_views.h"

#include "attredit/documents/hex_doc.h"
#include "attredit/documents/string_doc.h"
#include "attredit/resources/resource.h"
#include "attredit/values/hex_text.h"
#include "platform/appfw/mdi_child.h"
#include "platform/appfw/message_box.h"

namespace attredit {

CAttrTextView::CAttrTextView()
{
    OnMessage(WM_SETFOCUS, &CAttrTextView::CatchUpWithOtherViews);
}

/// The caret and the visible part stay where they are.
void CAttrTextView::Refill()
{
    const auto [start, end] = Selection();
    const int topLine = Send(EM_GETFIRSTVISIBLELINE);
    ShowText(TextOfValue());
    Select(start, end);
    Send(EM_LINESCROLL, 0, topLine);
}

void CAttrTextView::OnViewUpdate(int, const appfw::CObject*)
{
    Refill();
    const bool wasDisabled = !IsEnabled();
    EnableWindow(*this, Document<CAttributeDoc>()->IsLoaded());
    if (const auto* window = appfw::MdiChild::Around(*this); wasDisabled && window->HasFocus())
        window->Send(WM_SETFOCUS);
}

bool CAttrTextView::CommitIfEdited()
{
    if (IsModified() && !CommitText())
        return false;
    Send(EM_SETMODIFY, FALSE);
    return true;
}

bool CAttrTextView::CommitEdits()
{
    if (CommitIfEdited())
        return true;
    appfw::MdiChild::Around(*this)->ShowView(*this);
    appfw::ShowMessage(IDS_BAD_OFFSET);
    return false;
}

/// Else what is typed here would be saved over what was typed in another window.
void CAttrTextView::CatchUpWithOtherViews() const
{
    for (appfw::CView* view : Document()->Views()) {
        if (view != this)
            static_cast<CAttrTextView*>(view)->CommitIfEdited();
    }
}

std::string CAttrStringView::TextOfValue() const
{
    return Document<CAttributeStringDoc>()->GetText();
}

bool CAttrStringView::CommitText()
{
    Document<CAttributeStringDoc>()->SetValueFromText(GetText(), *this);
    return true;
}

void CAttrDumpView::OnViewUpdate(int code, const appfw::CObject* hint)
{
    CAttrTextView::OnViewUpdate(code, hint);
    const int end = GetWindowTextLengthA(*this);
    Select(end, end);
    Send(EM_SCROLLCARET);
}

CAttrHexView::CAttrHexView()
{
    OnMessage(WM_CHAR, [this](const appfw::Message& key) -> appfw::Reply {
        if (key.wParam != '\r' && key.wParam != '\n')
            return std::nullopt;
        CommitEdits();
        return 0;
    });
}

std::string CAttrHexView::TextOfValue() const
{
    return HexDump(Document<CAttributeHexDoc>()->Bytes());
}

bool CAttrHexView::CommitText()
{
    if (!Document<CAttributeHexDoc>()->SetValueFromText(GetText(), *this))
        return false;
    Refill();
    return true;
}

bool CAttrAsciiView::OnCreate()
{
    SetReadOnly();
    return true;
}

std::string CAttrAsciiView::TextOfValue() const
{
    return CharacterDump(Document<CAttributeHexDoc>()->Bytes());
}

} // namespace attredit

#include "modules/dvda/pages/inclusion_page.h"

#include "modules/dvda/resource.h"

namespace dvda {
namespace {

/// Fills the insert "%1!d!".
std::string WithNumber(UINT text, DWORD_PTR number)
{
    char message[512] = {};
    FormatMessageA(FORMAT_MESSAGE_FROM_STRING | FORMAT_MESSAGE_ARGUMENT_ARRAY, appfw::LoadText(text).c_str(), 0, 0,
                   message, sizeof message, reinterpret_cast<va_list*>(&number));
    return message;
}

appfw::Text MessageFor(Status result, size_t line)
{
    switch (result) {
    case CInclusionChangeFile::kBadLine:
        return WithNumber(IDS_BAD_INCLUSION_LINE, line);
    case CInclusionChangeFile::kNotOpened:
        return IDS_FILE_NOT_OPENED;
    case CInclusionChangeFile::kEmptyFile:
        return IDS_EMPTY_FILE;
    case CInclusionChangeFile::kNoSession:
        return IDS_NO_DVDA_SESSION;
    default:
        return WithNumber(IDS_INCLUSIONS_FAILED, result);
    }
}

} // namespace

CDvdaInclusionPage::CDvdaInclusionPage(CZelDVDADoc& document) : CDvdaPage(IDD_INCLUSIONS, document)
{
    OnClick(IDC_ADD, [this] { Submit(&CInclusionChangeFile::AddFromFile); });
    OnClick(IDC_MODIFY, [this] { Submit(&CInclusionChangeFile::ModifyFromFile); });
    OnClick(IDC_DELETE_INCLUSIONS, [this] { Submit(&CInclusionChangeFile::DeleteFromFile); });
}

void CDvdaInclusionPage::Load()
{
    for (const UINT button : {IDC_ADD, IDC_MODIFY, IDC_DELETE_INCLUSIONS})
        Item(button).Show(MayChange());
    Item(IDC_ADMINISTRATORS_ONLY).Show(!MayChange());
}

void CDvdaInclusionPage::Submit(Status (CInclusionChangeFile::*operation)())
{
    const auto path = ChooseTextFile();
    if (!path)
        return;
    const appfw::WaitCursor wait;
    const DvdaSession session = m_document.GetDvdaSession();
    CInclusionChangeFile file(session.Get(), *path);
    if (const Status result = (file.*operation)())
        appfw::ShowMessage(MessageFor(result, file.LineNumber()), MB_ICONEXCLAMATION);
}

} // namespace dvda

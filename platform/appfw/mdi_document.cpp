#include "platform/appfw/mdi_document.h"

#include "platform/appfw/mdi_frame.h"
#include "platform/appfw/message_box.h"

namespace appfw {

MdiDocument::MdiDocument()
{
    OnCommand(ID_FILE_CLOSE, [this] {
        if (SaveModified())
            Close();
    });
}

void MdiDocument::SetNames(std::string pathName, std::string title)
{
    m_pathName = std::move(pathName);
    m_title = std::move(title);
    if (m_frame)
        m_frame->UpdateTitles();
}

bool MdiDocument::SaveModified()
{
    if (!IsModified())
        return true;
    const int answer = ShowMessage("Save changes to " + m_pathName + "?", MB_YESNOCANCEL);
    return answer == IDYES ? Save() : answer == IDNO;
}

void MdiDocument::Close()
{
    for (MdiChild* window : m_frame->WindowsOf(*this))
        m_frame->CloseWindow(*window);
}

} // namespace appfw

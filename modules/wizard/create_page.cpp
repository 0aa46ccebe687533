#include "modules/wizard/create_page.h"

#include "modules/wizard/resource.h"
#include "platform/appfw/graphics.h"

namespace wizard {

CCreatePage::CCreatePage(modules::CZelServiceDoc& document, const Layout& layout)
    : CWizardPage(IDD_NEW_CREATE, document), m_layout(layout)
{
}

bool CCreatePage::OnSetActive()
{
    if (m_created) {
        OfferFinish();
        return true;
    }
    EnableItem(m_layout.startBox);
    Item(m_layout.startBox).Show(CanBeStarted());
    Item<appfw::CListBox>(m_layout.statusList).Clear();
    AddStatusLine(appfw::FormatText(m_layout.nameLine, m_document.GetServiceName()));
    AddStatusLine(appfw::FormatText(m_layout.descriptionLine, m_document.GetDescription()));
    ListChoices();
    AllowNext();
    return true;
}

void CCreatePage::ListProgram(const VEV_PROG_DESC& program) const
{
    const ProgramLines& lines = m_layout.program;
    const auto [count, isEnabled] = program.flags;
    AddStatusLine(appfw::FormatText(lines.name, std::string(base::TextIn(program.name))));
    AddStatusLine(appfw::FormatText(lines.description, std::string(base::TextIn(program.description))));
    AddStatusLine(appfw::FormatText(lines.category, unsigned{program.type}));
    AddStatusLine(appfw::FormatText(lines.count, unsigned{count}));
    AddStatusLine(isEnabled ? lines.enabled : lines.disabled);
    AddStatusLine(appfw::FormatText(lines.directory, std::string(base::TextIn(program.text))));
}

appfw::WizardStep CCreatePage::OnWizardNext()
{
    if (m_configured)
        return appfw::kStayOnPage;
    const appfw::WaitCursor wait;
    EnableItem(m_layout.startBox, false);
    if (!m_created && !Create())
        return appfw::kStayOnPage;
    m_configured = Configure();
    if (!m_configured)
        return appfw::kStayOnPage;
    OnCreated(IsChecked(m_layout.startBox) && CanBeStarted());
    OfferFinish();
    return appfw::kStayOnPage;
}

bool CCreatePage::Create()
{
    AddStatusLine(IDS_CREATING);
    if (m_document.CreateDirvaleService() != VEV_OK) {
        AddStatusLine(m_document.GetErrorString());
        return false;
    }
    m_created = true;
    AddStatusLine(IDS_CREATED);
    // Going back would only lead to a second service.
    Sheet().SetWizardButtons(PSWIZB_NEXT);
    return true;
}

void CCreatePage::OfferFinish() const
{
    Sheet().SetWizardButtons(PSWIZB_FINISH);
    Sheet().SetFinishText(m_layout.finish);
    // The focus would stay on Next, which is now hidden, and a second press of that does not mean Finish.
    Item(m_layout.statusList).Focus();
    // Nor does a second Enter that was pressed while the service was created.
    for (MSG key; PeekMessageA(&key, nullptr, WM_KEYDOWN, WM_KEYDOWN, PM_REMOVE | PM_QS_INPUT);) {
    }
}

void CCreatePage::AddStatusLine(const appfw::Text& line) const
{
    const auto list = Item<appfw::CListBox>(m_layout.statusList);
    const int width = appfw::ClientCanvas(list).Measure(line.str() + ' ').cx;
    if (width > list.Send(LB_GETHORIZONTALEXTENT))
        list.Send(LB_SETHORIZONTALEXTENT, width);
    list.Add(line);
    const int linesInView = appfw::Height(list.ClientRect()) / std::max<int>(list.Send(LB_GETITEMHEIGHT), 1);
    list.Send(LB_SETTOPINDEX, std::max(list.Count() - linesInView, 0));
    list.PaintNow();
}

} // namespace wizard

#include "console/ole/container_frame.h"

#include "console/ole/shared_menu.h"
#include "console/resources/resource.h"
#include "platform/appfw/automation/ole_exception.h"
#include "platform/base/wide_strings.h"

namespace console {
namespace {

constexpr int kFileGroup = 0;

} // namespace

void* ContainerFrame::AlsoAs(REFIID id)
{
    return id == IID_IOleWindow || id == IID_IOleInPlaceUIWindow ? static_cast<IOleInPlaceFrame*>(this) : nullptr;
}

void ContainerFrame::Describe(OLEINPLACEFRAMEINFO& information) const
{
    information.fMDIApp = FALSE;
    information.hwndFrame = m_frame;
    information.haccel = LoadAcceleratorsA(appfw::ThisModule().Holding(RT_ACCELERATOR, IDR_CONTAINER_IN_PLACE),
                                           MAKEINTRESOURCEA(IDR_CONTAINER_IN_PLACE));
    information.cAccelEntries = CopyAcceleratorTableA(information.haccel, nullptr, 0);
}

STDMETHODIMP ContainerFrame::InsertMenus(HMENU shared, OLEMENUGROUPWIDTHS* widths)
{
    return appfw::ComGuarded([&] {
        m_sharedPart = appfw::CMenu::Load(IDR_CONTAINER_IN_PLACE);
        *widths = {};
        widths->width[kFileGroup] = LendSubmenus(m_sharedPart, shared, 0);
        return S_OK;
    });
}

STDMETHODIMP ContainerFrame::SetMenu(HMENU shared, HOLEMENU descriptor, HWND activeObject)
{
    ::SetMenu(m_frame, shared ? shared : m_ownMenu);
    OleSetMenuDescriptor(shared ? descriptor : nullptr, m_frame, activeObject, nullptr, nullptr);
    return S_OK;
}

STDMETHODIMP ContainerFrame::RemoveMenus(HMENU shared)
{
    return appfw::ComGuarded([&] {
        TakeSubmenusBack(m_sharedPart, shared);
        return S_OK;
    });
}

STDMETHODIMP ContainerFrame::SetStatusText(const wchar_t* text)
{
    return appfw::ComGuarded([&] {
        m_frame.Status().ShowPrompt(text ? std::optional(base::Narrow(text)) : std::nullopt);
        return S_OK;
    });
}

STDMETHODIMP ContainerFrame::TranslateAccelerator(MSG*, WORD command)
{
    return m_frame.Post(WM_COMMAND, command) ? S_OK : S_FALSE;
}

} // namespace console

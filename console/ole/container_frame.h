// The main window, as an embedded object sees it while it is active in place.
#pragma once

#include "console/ole/com_parts.h"
#include "platform/appfw/frame.h"

namespace console {

/// It shares its menu bar, and keeps its borders for its own toolbars.
class ContainerFrame : public ComParts<IOleInPlaceFrame> {
public:
    explicit ContainerFrame(appfw::Frame& frame) : m_frame(frame), m_ownMenu(frame.Menu().Get()) {}

    void Describe(OLEINPLACEFRAMEINFO& information) const;

    STDMETHODIMP GetWindow(HWND* window) override { return Give(window, m_frame.Handle()); }
    STDMETHODIMP ContextSensitiveHelp(BOOL) override { return S_OK; }
    STDMETHODIMP GetBorder(RECT*) override { return INPLACE_E_NOTOOLSPACE; }
    STDMETHODIMP RequestBorderSpace(const BORDERWIDTHS*) override { return INPLACE_E_NOTOOLSPACE; }
    STDMETHODIMP SetBorderSpace(const BORDERWIDTHS* widths) override { return widths ? OLE_E_INVALIDRECT : S_OK; }
    STDMETHODIMP SetActiveObject(IOleInPlaceActiveObject*, const wchar_t*) override { return S_OK; }
    STDMETHODIMP InsertMenus(HMENU shared, OLEMENUGROUPWIDTHS* widths) override;
    STDMETHODIMP SetMenu(HMENU shared, HOLEMENU descriptor, HWND activeObject) override;
    STDMETHODIMP RemoveMenus(HMENU shared) override;
    STDMETHODIMP SetStatusText(const wchar_t* text) override;
    STDMETHODIMP EnableModeless(BOOL enable) override
    {
        m_frame.Bars().EnablePalettes(enable);
        return S_OK;
    }
    STDMETHODIMP TranslateAccelerator(MSG*, WORD command) override;

private:
    void* AlsoAs(REFIID id) override;

    appfw::Frame& m_frame;
    HMENU m_ownMenu;
    appfw::CMenu m_sharedPart;
};

} // namespace console

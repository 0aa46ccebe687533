// A program in which the console can be active in place, and which lets it have room for its toolbar.
#pragma once

#include "console/ole/com_parts.h"
#include "platform/base/handle.h"

#include <string>

namespace console {

class Container : public ComParts<IOleClientSite, IOleInPlaceSite, IOleInPlaceFrame> {
public:
    static constexpr RECT kPosition{80, 80, 500, 350};

    const base::Handle<HWND, DestroyWindow> window{CreateWindowA(
        "Static", "Container", WS_OVERLAPPEDWINDOW | WS_VISIBLE, 0, 0, 640, 480, nullptr, nullptr, nullptr, nullptr)};
    BORDERWIDTHS border{};
    std::wstring statusText;

    STDMETHODIMP SaveObject() override { return S_OK; }
    STDMETHODIMP GetMoniker(DWORD, DWORD, IMoniker** moniker) override { return Give(moniker, nullptr, E_NOTIMPL); }
    STDMETHODIMP GetContainer(IOleContainer** container) override { return Give(container, nullptr, E_NOINTERFACE); }
    STDMETHODIMP ShowObject() override { return S_OK; }
    STDMETHODIMP OnShowWindow(BOOL) override { return S_OK; }
    STDMETHODIMP RequestNewObjectLayout() override { return E_NOTIMPL; }

    STDMETHODIMP GetWindow(HWND* result) override { return Give(result, window.Get()); }
    STDMETHODIMP ContextSensitiveHelp(BOOL) override { return S_OK; }
    STDMETHODIMP CanInPlaceActivate() override { return S_OK; }
    STDMETHODIMP OnInPlaceActivate() override { return S_OK; }
    STDMETHODIMP OnUIActivate() override { return S_OK; }
    STDMETHODIMP GetWindowContext(IOleInPlaceFrame** frame, IOleInPlaceUIWindow** document, RECT* position, RECT* clip,
                                  OLEINPLACEFRAMEINFO* information) override
    {
        AddRef();
        *frame = this;
        *document = nullptr;
        *position = *clip = kPosition;
        *information = {sizeof *information, FALSE, window.Get()};
        return S_OK;
    }
    STDMETHODIMP Scroll(SIZE) override { return S_FALSE; }
    STDMETHODIMP OnUIDeactivate(BOOL) override { return S_OK; }
    STDMETHODIMP OnInPlaceDeactivate() override { return S_OK; }
    STDMETHODIMP DiscardUndoState() override { return S_OK; }
    STDMETHODIMP DeactivateAndUndo() override { return S_OK; }
    STDMETHODIMP OnPosRectChange(const RECT*) override { return S_OK; }

    STDMETHODIMP GetBorder(RECT* area) override { return GetClientRect(window.Get(), area) ? S_OK : E_FAIL; }
    STDMETHODIMP RequestBorderSpace(const BORDERWIDTHS*) override { return S_OK; }
    STDMETHODIMP SetBorderSpace(const BORDERWIDTHS* widths) override
    {
        return Give(&border, widths ? *widths : RECT{});
    }
    STDMETHODIMP SetActiveObject(IOleInPlaceActiveObject*, const wchar_t*) override { return S_OK; }
    STDMETHODIMP InsertMenus(HMENU, OLEMENUGROUPWIDTHS*) override { return E_NOTIMPL; }
    STDMETHODIMP SetMenu(HMENU, HOLEMENU, HWND) override { return S_OK; }
    STDMETHODIMP RemoveMenus(HMENU) override { return S_OK; }
    STDMETHODIMP SetStatusText(const wchar_t* text) override { return Give(&statusText, text ? text : L""); }
    STDMETHODIMP EnableModeless(BOOL) override { return S_OK; }
    STDMETHODIMP TranslateAccelerator(MSG*, WORD) override { return S_FALSE; }

private:
    void* AlsoAs(REFIID) override { return nullptr; }
};

} // namespace console

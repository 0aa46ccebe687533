// The four edges of a window, along which the user can drag its toolbars, and from which they can be torn off.
#pragma once

#include "platform/appfw/palette_window.h"
#include "platform/base/registry.h"

#include <array>
#include <list>
#include <vector>

namespace appfw {

enum class Edge {
    Top,
    Bottom,
    Left,
    Right,
};

class Dock {
public:
    /// `layOut` is called when the bars need other room than before, and is to call Layout.
    Dock(CWnd& frame, std::function<void()> layOut);

    /// The bars then lie along the edges of another window, which may be another program's. Call it first.
    void UseEdgesOf(HWND host) { m_host = host; }

    /// Puts a toolbar after those already at that edge, taking it from where it was.
    void Place(Toolbar& toolbar, Edge edge);
    /// Takes a toolbar that was placed before into a window of its own, which Show then shows.
    void Float(Toolbar& toolbar, const RECT& screenBounds);
    /// Nothing while it floats.
    std::optional<Edge> EdgeOf(const Toolbar& toolbar) const;
    const std::vector<Toolbar*>& Toolbars() const { return m_toolbars; }

    bool IsShown(const Toolbar& toolbar) const;
    void Show(const Toolbar& toolbar, bool show);

    /// Floating toolbars take no input while a dialog or message box waits for the user. Where the bars lie along the
    /// edges of another program's window, that has to tell.
    void EnablePalettes(bool enable) const;

    /// Takes the edges of `area` and returns what is left.
    RECT Layout(RECT area) const;
    /// Destroys the bars with their toolbars.
    void Clear();

    void Save(const base::RegistryKey& key) const;
    void Restore(const base::RegistryKey& key);

private:
    struct Band {
        Edge edge;
        int index;
    };

    const CWnd& Bar(Edge edge) const { return m_bars[static_cast<size_t>(edge)]; }
    HWND Host() const { return m_host ? m_host : m_frame.Handle(); }
    void CreateBar(Edge edge);
    std::optional<Band> Find(const Toolbar& toolbar) const;
    const PaletteWindow* PaletteOf(const Toolbar& toolbar) const;
    REBARBANDINFOA Describe(Band band) const;
    Toolbar* WithId(UINT id) const;
    void TakeOut(Toolbar& toolbar);
    void Insert(Toolbar& toolbar, Edge edge, UINT style, UINT length);
    std::optional<Edge> EdgeNear(POINT screen, const Toolbar& toolbar) const;
    void Drop(Toolbar& toolbar);
    void OnRequest(const Message& message);

    CWnd& m_frame;
    HWND m_host = nullptr;
    std::function<void()> m_layOut;
    std::array<CWnd, 4> m_bars;
    std::list<PaletteWindow> m_palettes;
    RECT m_sizeBeforeDrag{};
    std::vector<Toolbar*> m_toolbars;
};

} // namespace appfw

// The four edges of a frame, along which the user can drag its toolbars.
#pragma once

#include "platform/appfw/toolbar.h"
#include "platform/base/registry.h"

#include <array>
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
    explicit Dock(CWnd& frame) : m_frame(frame) {}

    /// Puts a toolbar after those already at that edge, taking it from where it was.
    void Place(Toolbar& toolbar, Edge edge);
    Edge EdgeOf(const Toolbar& toolbar) const;
    const std::vector<Toolbar*>& Toolbars() const { return m_toolbars; }

    bool IsShown(const Toolbar& toolbar) const;
    void Show(const Toolbar& toolbar, bool show);

    /// Takes the edges of `area` and returns what is left.
    RECT Layout(RECT area) const;
    /// Moves the toolbar with this id, whose drag has ended, to the edge at which the mouse is.
    void Drop(UINT toolbarId);

    void Save(const base::RegistryKey& key) const;
    void Restore(const base::RegistryKey& key);

private:
    struct Band {
        Edge edge;
        int index;
    };

    const CWnd& Bar(Edge edge) const { return m_bars[static_cast<size_t>(edge)]; }
    void CreateBar(Edge edge);
    std::optional<Band> Find(const Toolbar& toolbar) const;
    REBARBANDINFOA Describe(Band band) const;
    Toolbar* WithId(UINT id) const;
    void Insert(Toolbar& toolbar, Edge edge, UINT style, UINT length);

    CWnd& m_frame;
    std::array<CWnd, 4> m_bars;
    std::vector<Toolbar*> m_toolbars;
};

} // namespace appfw

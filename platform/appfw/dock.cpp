#include "platform/appfw/dock.h"

#include "platform/base/strings.h"

#include <algorithm>

namespace appfw {
namespace {

constexpr Edge kEdges[] = {Edge::Top, Edge::Bottom, Edge::Left, Edge::Right};
/// How near to an edge of the frame a toolbar must be let go to move there.
constexpr int kDropDistance = 48;
constexpr UINT kAllSpareRoom = 10'000;
constexpr UINT kKeptStyles = RBBS_BREAK | RBBS_HIDDEN;
constexpr char kBandsValue[] = "Toolbars";

/// One toolbar's line in the saved state: four numbers with commas between them.
struct SavedBand {
    UINT id;
    Edge edge;
    UINT style;
    UINT length;
};

std::optional<SavedBand> ParseBand(std::string_view line)
{
    std::vector<UINT> numbers;
    for (const std::string_view field : base::Split(line, ',')) {
        const auto number = base::ParseUnsigned(field);
        if (!number)
            return std::nullopt;
        numbers.push_back(*number);
    }
    if (numbers.size() != 4 || numbers[1] >= std::size(kEdges))
        return std::nullopt;
    return SavedBand{numbers[0], kEdges[numbers[1]], numbers[2] & kKeptStyles, numbers[3]};
}

bool IsVertical(Edge edge)
{
    return edge == Edge::Left || edge == Edge::Right;
}

RECT Strip(RECT area, Edge edge, int thickness)
{
    switch (edge) {
    case Edge::Top:
        return {area.left, area.top, area.right, area.top + thickness};
    case Edge::Bottom:
        return {area.left, area.bottom - thickness, area.right, area.bottom};
    case Edge::Left:
        return {area.left, area.top, area.left + thickness, area.bottom};
    default:
        return {area.right - thickness, area.top, area.right, area.bottom};
    }
}

} // namespace

void Dock::CreateBar(Edge edge)
{
    constexpr DWORD kStyle = WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_CLIPCHILDREN | RBS_VARHEIGHT |
                             RBS_BANDBORDERS | CCS_NORESIZE | CCS_NODIVIDER | CCS_NOPARENTALIGN;
    m_bars[static_cast<size_t>(edge)].Create({.className = REBARCLASSNAMEA,
                                              .style = kStyle | (IsVertical(edge) ? CCS_VERT : 0),
                                              .bounds = Strip(m_frame.ClientRect(), edge, 0),
                                              .parent = m_frame});
}

std::optional<Dock::Band> Dock::Find(const Toolbar& toolbar) const
{
    for (const Edge edge : kEdges) {
        const int index = Bar(edge).Handle() ? Bar(edge).Send(RB_IDTOINDEX, toolbar.Id()) : -1;
        if (index >= 0)
            return Band{edge, index};
    }
    return std::nullopt;
}

REBARBANDINFOA Dock::Describe(Band band) const
{
    REBARBANDINFOA info{.cbSize = REBARBANDINFOA_V3_SIZE, .fMask = RBBIM_ID | RBBIM_STYLE | RBBIM_SIZE};
    Bar(band.edge).Send(RB_GETBANDINFOA, band.index, &info);
    return info;
}

Toolbar* Dock::WithId(UINT id) const
{
    const auto found = std::ranges::find(m_toolbars, id, &Toolbar::Id);
    return found == m_toolbars.end() ? nullptr : *found;
}

void Dock::Insert(Toolbar& toolbar, Edge edge, UINT style, UINT length)
{
    if (toolbar.IsHorizontalOnly() && IsVertical(edge))
        edge = Edge::Top;
    if (const auto band = Find(toolbar))
        Bar(band->edge).Send(RB_DELETEBAND, band->index);
    else
        m_toolbars.push_back(&toolbar);
    if (!Bar(edge).Handle())
        CreateBar(edge);

    const SIZE size = toolbar.Arrange(IsVertical(edge));
    const REBARBANDINFOA info{.cbSize = REBARBANDINFOA_V3_SIZE,
                              .fMask = RBBIM_ID | RBBIM_STYLE | RBBIM_SIZE | RBBIM_CHILD | RBBIM_CHILDSIZE,
                              .fStyle = RBBS_GRIPPERALWAYS | (style & RBBS_BREAK),
                              .hwndChild = toolbar,
                              .cxMinChild = static_cast<UINT>(IsVertical(edge) ? size.cy : size.cx),
                              .cyMinChild = static_cast<UINT>(IsVertical(edge) ? size.cx : size.cy),
                              .cx = length,
                              .wID = toolbar.Id()};
    Bar(edge).Send(RB_INSERTBANDA, -1, &info);
    Show(toolbar, !(style & RBBS_HIDDEN));
}

void Dock::Place(Toolbar& toolbar, Edge edge)
{
    // The toolbars stand close together when the last one alone asks for the spare room.
    for (int index = 0, count = Bar(edge).Send(RB_GETBANDCOUNT); index < count; ++index) {
        REBARBANDINFOA info = Describe({edge, index});
        info.fMask = RBBIM_SIZE;
        if (std::exchange(info.cx, 0) == kAllSpareRoom)
            Bar(edge).Send(RB_SETBANDINFOA, index, &info);
    }
    Insert(toolbar, edge, 0, kAllSpareRoom);
}

Edge Dock::EdgeOf(const Toolbar& toolbar) const
{
    const auto band = Find(toolbar);
    return band ? band->edge : Edge::Top;
}

bool Dock::IsShown(const Toolbar& toolbar) const
{
    const auto band = Find(toolbar);
    return band && !(Describe(*band).fStyle & RBBS_HIDDEN);
}

void Dock::Show(const Toolbar& toolbar, bool show)
{
    if (const auto band = Find(toolbar))
        Bar(band->edge).Send(RB_SHOWBAND, band->index, show);
}

RECT Dock::Layout(RECT area) const
{
    for (const Edge edge : kEdges) {
        const CWnd& bar = Bar(edge);
        if (!bar.Handle())
            continue;
        const bool used = std::ranges::any_of(
            m_toolbars, [&](const Toolbar* toolbar) { return EdgeOf(*toolbar) == edge && IsShown(*toolbar); });
        bar.Show(used);
        if (!used)
            continue;
        // How many rows the toolbars need depends on the length that they get.
        bar.SetBounds(Strip(area, edge, bar.Send(RB_GETBARHEIGHT)));
        const RECT taken = Strip(area, edge, bar.Send(RB_GETBARHEIGHT));
        bar.SetBounds(taken);
        const RECT whole = area;
        SubtractRect(&area, &whole, &taken);
    }
    return area;
}

void Dock::Drop(UINT toolbarId)
{
    Toolbar* const toolbar = WithId(toolbarId);
    if (!toolbar)
        return;
    POINT cursor{};
    GetCursorPos(&cursor);
    cursor = m_frame.ToClient(cursor);

    const Edge present = EdgeOf(*toolbar);
    const auto isNear = [&](Edge edge) {
        const RECT zone = Strip(m_frame.ClientRect(), edge, kDropDistance);
        return PtInRect(&zone, cursor) && !(toolbar->IsHorizontalOnly() && IsVertical(edge));
    };
    if (const auto edge = std::ranges::find_if(kEdges, isNear); edge != std::end(kEdges) && !isNear(present))
        Place(*toolbar, *edge);
}

void Dock::Save(const base::RegistryKey& key) const
{
    std::vector<std::string> lines;
    for (const Edge edge : kEdges) {
        for (int index = 0, count = Bar(edge).Send(RB_GETBANDCOUNT); index < count; ++index) {
            const REBARBANDINFOA info = Describe({edge, index});
            lines.push_back(
                base::Format("%u,%d,%u,%u", info.wID, static_cast<int>(edge), info.fStyle & kKeptStyles, info.cx));
        }
    }
    key.WriteStrings(kBandsValue, lines);
}

void Dock::Restore(const base::RegistryKey& key)
{
    for (const std::string& line : key.ReadStrings(kBandsValue).value_or(std::vector<std::string>())) {
        const auto saved = ParseBand(line);
        if (Toolbar* toolbar = saved ? WithId(saved->id) : nullptr)
            Insert(*toolbar, saved->edge, saved->style, saved->length);
    }
}

} // namespace appfw

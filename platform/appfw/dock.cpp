#include "platform/appfw/dock.h"

#include "platform/base/strings.h"

#include <algorithm>

namespace appfw {
namespace {

constexpr Edge kEdges[] = {Edge::Top, Edge::Bottom, Edge::Left, Edge::Right};
/// How near to an edge of the frame a toolbar must be let go to move there.
constexpr int kDropDistance = 32;
constexpr UINT kAllSpareRoom = 10'000;
constexpr UINT kKeptStyles = RBBS_BREAK | RBBS_HIDDEN;
constexpr char kBandsValue[] = "Toolbars";
constexpr char kPalettesValue[] = "FloatingToolbars";

/// What a toolbar's window asks for. It is posted, because that window is not done with the toolbar yet.
enum class Request {
    Drop,
    Dock,
};

UINT RequestMessage()
{
    static const UINT id = RegisterWindowMessageA("OrvexMoveToolbar");
    return id;
}

void PostRequest(const CWnd& frame, UINT toolbarId, Request request)
{
    frame.Post(RequestMessage(), toolbarId, static_cast<LPARAM>(request));
}

/// The saved state has a line for each toolbar: numbers with commas between them. Damaged lines are left out.
template <size_t kCount>
std::vector<std::array<UINT, kCount>> ReadLines(const base::RegistryKey& key, const char* value)
{
    std::vector<std::array<UINT, kCount>> lines;
    for (const std::string& line : key.ReadStrings(value).value_or(std::vector<std::string>())) {
        const auto fields = base::Split(line, ',');
        const auto isNumber = [](std::string_view field) { return base::ParseUnsigned(field).has_value(); };
        if (fields.size() == kCount && std::ranges::all_of(fields, isNumber))
            std::ranges::transform(fields, lines.emplace_back().begin(),
                                   [](std::string_view field) { return *base::ParseUnsigned(field); });
    }
    return lines;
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

Dock::Dock(CWnd& frame, std::function<void()> layOut) : m_frame(frame), m_layOut(std::move(layOut))
{
    frame.OnMessage(RequestMessage(), [this](const Message& message) { OnRequest(message); });
    frame.OnMessage(WM_ENABLE, [this](const Message& message) { EnablePalettes(message.wParam); });
    frame.OnMessage(WM_NOTIFY, [this](const Message& message) {
        if (const UINT code = message.Record<NMHDR>().code; code == RBN_HEIGHTCHANGE)
            m_layOut();
        else if (code == RBN_ENDDRAG)
            PostRequest(m_frame, message.Record<NMREBAR>().wID, Request::Drop);
    });
}

void Dock::CreateBar(Edge edge)
{
    constexpr DWORD kStyle = WS_CHILD | WS_VISIBLE | WS_CLIPSIBLINGS | WS_CLIPCHILDREN | RBS_VARHEIGHT |
                             RBS_BANDBORDERS | CCS_NORESIZE | CCS_NODIVIDER | CCS_NOPARENTALIGN;
    m_bars[static_cast<size_t>(edge)].Create({.className = REBARCLASSNAMEA,
                                              .style = kStyle | (IsVertical(edge) ? CCS_VERT : 0),
                                              .bounds = Strip(CWnd(Host()).ClientRect(), edge, 0),
                                              .parent = m_frame});
    if (m_host) {
        SetParent(Bar(edge), m_host);
        Bar(edge).Send(RB_SETPARENT, reinterpret_cast<WPARAM>(m_frame.Handle()));
    }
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

const PaletteWindow* Dock::PaletteOf(const Toolbar& toolbar) const
{
    const auto found =
        std::ranges::find_if(m_palettes, [&](const PaletteWindow& palette) { return &palette.Content() == &toolbar; });
    return found == m_palettes.end() ? nullptr : &*found;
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

void Dock::TakeOut(Toolbar& toolbar)
{
    if (const auto band = Find(toolbar)) {
        Bar(band->edge).Send(RB_DELETEBAND, band->index);
    } else if (const PaletteWindow* const palette = PaletteOf(toolbar)) {
        toolbar.Show(false);
        SetParent(toolbar, m_frame);
        m_palettes.remove_if([palette](const PaletteWindow& other) { return &other == palette; });
    } else {
        m_toolbars.push_back(&toolbar);
    }
}

void Dock::Insert(Toolbar& toolbar, Edge edge, UINT style, UINT length)
{
    if (toolbar.IsHorizontalOnly() && IsVertical(edge))
        edge = Edge::Top;
    TakeOut(toolbar);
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

void Dock::Float(Toolbar& toolbar, const RECT& screenBounds)
{
    TakeOut(toolbar);
    PaletteWindow& palette = m_palettes.emplace_back(toolbar);
    if (!palette.Create(Host(), screenBounds))
        return Place(toolbar, Edge::Top);

    const UINT id = toolbar.Id();
    palette.OnMessage(WM_ENTERSIZEMOVE, [this, &palette] { m_sizeBeforeDrag = palette.ClientRect(); });
    palette.OnMessage(WM_EXITSIZEMOVE, [this, &palette, id] {
        if (const RECT size = palette.ClientRect(); EqualRect(&size, &m_sizeBeforeDrag))
            PostRequest(m_frame, id, Request::Drop);
    });
    palette.OnMessage(WM_NCLBUTTONDBLCLK, [this, id] {
        PostRequest(m_frame, id, Request::Dock);
        return 0;
    });
}

std::optional<Edge> Dock::EdgeOf(const Toolbar& toolbar) const
{
    const auto band = Find(toolbar);
    return band ? std::optional(band->edge) : std::nullopt;
}

bool Dock::IsShown(const Toolbar& toolbar) const
{
    if (const PaletteWindow* const palette = PaletteOf(toolbar))
        return palette->IsWanted();
    const auto band = Find(toolbar);
    return band && !(Describe(*band).fStyle & RBBS_HIDDEN);
}

void Dock::Show(const Toolbar& toolbar, bool show)
{
    if (const auto band = Find(toolbar))
        Bar(band->edge).Send(RB_SHOWBAND, band->index, show);
    for (PaletteWindow& palette : m_palettes) {
        if (&palette.Content() == &toolbar)
            palette.SetWanted(show);
    }
}

void Dock::EnablePalettes(bool enable) const
{
    for (const PaletteWindow& palette : m_palettes)
        EnableWindow(palette, enable);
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
    for (const PaletteWindow& palette : m_palettes)
        palette.FollowOwner();
    return area;
}

void Dock::Clear()
{
    m_toolbars.clear();
    m_palettes.clear();
    for (CWnd& bar : m_bars)
        bar.Destroy();
}

std::optional<Edge> Dock::EdgeNear(POINT screen, const Toolbar& toolbar) const
{
    const CWnd host(Host());
    const auto isNear = [&](Edge edge) {
        const int taken = Bar(edge).IsVisible() ? Bar(edge).Send(RB_GETBARHEIGHT) : 0;
        RECT zone = Strip(host.ClientRect(), edge, taken);
        InflateRect(&zone, kDropDistance, kDropDistance);
        return PtInRect(&zone, host.ToClient(screen)) && !(toolbar.IsHorizontalOnly() && IsVertical(edge));
    };
    // In a corner it stays where it is.
    if (const auto present = EdgeOf(toolbar); present && isNear(*present))
        return present;
    const auto edge = std::ranges::find_if(kEdges, isNear);
    return edge == std::end(kEdges) ? std::nullopt : std::optional(*edge);
}

void Dock::Drop(Toolbar& toolbar)
{
    POINT cursor{};
    GetCursorPos(&cursor);
    const auto edge = EdgeNear(cursor, toolbar);
    if (edge == EdgeOf(toolbar))
        return;
    if (edge)
        return Place(toolbar, *edge);
    Float(toolbar, {cursor.x, cursor.y, cursor.x + GetSystemMetrics(SM_CXSCREEN), cursor.y});
    Show(toolbar, true);
}

void Dock::OnRequest(const Message& message)
{
    Toolbar* const toolbar = WithId(message.wParam);
    if (!toolbar)
        return;
    if (static_cast<Request>(message.lParam) == Request::Drop)
        Drop(*toolbar);
    else
        Place(*toolbar, Edge::Top);
    m_layOut();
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

    lines.clear();
    for (const PaletteWindow& palette : m_palettes) {
        const RECT bounds = palette.ScreenRect();
        lines.push_back(base::Format("%u,%d,%lu,%lu,%d", palette.Content().Id(), palette.IsWanted(), bounds.left,
                                     bounds.top, Width(bounds)));
    }
    key.WriteStrings(kPalettesValue, lines);
}

void Dock::Restore(const base::RegistryKey& key)
{
    for (const auto& [id, edge, style, length] : ReadLines<4>(key, kBandsValue)) {
        if (Toolbar* const toolbar = WithId(id); toolbar && edge < std::size(kEdges))
            Insert(*toolbar, kEdges[edge], style & kKeptStyles, length);
    }
    for (const auto& [id, shown, left, top, width] : ReadLines<5>(key, kPalettesValue)) {
        RECT bounds;
        SetRect(&bounds, left, top, left + width, top + 1);
        // One whose screen is gone stays docked.
        if (Toolbar* const toolbar = WithId(id); toolbar && MonitorFromRect(&bounds, MONITOR_DEFAULTTONULL)) {
            Float(*toolbar, bounds);
            Show(*toolbar, shown);
        }
    }
}

} // namespace appfw

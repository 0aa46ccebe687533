#include "client/support/library/list_box/name_cache.h"

#include "platform/base/scope_exit.h"
#include "platform/base/strings.h"

#include <algorithm>
#include <utility>

namespace support {

void NameCache::SetRows(int rows)
{
    m_capacity = ((rows + kPageSize - 1) / kPageSize + 1) * kPageSize;
}

void NameCache::Clear()
{
    m_held.entries.clear();
    m_held.hasStart = m_held.hasEnd = true;
}

const Entry* NameCache::Find(int index) const
{
    return index >= First() && index < End() ? &m_held.entries[index - First()] : nullptr;
}

std::optional<int> NameCache::LoadStart()
{
    return Load({VEV_DVDA_FIRST_PAGE}, [&](const Held&) { return First(); });
}

std::optional<int> NameCache::LoadEnd()
{
    return Load({VEV_DVDA_LAST_PAGE}, [&](const Held&) { return End() - 1; });
}

std::optional<int> NameCache::LoadAtPrefix(const std::string& prefix)
{
    return Load({VEV_DVDA_PAGE_AT_PREFIX, prefix}, [&](const Held& found) {
        return IndexOf(
            [&](const Entry& entry) { return !found.entries.empty() && entry.name == found.entries.front().name; });
    });
}

std::optional<int> NameCache::LoadAtPosition(int position)
{
    const auto firstAtPosition = [&](const Held&) {
        return IndexOf([&](const Entry& entry) { return entry.position >= position; });
    };
    const auto& entries = m_held.entries;
    if (!entries.empty() && position >= entries.front().position && position <= entries.back().position)
        return firstAtPosition(m_held);
    return Load({.op = VEV_DVDA_NEXT_PAGE, .position = static_cast<uint16_t>(position)}, firstAtPosition);
}

/// `chooseCaret` is given what the request itself found, which near the end is less than is then held.
std::optional<int> NameCache::Load(const PageRequest& request, const std::function<int(const Held&)>& chooseCaret)
{
    Held before = m_held;
    base::ScopeExit restore([&] {
        m_held = std::move(before);
        m_cursor.reset();
    });
    if (!Fill(request))
        return std::nullopt;
    const Held found = m_held;
    const bool leavesRowsEmpty = !found.hasStart && found.entries.size() < m_capacity;
    if (leavesRowsEmpty && !Fill({VEV_DVDA_LAST_PAGE}))
        return std::nullopt;
    restore.Dismiss();
    return chooseCaret(found);
}

bool NameCache::Fill(const PageRequest& request)
{
    const auto page = m_fetch(request);
    if (!page)
        return false;
    m_held = {.hasStart = request.op == VEV_DVDA_FIRST_PAGE, .hasEnd = request.op == VEV_DVDA_LAST_PAGE};
    Absorb(0, *page);

    const Direction direction = m_held.hasEnd ? Direction::Backward : Direction::Forward;
    HasEdge(direction) = page->size() < kPageSize;
    while (!HasEdge(direction) && m_held.entries.size() < m_capacity) {
        if (!TurnPage(direction))
            return false;
    }
    return true;
}

int NameCache::Reach(int index)
{
    const Direction direction = index < First() ? Direction::Backward : Direction::Forward;
    while (!Find(index) && !HasEdge(direction) && (m_cursor ? TurnPage(direction) : FindCursor()))
        Trim(direction);
    return std::max(std::min(index, End() - 1), First());
}

/// After a change of direction the first pages are those already held: the cursor has to cross them.
bool NameCache::TurnPage(Direction direction)
{
    const bool forward = direction == Direction::Forward;
    const Cursor from = *m_cursor;
    const auto page = m_fetch({static_cast<uint16_t>(forward ? VEV_DVDA_NEXT_PAGE : VEV_DVDA_PREVIOUS_PAGE)});
    if (!page) {
        // The request may have arrived even so.
        m_cursor.reset();
        return false;
    }
    Absorb(forward ? from.end : from.first - std::ssize(*page), *page);
    HasEdge(direction) = page->size() < kPageSize;
    return true;
}

/// Asks for the first name held. A prefix is shorter than a name can be, so it may lie some pages further on.
bool NameCache::FindCursor()
{
    const std::string name = m_held.entries.front().name;
    const std::string_view prefix = std::string_view(name).substr(0, sizeof VEV_DVDA_QUERY::pattern - 1);
    auto page = m_fetch({VEV_DVDA_PAGE_AT_PREFIX, name});
    for (; page && !page->empty(); page = m_fetch({VEV_DVDA_NEXT_PAGE})) {
        const auto found = std::ranges::find(*page, name, &Entry::name);
        const bool mayFollow = page->size() == kPageSize && base::StartsWithNoCase(page->back().name, prefix);
        if (found != page->end() || !mayFollow) {
            Absorb(First() - (found == page->end() ? 0 : found - page->begin()), *page);
            return true;
        }
    }
    return false;
}

void NameCache::Absorb(int first, const Page& page)
{
    if (page.empty())
        return;
    const int end = first + std::ssize(page);
    m_cursor = {first, end};
    while (End() >= first && End() < end)
        m_held.entries.push_back(page[End() - first]);
    while (First() > first && First() <= end)
        m_held.entries.push_front(page[--m_held.first - first]);
}

/// Drops entries on the side that is left behind.
void NameCache::Trim(Direction direction)
{
    while (m_held.entries.size() > m_capacity) {
        if (direction == Direction::Forward) {
            m_held.entries.pop_front();
            ++m_held.first;
            m_held.hasStart = false;
        } else {
            m_held.entries.pop_back();
            m_held.hasEnd = false;
        }
    }
}

bool& NameCache::HasEdge(Direction direction)
{
    return direction == Direction::Forward ? m_held.hasEnd : m_held.hasStart;
}

/// The last index when no entry is wanted.
int NameCache::IndexOf(const std::function<bool(const Entry&)>& isWanted) const
{
    const int offset = std::ranges::find_if(m_held.entries, isWanted) - m_held.entries.begin();
    return std::min(First() + offset, End() - 1);
}

} // namespace support

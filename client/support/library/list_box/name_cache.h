// The stretch of a result that a list box holds, and the paging that moves it. Free of windows.
#pragma once

#include "client/support/library/list_box/page.h"

#include <deque>
#include <functional>

namespace support {

/// An entry keeps its index, which may be negative, until the next load. The loads return the index on which the
/// caret belongs, or nothing, with the entries as they were, when a request fails.
class NameCache {
public:
    /// Gives nothing when the request fails.
    using Fetcher = std::function<std::optional<Page>(const PageRequest&)>;

    explicit NameCache(Fetcher fetch) : m_fetch(std::move(fetch)) {}

    /// Makes room for so many rows and a page more, from the next load on.
    void SetRows(int rows);
    void Clear();

    int First() const { return m_held.first; }
    int End() const { return m_held.first + std::ssize(m_held.entries); }
    bool IsWholeResult() const { return m_held.hasStart && m_held.hasEnd; }
    /// Null for an index that is not held.
    const Entry* Find(int index) const;

    std::optional<int> LoadStart();
    std::optional<int> LoadEnd();
    std::optional<int> LoadAtPrefix(const std::string& prefix);
    /// Fetches nothing when the position is held already.
    std::optional<int> LoadAtPosition(int position);

    /// Moves on until the index is held. Returns the nearest one that is.
    int Reach(int index);
    /// Somebody else has moved the service's cursor.
    void ForgetCursor() { m_cursor.reset(); }

private:
    enum class Direction {
        Forward,
        Backward
    };

    struct Held {
        std::deque<Entry> entries;
        int first = 0;
        bool hasStart = true;
        bool hasEnd = true;
    };

    /// The indexes of the last page that the service sent; its next and previous pages lie beside that one.
    struct Cursor {
        int first;
        int end;
    };

    std::optional<int> Load(const PageRequest& request, const std::function<int(const Held& found)>& chooseCaret);
    bool Fill(const PageRequest& request);
    bool TurnPage(Direction direction);
    bool FindCursor();
    void Absorb(int first, const Page& page);
    void Trim(Direction direction);
    bool& HasEdge(Direction direction);
    int IndexOf(const std::function<bool(const Entry&)>& isWanted) const;

    Fetcher m_fetch;
    size_t m_capacity = kPageSize;
    Held m_held;
    std::optional<Cursor> m_cursor;
};

} // namespace support

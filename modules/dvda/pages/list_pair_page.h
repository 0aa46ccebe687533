// What the Exclusions, Server List and Display pages share: two lists, a radio button for each that chooses it for new
// entries, and a file for both. Either a radio button or a row is chosen, never both.
#pragma once

#include "modules/dvda/document/text_file.h"
#include "modules/dvda/pages/dvda_page.h"
#include "modules/dvda/resource.h"
#include "modules/framework/store_change.h"
#include "platform/base/files.h"

namespace dvda {

template <typename Entry>
class CListPairPage : public CDvdaPage {
protected:
    using Lists = ListPair<Entry>;

    struct Layout {
        UINT templateId;
        std::array<UINT, 2> lists;
        std::array<UINT, 2> radios;
        UINT addButton;
        UINT removeButton;
        Lists (*parseFile)(std::string_view);
        std::string (*formatFile)(const Lists&);
        /// What is shown when an entry finds no room.
        UINT fullMessage = IDS_NO_ROOM_FOR_ENTRY;
    };

    CListPairPage(const Layout& layout, CZelDVDADoc& document)
        : CDvdaPage(layout.templateId, document), m_layout(layout)
    {
        for (const size_t list : kBoth) {
            OnClick(layout.radios[list], &CListPairPage::ChooseTarget);
            OnSelection(*this, layout.lists[list], [this, list](bool selected) { ChooseRow(list, selected); });
        }
        OnClick(layout.addButton, &CListPairPage::AddToTarget);
        OnClick(layout.removeButton, &CListPairPage::Remove);
        OnClick(IDC_READ_FILE, &CListPairPage::ReadFromFile);
        OnClick(IDC_WRITE_FILE, [this] { SaveTextFile(m_layout.formatFile(m_lists)); });
    }

    /// Asks the user for what to add, and calls Append with it.
    virtual void AddTo(size_t list) = 0;
    virtual bool HasSomethingToAdd() const { return true; }
    virtual void OnRowChosen() {}

    /// The end of Load. `budget` limits what all entries may cost together.
    void ShowLists(Lists lists, std::optional<size_t> budget = std::nullopt)
    {
        m_savedLists = m_lists = std::move(lists);
        m_budget = budget;
        for (const size_t list : kBoth) {
            ShowRows(View(list), m_lists[list]);
            EnableItem(m_layout.radios[list], MayChange());
        }
        SetChecked(m_layout.radios[0], MayChange());
        EnableItem(IDC_READ_FILE, MayChange());
        EnableButtons();
    }

    /// Row for row what is shown.
    const Lists& Entries() const { return m_lists; }
    appfw::CListCtrl View(size_t list) const { return List(m_layout.lists[list]); }

    /// Has `write` store the lists, unless they are stored as they are. False after a message.
    template <typename Write>
    bool StoreLists(Write write)
    {
        return modules::StoreChange(m_savedLists, m_lists, [&] { return WasStored(write(m_lists)); });
    }

    /// What further entries may cost, once those go that cost `freed`.
    size_t Room(size_t freed = 0) const
    {
        size_t room = m_budget ? *m_budget + freed : SIZE_MAX;
        for (const auto& entries : m_lists) {
            for (const Entry& entry : entries)
                room -= std::min(room, CostOf(entry));
        }
        return room;
    }

    std::optional<size_t> Target() const
    {
        for (const size_t list : kBoth) {
            if (IsChecked(m_layout.radios[list]))
                return list;
        }
        return std::nullopt;
    }

    void Append(size_t list, const Entry& entry)
    {
        m_lists[list].push_back(entry);
        View(list).EnsureVisible(View(list).AddRow(CellsOf(entry)));
        SetModified();
    }

    void Replace(size_t list, int row, const Entry& entry)
    {
        m_lists[list][row] = entry;
        ShowChanged(list, row);
    }

    void AddToTarget()
    {
        if (const auto list = Target(); list && MayChange())
            AddTo(*list);
    }

    void ChooseTarget()
    {
        for (const size_t list : kBoth)
            View(list).Select(-1);
        EnableButtons();
    }

    void EnableButtons() const
    {
        EnableItem(m_layout.addButton, MayChange() && Target() && HasSomethingToAdd());
        EnableItem(m_layout.removeButton, MayChange() && (View(0).SelectedRow() >= 0 || View(1).SelectedRow() >= 0));
    }

private:
    static constexpr size_t kBoth[] = {0, 1};

    void ChooseRow(size_t list, bool selected)
    {
        if (selected) {
            for (const UINT radio : m_layout.radios)
                SetChecked(radio, false);
            // A radio button gives up its tab stop with its mark.
            Item(m_layout.radios[0]).ChangeStyle(0, WS_TABSTOP);
            View(1 - list).Select(-1);
            OnRowChosen();
        }
        EnableButtons();
    }

    void ShowChanged(size_t list, int row)
    {
        // Remove is disabled for a moment, and would hand the focus to the list that is nearest to it.
        View(list).Focus();
        ShowRows(View(list), m_lists[list]);
        SelectIfPresent(View(list), row);
        EnableButtons();
        SetModified();
    }

    /// Entries that equal the chosen one go with it.
    void Remove()
    {
        for (const size_t list : kBoth) {
            if (const int row = View(list).SelectedRow(); row >= 0) {
                std::erase(m_lists[list], Entry(m_lists[list][row]));
                return ShowChanged(list, row);
            }
        }
    }

    void ReadFromFile()
    {
        const auto path = ChooseTextFile();
        if (!path)
            return;
        const appfw::WaitCursor wait;
        const auto content = base::ReadWholeFile(*path);
        if (!content)
            throw FileError(*path);

        const Lists read = m_layout.parseFile(*content);
        if (read == Lists() && !content->empty()) {
            appfw::ShowMessage(IDS_NO_ENTRIES_IN_FILE);
            return;
        }

        m_lists = {};
        size_t room = Room();
        bool isFull = false;
        for (const size_t list : kBoth) {
            for (const Entry& entry : read[list]) {
                isFull = isFull || CostOf(entry) > room;
                if (!isFull) {
                    room -= CostOf(entry);
                    m_lists[list].push_back(entry);
                }
            }
            ShowRows(View(list), m_lists[list]);
        }
        EnableButtons();
        SetModified();
        if (isFull)
            appfw::ShowMessage(m_layout.fullMessage);
    }

    Layout m_layout;
    Lists m_lists;
    std::optional<Lists> m_savedLists;
    std::optional<size_t> m_budget;
};

} // namespace dvda

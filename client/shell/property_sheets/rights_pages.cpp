#include "client/shell/property_sheets/rights_pages.h"

#include "client/shell/property_sheets/access_rights.h"
#include "client/shell/property_sheets/resources/resource_ids.h"
#include "platform/base/strings.h"
#include "platform/base/wait_cursor.h"

#include <algorithm>
#include <array>

namespace shell {
namespace {

constexpr uint32_t kRead = 0x01;
constexpr uint32_t kWrite = 0x02;
constexpr uint32_t kSearch = 0x04;
constexpr uint32_t kDelete = 0x08;
constexpr uint32_t kExecute = 0x10;

constexpr size_t kLongestName = 64;
constexpr char kAnyGroup[] = "<any group>";

constexpr size_t kColumns = 5;

/// Which word of each item's rights a pair of pages shows, and which of its bits. The other bits are kept.
struct View {
    UINT ownerTitle;
    UINT entriesTitle;
    UINT heading;
    bool showsSecondWord;
    bool showsDirectoryBits;

    /// 0 for a column that is hidden.
    std::array<uint32_t, kColumns> Bits() const
    {
        return {VEV_RIGHT_CONTROL, kRead, kWrite, showsDirectoryBits ? kSearch : kExecute,
                showsDirectoryBits ? kDelete : 0};
    }
};

constexpr View kDirectoryViews[] = {
    {IDS_RIGHTS_PAGE, IDS_ENTRIES_PAGE, IDS_ON_FOLDER, false, true},
    {IDS_NEW_FILE_RIGHTS_PAGE, IDS_NEW_FILE_ENTRIES_PAGE, IDS_ON_NEW_FILES, true, false},
};
constexpr View kFileViews[] = {{IDS_RIGHTS_PAGE, IDS_ENTRIES_PAGE, IDS_ON_FILE, false, false}};

struct Row {
    int name;
    std::array<int, kColumns> boxes;
};

struct Subject {
    std::shared_ptr<AccessRights> rights;
    View view;
};

/// All pages of a sheet edit one list. Only the page in front can be ahead of it: a page fills itself when it is
/// entered, and stores its controls when it is left.
class RightsPage : public Page {
protected:
    explicit RightsPage(const Subject& subject) : m_rights(*subject.rights), m_view(subject.view) {}

    void Prepare(std::span<const Row> rows) const
    {
        SetText(IDC_RIGHTS_HEADING, shell::Text(m_view.heading));
        SetText(IDC_FOURTH_LABEL, shell::Text(m_view.showsDirectoryBits ? IDS_SEARCH : IDS_EXECUTE));
        SetText(IDC_DELETE_LABEL, m_view.showsDirectoryBits ? shell::Text(IDS_DELETE) : "");
        for (const Row& row : rows) {
            LimitText(row.name, kLongestName);
            Enable({row.name}, m_rights.MayEdit());
            for (const int box : row.boxes)
                Enable({box}, m_rights.MayEdit());
            SetVisible({row.boxes.back()}, m_view.showsDirectoryBits);
        }
    }

    void ShowRow(const Row& row, const std::string& name, VEV_RIGHTS rights) const
    {
        // Apply comes through here too, and whoever types on needs the caret where it is.
        if (Text(row.name) != name)
            SetText(row.name, name);
        const uint32_t word = m_view.showsSecondWord ? rights.second : rights.first;
        for (size_t column = 0; column < kColumns; ++column)
            SetChecked(row.boxes[column], word & m_view.Bits()[column]);
    }

    VEV_RIGHTS WithBoxesOf(const Row& row, VEV_RIGHTS rights) const
    {
        const uint32_t former = m_view.showsSecondWord ? rights.second : rights.first;
        uint32_t word = former;
        for (size_t column = 0; column < kColumns; ++column) {
            const uint32_t bit = m_view.Bits()[column];
            word = Checked(row.boxes[column]) ? word | bit : word & ~bit;
        }
        // An old drive keeps one word, in which Execute means Read. It would go on granting what either page shows.
        if (m_rights.IsOnOldDrive() && word != former) {
            if (former & ~word & (kRead | kExecute))
                word &= ~(kRead | kExecute);
            return {word, word};
        }
        return m_view.showsSecondWord ? VEV_RIGHTS{rights.first, word} : VEV_RIGHTS{word, rights.second};
    }

    /// Takes the row's name, and its type, if it was edited. One that was not may well be a deleted user's.
    bool TakeName(const Row& row, char (&name)[VEV_NAME_SIZE], uint16_t& type) const
    {
        const std::string typed = Text(row.name);
        if (typed == ShownName(name))
            return true;
        const base::WaitCursor waiting;
        if (const auto entry = EntryFor(typed)) {
            std::ranges::copy(entry->name, name);
            type = entry->type;
            return true;
        }
        Warn(shell::Text(IDS_BAD_NAME) + "\n\t\"" + typed + '"', shell::Text(IDS_RIGHTS_CAPTION));
        Focus(row.name);
        return false;
    }

    bool OnApply() final
    {
        const base::WaitCursor waiting;
        if (const uint32_t failure = m_rights.Write()) {
            Warn(base::Format("Unable to set access rights, error: %d", failure) +
                     (m_rights.IsPartlyCopied() ? '\n' + shell::Text(IDS_PARTLY_COPIED) : ""),
                 "SETARL");
            return false;
        }
        OnEnter();
        return true;
    }

    AccessRights& m_rights;
    const View m_view;
};

class OwnerPage : public RightsPage {
public:
    explicit OwnerPage(const Subject& subject) : RightsPage(subject) {}

private:
    static constexpr Row kOwner{
        IDC_OWNER, {IDC_OWNER_CONTROL, IDC_OWNER_READ, IDC_OWNER_WRITE, IDC_OWNER_FOURTH, IDC_OWNER_DELETE}};
    static constexpr Row kGroup{
        IDC_GROUP, {IDC_GROUP_CONTROL, IDC_GROUP_READ, IDC_GROUP_WRITE, IDC_GROUP_FOURTH, IDC_GROUP_DELETE}};
    static constexpr Row kWorld{
        IDC_WORLD, {IDC_WORLD_CONTROL, IDC_WORLD_READ, IDC_WORLD_WRITE, IDC_WORLD_FOURTH, IDC_WORLD_DELETE}};

    bool OffersCopy() const { return m_view.showsDirectoryBits; }

    void OnInit() override
    {
        Prepare(std::array{kOwner, kGroup, kWorld});
        Enable({IDC_WORLD}, false);
        Enable({IDC_COPY_BELOW}, m_rights.MayEdit());
        SetVisible({IDC_COPY_BELOW}, OffersCopy());
    }

    void OnEnter() override
    {
        const VEV_ACCESS_RIGHTS_LIST& list = m_rights.list;
        ShowRow(kOwner, ShownName(list.owner), list.ownerRights);
        ShowRow(kGroup, ShownName(list.group), list.groupRights);
        ShowRow(kWorld, shell::Text(IDS_WORLD), list.worldRights);
        SetChecked(IDC_COPY_BELOW, m_rights.copyBelow);
    }

    bool OnLeave() override
    {
        VEV_ACCESS_RIGHTS_LIST list = m_rights.list;
        if (Text(IDC_GROUP) == kAnyGroup)
            base::CopyText(list.group, kAnyGroup);
        // The list keeps no type for these two.
        if (uint16_t type; !TakeName(kOwner, list.owner, type) || !TakeName(kGroup, list.group, type))
            return false;
        list.ownerRights = WithBoxesOf(kOwner, list.ownerRights);
        list.groupRights = WithBoxesOf(kGroup, list.groupRights);
        list.worldRights = WithBoxesOf(kWorld, list.worldRights);
        m_rights.list = list;
        m_rights.copyBelow = Checked(IDC_COPY_BELOW);
        OnEnter();
        return true;
    }
};

constexpr Row EntryRow(int row)
{
    return {IDC_ENTRY(row),
            {IDC_ENTRY_CONTROL(row), IDC_ENTRY_READ(row), IDC_ENTRY_WRITE(row), IDC_ENTRY_FOURTH(row),
             IDC_ENTRY_DELETE(row)}};
}

class EntriesPage : public RightsPage {
public:
    explicit EntriesPage(const Subject& subject) : RightsPage(subject) {}

private:
    static constexpr Row kRows[VEV_MAX_RIGHTS_ENTRIES] = {EntryRow(0), EntryRow(1), EntryRow(2), EntryRow(3),
                                                          EntryRow(4)};

    VEV_RIGHTS_ENTRY EntryIn(int row) const
    {
        return row < m_rights.list.entryCount ? m_rights.list.entries[row] : VEV_RIGHTS_ENTRY{};
    }

    void OnInit() override { Prepare(kRows); }

    void OnEnter() override
    {
        for (int row = 0; row < VEV_MAX_RIGHTS_ENTRIES; ++row) {
            const VEV_RIGHTS_ENTRY entry = EntryIn(row);
            ShowRow(kRows[row], ShownName(entry.name), entry.rights);
            SetText(IDC_ENTRY_TYPE(row), entry.type ? std::to_string(entry.type) : "");
        }
    }

    /// The entries are the rows with a name, closed up.
    bool OnLeave() override
    {
        std::vector<VEV_RIGHTS_ENTRY> entries;
        for (int row = 0; row < VEV_MAX_RIGHTS_ENTRIES; ++row) {
            if (base::Trim(Text(kRows[row].name)).empty())
                continue;
            VEV_RIGHTS_ENTRY entry = EntryIn(row);
            uint16_t type = entry.type;
            if (!TakeName(kRows[row], entry.name, type))
                return false;
            entry.type = type;
            entry.rights = WithBoxesOf(kRows[row], entry.rights);
            entries.push_back(entry);
        }
        m_rights.list.entryCount = entries.size();
        entries.resize(VEV_MAX_RIGHTS_ENTRIES);
        std::ranges::copy(entries, m_rights.list.entries);
        // The rows must go on matching the entries, also when the write that may follow fails.
        OnEnter();
        return true;
    }
};

} // namespace

void AddRightsPages(const Sheet& sheet, const NetworkObject& object)
{
    const std::shared_ptr<AccessRights> rights = AccessRights::Read(object);
    if (!rights)
        return;
    for (const View& view : rights->IsOfFile() ? std::span<const View>(kFileViews) : kDirectoryViews) {
        if (!rights->IsOnOldDrive())
            sheet.Add<OwnerPage>("PrimaryARLPage", view.ownerTitle, Subject{rights, view});
        sheet.Add<EntriesPage>("ExtendedARLPage", view.entriesTitle, Subject{rights, view});
    }
}

} // namespace shell

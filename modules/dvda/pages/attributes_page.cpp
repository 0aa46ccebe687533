/*
 * Edits which attributes are collected, displayed and indexed for each class of names. All changes
 * go to m_collection in memory, which covers every class, while the lists show only the chosen
 * one; Store writes the collection as a whole and then notifies the service. An attribute can be
 * picked from the view file's tree, typed as two numbers or chosen among the collected entries,
 * and using one of these ways clears the selection of the others. Load starts the session first
 * because every ViewFile is opened with it.
 */
#include "modules/dvda/pages/attributes_page.h"

#include "modules/dvda/dialogs/choice_dialogs.h"
#include "modules/dvda/document/text_file.h"
#include "modules/dvda/document/view_file.h"
#include "modules/dvda/resource.h"

namespace dvda {
namespace {

std::vector<std::string> LinesOfFile(const std::string& path)
{
    CDvdaTextFile file(path, CDvdaTextFile::Mode::Read);
    std::vector<std::string> lines;
    for (std::string line; file.ReadLine(line);)
        lines.push_back(line);
    return lines;
}

} // namespace

CDvdaAttributesPage::CDvdaAttributesPage(CZelDVDADoc& document) : CDvdaPage(IDD_ATTRIBUTES, document)
{
    OnSelect(IDC_ATTRIBUTE_CLASS, &CDvdaAttributesPage::ChooseClass);
    // The tree says it in either character set, whichever it finds its parent to prefer.
    for (const UINT notice : {TVN_SELCHANGEDA, TVN_SELCHANGEDW})
        OnNotify(IDC_COLLECTIONS, notice, &CDvdaAttributesPage::ChooseCollection);
    // Losing the selection is ignored, since the other handlers deselect this list themselves.
    OnSelection(*this, IDC_VIEW_ATTRIBUTES, [this](bool selected) {
        if (selected)
            PickAttribute();
    });
    OnNotify(IDC_VIEW_ATTRIBUTES, NM_DBLCLK, [this] {
        if (List(IDC_VIEW_ATTRIBUTES).SelectedRow() >= 0)
            Add();
    });
    OnChange(IDC_VENDOR, &CDvdaAttributesPage::EditByNumber);
    OnChange(IDC_ATTRIBUTE, &CDvdaAttributesPage::EditByNumber);
    EnterPresses(IDC_VENDOR, IDC_ADD);
    EnterPresses(IDC_ATTRIBUTE, IDC_ADD);
    OnSelection(*this, IDC_COLLECTED, [this](bool selected) { SelectEntry(selected); });
    OnNotify(IDC_COLLECTED, NM_DBLCLK, &CDvdaAttributesPage::Modify);

    OnClick(IDC_ADD, &CDvdaAttributesPage::Add);
    OnClick(IDC_MODIFY, &CDvdaAttributesPage::Modify);
    OnClick(IDC_REMOVE, &CDvdaAttributesPage::Remove);
    OnClick(IDC_WRITE_FILE, &CDvdaAttributesPage::WriteToFile);
    OnClick(IDC_READ_FILE, &CDvdaAttributesPage::ReadFromFile);
}

// Carries m_vendor and m_attribute to and from the two edits, and holds both within 0 and
// kLargestAttributeNumber.
void CDvdaAttributesPage::DoDataExchange(appfw::DataExchange& data)
{
    data.Number(IDC_VENDOR, m_vendor, 0, kLargestAttributeNumber);
    data.Number(IDC_ATTRIBUTE, m_attribute, 0, kLargestAttributeNumber);
}

void CDvdaAttributesPage::Load()
{
    // The session has to be started before ChooseClass opens the view file. The destructor ends
    // it.
    VevInitDvSession(VEV_CHARSET_LATIN1, nullptr, &m_session);
    VevStartDvSession(nullptr, VEV_CHARSET_LATIN1, nullptr, &m_session);

    const auto classes = Item<appfw::CComboBox>(IDC_ATTRIBUTE_CLASS);
    // Classes are added in number order from 0 until a number has none, so a row of the box equals
    // its class number. ChosenClass depends on that to turn the selection back into a class.
    for (uint32_t number = 0; const auto nameClass = ClassOfNumber(number); ++number)
        classes.Add(TextOf(*nameClass));
    classes.Select(0);
    SetColumns(List(IDC_VIEW_ATTRIBUTES), {{IDS_ATTRIBUTES_COLUMN}});
    SetColumns(List(IDC_COLLECTED), {{IDS_VENDOR_COLUMN, 4},
                                     {IDS_ATTRIBUTE_COLUMN, 5},
                                     {IDS_VIEW_NAME_COLUMN, 15},
                                     {IDS_DISPLAY_COLUMN, 4},
                                     {IDS_INDEX_COLUMN, 4}});

    WasRead(m_document.ReadAttrEntries(m_collection));
    EnableItem(IDC_READ_FILE, MayChange());
    // Windows sends no notice when code selects a row in a combo box, so the first class has to be
    // shown by an explicit call.
    ChooseClass();
}

bool CDvdaAttributesPage::Store()
{
    if (!WasStored(m_document.WriteAttrEntries(m_collection)))
        return false;
    // Reached only after a successful write, so the service is not told of a configuration that
    // was not stored.
    NotifyService();
    return true;
}

appfw::CTreeCtrl CDvdaAttributesPage::Collections() const
{
    return Item<appfw::CTreeCtrl>(IDC_COLLECTIONS);
}

NameClass CDvdaAttributesPage::ChosenClass() const
{
    return ClassOfNumber(Item<appfw::CComboBox>(IDC_ATTRIBUTE_CLASS).Selection()).value_or(NameClass::Users);
}

// Reads the edits themselves and not m_vendor and m_attribute, which can lag behind what is being
// typed.
std::optional<CollectedAttribute> CDvdaAttributesPage::TypedKey() const
{
    return CheckedAttribute(ChosenClass(), base::ParseUnsigned(base::Trim(GetItemText(IDC_VENDOR))),
                            base::ParseUnsigned(base::Trim(GetItemText(IDC_ATTRIBUTE))));
}

// WriteControls must come before TypedKey, which reads the numbers back from the edits. Callers
// that merely reset the edits to 0 pass false for mayAdd, so that those zeros cannot be added as
// an attribute.
void CDvdaAttributesPage::ShowNumbers(uint32_t vendor, uint32_t attribute, bool mayAdd)
{
    m_vendor = vendor;
    m_attribute = attribute;
    WriteControls();
    EnableItem(IDC_ADD, mayAdd && MayChange() && TypedKey());
}

// Rebuilds the list and m_shown together, so that a row number is also an index into m_shown.
// Entries of other classes are skipped here but stay in m_collection.
void CDvdaAttributesPage::ShowEntries()
{
    const ViewFile view(m_session);
    List(IDC_COLLECTED).Clear();
    m_shown.clear();
    for (const auto& [key, use] : m_collection.Entries()) {
        if (key.nameClass != ChosenClass())
            continue;
        m_shown.push_back(key);
        List(IDC_COLLECTED)
            .AddRow({std::to_string(key.vendor), std::to_string(key.attribute), view.NameOf(key), OnOrOff(use.display),
                     OnOrOff(use.index)});
    }
    // The rebuilt list has lost its selection, so the buttons that act on a row are brought up to
    // date.
    EnableRowButtons();
}

void CDvdaAttributesPage::ShowChanged(const CollectedAttribute& key)
{
    List(IDC_COLLECTED).Focus();
    ShowEntries();
    // Looks the key up afresh because its row is known only after the rebuild.
    List(IDC_COLLECTED).Select(std::ranges::find(m_shown, key) - m_shown.begin());
    SetModified();
}

void CDvdaAttributesPage::EnableRowButtons() const
{
    EnableItems({IDC_MODIFY, IDC_REMOVE}, MayChange() && List(IDC_COLLECTED).SelectedRow() >= 0);
}

void CDvdaAttributesPage::ChooseClass()
{
    ShowEntries();
    Collections().Select(nullptr);
    Collections().Clear();
    // Each tree item carries its collection's key as item data, which ChooseCollection uses to
    // fetch the attributes.
    for (const VEV_AVD_COLLECTION& collection : ViewFile(m_session).CollectionsOf(ChosenClass()))
        Collections().Insert(nullptr,
                             {std::string(base::TextIn(collection.name)), static_cast<LPARAM>(collection.key)});
    List(IDC_VIEW_ATTRIBUTES).Select(-1);
    ShowNumbers(0, 0, false);
}

void CDvdaAttributesPage::ChooseCollection()
{
    const HTREEITEM chosen = Collections().Selection();
    // Deselecting the tree from code raises the same notice. Returning here leaves the offered
    // attributes and their rows as they were.
    if (!chosen)
        return;
    List(IDC_VIEW_ATTRIBUTES).Clear();
    // Filled in the same order as the list, so PickAttribute can use the row as an index.
    m_offered = ViewFile(m_session).AttributesOf(Collections().Data(chosen));
    for (const VEV_AVD_ATTR& attribute : m_offered)
        List(IDC_VIEW_ATTRIBUTES).AddRow({std::string(base::TextIn(attribute.name))});
    List(IDC_COLLECTED).Select(-1);
    ShowNumbers(0, 0, false);
}

void CDvdaAttributesPage::PickAttribute()
{
    const int row = List(IDC_VIEW_ATTRIBUTES).SelectedRow();
    if (row < 0)
        return;
    List(IDC_COLLECTED).Select(-1);
    ShowNumbers(m_offered[row].vendor, m_offered[row].attribute, true);
}

// Typed numbers no longer stand for any selected row, so all three selections are dropped. Add
// becomes available only when the edits form a valid key.
void CDvdaAttributesPage::EditByNumber()
{
    Collections().Select(nullptr);
    List(IDC_VIEW_ATTRIBUTES).Select(-1);
    List(IDC_COLLECTED).Select(-1);
    EnableItem(IDC_ADD, MayChange() && TypedKey());
}

void CDvdaAttributesPage::SelectEntry(bool selected)
{
    EnableRowButtons();
    // Does not reset the edits when the selection is lost. EditByNumber deselects this list while
    // the user is typing, and a reset would wipe out the typed number.
    if (!selected)
        return;
    Collections().Select(nullptr);
    List(IDC_VIEW_ATTRIBUTES).Select(-1);
    ShowNumbers(0, 0, false);
}

void CDvdaAttributesPage::Add()
{
    const auto key = TypedKey();
    // The dialog opens only for a valid key and a user who may change things. The check is
    // repeated here because a double click gets here without the Add button. Cancelling the dialog
    // leaves the collection untouched.
    if (const auto use = key && MayChange() ? CAttrDisplayIndexDlg().Ask() : std::nullopt) {
        m_collection.SetAttrEntry(*key, *use);
        ShowChanged(*key);
    }
}

void CDvdaAttributesPage::Modify()
{
    const int row = List(IDC_COLLECTED).SelectedRow();
    if (const auto use = row >= 0 && MayChange() ? CAttrDisplayIndexDlg().Ask() : std::nullopt) {
        // Must be a copy: ShowChanged rebuilds m_shown, which would leave a reference dangling.
        const CollectedAttribute key = m_shown[row];
        m_collection.SetAttrEntry(key, *use);
        ShowChanged(key);
    }
}

void CDvdaAttributesPage::Remove()
{
    const int row = List(IDC_COLLECTED).SelectedRow();
    if (row < 0)
        return;
    m_collection.RemoveAttrEntry(m_shown[row]);
    List(IDC_COLLECTED).Focus();
    ShowEntries();
    // After the rebuild the same row number holds the entry that followed the removed one, so
    // repeated removals work down the list.
    SelectIfPresent(List(IDC_COLLECTED), row);
    SetModified();
}

void CDvdaAttributesPage::WriteToFile()
{
    // Formats the collection in memory, so changes that have not been applied yet are written too.
    if (const auto use = CWriteAttributesDlg().Ask())
        SaveTextFile(m_collection.FormatFile(*use));
}

void CDvdaAttributesPage::ReadFromFile()
{
    const auto choice = CReadAttributesDlg().Ask();
    const auto path = choice ? ChooseTextFile() : std::nullopt;
    if (!path)
        return;
    const appfw::WaitCursor wait;
    // All lines are in memory before the collection is touched.
    const std::vector<std::string> lines = LinesOfFile(*path);
    // A file of another kind must not cost the entries of every class.
    if (lines.empty() || ParseAttributeLine(lines[0])) {
        // Clears every class, not just the one shown. An empty file gets here as well, so reading
        // one without keeping the current entries leaves none.
        if (!choice->keepsCurrent)
            m_collection.ClearAttrEntries();
        SetModified();
    }

    size_t taken = 0;
    for (std::optional<CollectedAttribute> key; taken < lines.size() && (key = ParseAttributeLine(lines[taken]));
         ++taken)
        m_collection.MergeAttrEntry(*key, choice->use);
    ShowEntries();
    if (taken < lines.size()) {
        MessageBeep(MB_OK);
        appfw::ShowMessage(appfw::SubstituteText(IDS_BAD_ATTRIBUTE_LINE, std::to_string(taken + 1)));
    }
}

} // namespace dvda

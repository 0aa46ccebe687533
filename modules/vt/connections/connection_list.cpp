/*
 * Keeps a service's connections as lines of text spread over two places in the directory, reading
 * them into objects and writing them back. Load has to come first: it sets the session and name
 * that the other directory calls use, and its result decides whether Save may write at all.
 * Loading takes the record before the overflow, which restores the order in which Save laid out
 * the lines. The text of the record is remembered as it was last read or written, so that Save can
 * put it back when a later step fails.
 */
#include "modules/vt/connections/connection_list.h"

#include "lib/wire/outcome.h"
#include "modules/framework/service/service_doc.h"

namespace vt {
namespace {

constexpr uint16_t kRecord = 1;
constexpr VEV_ATTR_ID kOverflow{5, 10000};
/// A line, with its line feed, is no longer either.
constexpr size_t kRecordSize = 1024;

// Turns the answer that nothing is stored into success. Reading then yields an empty part, and
// deleting what is already absent counts as done.
Status AllowingNothingStored(Status status)
{
    return modules::IsNothingStored(status) ? VEV_OK : status;
}

} // namespace

Status CVTConnList::Load(const std::string& service, VEV_DV_SESS* session)
{
    // This destroys the connections, so pointers from FindConnection or AddConnection must not be
    // used after a Load.
    RemoveAll();
    m_service = service;
    m_session = session;
    m_changed = false;
    // The overflow is read even when the record fails, so that the list gets as many lines as
    // possible. The first failure is the one reported.
    const Status record = LoadRecord();
    const Status overflow = LoadOverflow();
    return m_loadStatus = record ? record : overflow;
}

Status CVTConnList::LoadRecord()
{
    const Status status = ReadRecord(m_storedRecord);
    return status ? status : AddLines(m_storedRecord.value_or(""));
}

Status CVTConnList::ReadRecord(std::optional<std::string>& text)
{
    text.reset();
    VEV_ASSOC_RECORD record{};
    base::FixedString<VEV_NAME_SIZE> fullName;
    char bytes[kRecordSize];
    // Both sizes go in as the room available and come back as the length used.
    uint16_t nameSize = VEV_NAME_SIZE, size = sizeof bytes;
    if (const Status status = VevGetSDvAssocRecord(m_session, kRecord, m_service.c_str(), VEV_CLASS_SERVICE, &record,
                                                   fullName.data(), &nameSize, bytes, &size))
        return AllowingNothingStored(status);
    // Later calls, LoadOverflow's among them, use the name as the directory returned it.
    m_service = fullName;
    // The length is given explicitly, so a terminator within the bytes does not end the text here.
    // AddLines strips those at the end.
    text.emplace(bytes, size);
    return VEV_OK;
}

Status CVTConnList::LoadOverflow()
{
    const char* const name = m_service.c_str();
    uint32_t type = 0, size = 0, count = 0, offset = 0, flags = 0;
    if (const Status status = VevGetSDvAttrInfo(m_session, name, VEV_CLASS_SERVICE, &kOverflow, &type, &size, &count))
        return AllowingNothingStored(status);
    // An empty attribute counts as no lines whatever its type, so this test comes before the one
    // for the type.
    if (size == 0)
        return VEV_OK;
    if (type != VEV_ATTR_STRING)
        return VEV_ATTR_WRONG_TYPE;

    std::string text(size, '\0');
    if (const Status status =
            VevGetSDvAttr(m_session, name, VEV_CLASS_SERVICE, &kOverflow, &type, &offset, &size, text.data(), &flags))
        return status;
    // The read may have returned fewer bytes than the buffer was made for, and the unused rest is
    // cut off.
    return AddLines(text.substr(0, size));
}

// Adds a connection for each line that ends in a line feed. "a\nb\n" gives two and succeeds;
// "a\nb" gives one, leaves "b" over and fails. For a text of terminators alone the search finds
// nothing, npos + 1 wraps round to 0, and the text becomes empty.
Status CVTConnList::AddLines(std::string_view text)
{
    // Other programs may have stored a terminator.
    text = text.substr(0, text.find_last_not_of('\0') + 1);
    for (size_t end = 0; (end = text.find('\n')) != text.npos; text.remove_prefix(end + 1))
        m_connections.push_back(CVTConnection::Parse(text.substr(0, end)));
    // What is left is a line that was cut short, and saving would drop it.
    return text.empty() ? VEV_OK : VEV_ATTR_BAD_RECORD;
}

Status CVTConnList::Save()
{
    if (!m_changed)
        return VEV_OK;
    if (!IsComplete())
        return m_loadStatus;

    std::string first, rest;
    // Once a line has gone to the overflow all later ones follow it, even if they would fit the
    // record, because loading must find them in the same order. With lines of 600, 500 and 100
    // bytes, 600 + 500 exceeds 1024, so the record gets the first and the overflow the other two.
    // A line that is too long ends the save before anything is written.
    for (const auto& connection : m_connections) {
        const std::string line = connection->Format() + '\n';
        if (line.size() > kRecordSize)
            return VEV_DV_RECORD_TOO_LONG;
        (rest.empty() && first.size() + line.size() <= kRecordSize ? first : rest) += line;
    }

    // The record is empty only when there are no connections, since an accepted line fits an empty
    // record. Both places are then deleted. Otherwise the overflow is written even if it is empty,
    // which replaces the former lines there.
    const auto record = dirvale::ValueIf(!first.empty(), first);
    Status status = StoreRecord(record);
    // Stays true when the record fails, as the overflow has not been touched by then.
    bool isOverflowKept = true;
    if (status == VEV_OK) {
        // The overflow goes last because its former text is not kept in memory: only the record
        // can be put back.
        status = StoreOverflow(dirvale::ValueIf(record.has_value(), rest));
        isOverflowKept = !wire::MayBeDone(status);
    }
    if (status != VEV_OK) {
        // Lines move between the two places, so the new record and the former overflow would lose or double some.
        // The record may have been written even if that is what failed, since only the answer may have been lost.
        std::optional<std::string> left;
        // The former record counts as back if writing it succeeds, or if reading shows the same
        // text, or the same absence, after a failed write.
        const bool isBack = !StoreRecord(m_storedRecord) || (!ReadRecord(left) && left == m_storedRecord);
        // The plain status promises that the former contents are intact, so it needs both places
        // to be as they were.
        return isBack && isOverflowKept ? status : VEV_ATTR_GONE;
    }
    // From now on this is the text that a failed save has to restore.
    m_storedRecord = record;
    m_changed = false;
    return VEV_OK;
}

Status CVTConnList::StoreRecord(const std::optional<std::string>& text) const
{
    const char* const name = m_service.c_str();
    if (!text)
        return AllowingNothingStored(VevDeleteSDvAssocRecord(m_session, VEV_CLASS_SERVICE, kRecord, name));
    // Adding is tried first, and the answer that the record exists leads to overwriting it. So the
    // caller need not know whether there is one.
    const Status added = VevAddSDvAssocRecord(m_session, kRecord, name, VEV_CLASS_SERVICE, text->data(), text->size());
    if (added != VEV_DV_EXISTS)
        return added;
    return VevSetSDvAssocRecord(m_session, kRecord, name, VEV_CLASS_SERVICE, text->data(), text->size());
}

Status CVTConnList::StoreOverflow(const std::optional<std::string>& text) const
{
    const char* const name = m_service.c_str();
    if (!text)
        return AllowingNothingStored(VevDeleteSDvAttr(m_session, name, VEV_CLASS_SERVICE, &kOverflow));
    // The offset and flags are passed by address, so each attempt starts with fresh ones.
    const auto write = [&](uint32_t size) {
        uint32_t offset = 0, flags = VEV_ATTR_REPLACE;
        return VevSetSDvAttr(m_session, name, VEV_CLASS_SERVICE, &kOverflow, VEV_ATTR_STRING, &offset, size,
                             text->c_str(), &flags);
    };
    const Status status = write(text->size());
    // An old server keeps nothing without a terminator, not even an empty text.
    return status == VEV_ATTR_CANNOT_KEEP ? write(text->size() + 1) : status;
}

CVTConnection* CVTConnList::FindConnection(const std::string& name) const
{
    // The comparison ignores case by the rules of the user's locale, and the first match wins. The
    // list keeps ownership, and the pointer survives later additions because the vector holds only
    // pointers to the connections.
    const auto found = std::ranges::find_if(
        m_connections, [&](const auto& connection) { return lstrcmpiA(connection->name.c_str(), name.c_str()) == 0; });
    return found == m_connections.end() ? nullptr : found->get();
}

// Does not look for a connection of the same name; a caller that wants names to be unique has to
// ask FindConnection first. The list owns the result.
CVTConnection* CVTConnList::AddConnection(const std::string& name, const std::string& alias,
                                          const std::string& description, Kind kind, Terminal terminal)
{
    auto connection = CVTConnection::Make(kind);
    if (!connection)
        return nullptr;
    connection->name = name;
    connection->alias = alias;
    connection->description = description;
    connection->SetTerminalType(terminal);
    m_changed = true;
    return m_connections.emplace_back(std::move(connection)).get();
}

// Finds the connection by its address, not its name, and destroys it. The result tells whether it
// was in the list. The changed mark is left as it is, so a caller that wants the removal saved
// sets it.
bool CVTConnList::RemoveConnection(const CVTConnection* connection)
{
    return std::erase_if(m_connections, [connection](const auto& other) { return other.get() == connection; });
}

} // namespace vt

/*
 * Finds, registers and deregisters service addresses on directory objects. Each of these
 * operations builds a ServiceObject, which holds the session lock while it lives, and must call
 * Reach first so that the shared session belongs to the current user. An address without a class
 * is the object's own; one with a class goes into a list attribute that is read whole, changed in
 * memory and written back. Registration can also create the object and then try again.
 */
#include "client/providers/network/name_space/registrations_nt.h"

#include "client/providers/network/name_space/registration_list_nt.h"
#include "orvex/attributes.h"
#include "orvex/services.h"
#include "orvex/workstation.h"
#include "platform/base/immortal.h"
#include "platform/base/strings.h"
#include "platform/base/sync.h"

#include <cstring>

namespace provider {
namespace {

constexpr VEV_ATTR_ID kRegistrations{18, 6};
constexpr VEV_ATTR_ID kDescription{18, 0};
constexpr VEV_ATTR_ID kComputer{0, 4017};

constexpr char kDefaultComment[] = "PC-Service Interface";

base::Immortal<base::CriticalSection> g_sessionLock;
VEV_DV_SESS g_session;
VEV_NONCE g_sessionUser;

/// A directory object, and the use of the process's session for as long as this lives.
class ServiceObject {
public:
    // Keeps only a pointer into `name`, so that string must outlive the object.
    explicit ServiceObject(const std::string& name) : m_lock(*g_sessionLock), m_name(name.c_str()) {}

    VEV_STATUS Reach()
    {
        // A session carries the rights of the user who opened it.
        VEV_NONCE user{};
        VevGetNonce(&user);
        // A session opened for another user is ended before it can be used again.
        if (std::memcmp(&user, &g_sessionUser, sizeof user) != 0)
            VevEndDvSession(&g_session);
        g_sessionUser = user;
        return g_session.open ? VEV_OK : VevStartDvSession(nullptr, VEV_CHARSET_ANSI, nullptr, &g_session);
    }

    VEV_STATUS ReadAddress(VEV_PORT& address) { return VevGetSSppPort(&g_session, m_name, &address, nullptr, nullptr); }

    /// An attribute that is missing reads as empty.
    VEV_STATUS ReadText(const VEV_ATTR_ID& id, uint32_t type, size_t longest, std::string& text)
    {
        const VEV_STATUS status = Read(id, type, longest, text);
        text.resize(base::TextIn(text).size());
        return status;
    }

    VEV_STATUS ReadList(RegistrationList& list)
    {
        return Read(kRegistrations, VEV_ATTR_BINARY, RegistrationList::kLargest + 1, list.Bytes());
    }

    // Without a class only the address is stored and the comment is not used. With one, Put keeps
    // the old comment if the class is already listed, so a new comment takes effect only in a new
    // entry.
    VEV_STATUS Register(const GUID* serviceClass, const VEV_PORT& address, const std::string& comment)
    {
        if (!serviceClass)
            return VevSetSSppPort(&g_session, m_name, &address, nullptr, nullptr);
        Registration entry{.serviceClass = *serviceClass, .address = address};
        base::CopyText(entry.comment, comment);
        return ChangeList([&](RegistrationList& list) { return list.Put(entry) ? VEV_OK : kListIsFull; });
    }

    VEV_STATUS Deregister(const GUID& serviceClass)
    {
        return ChangeList([&](RegistrationList& list) { return list.Remove(serviceClass) ? VEV_OK : kNotRegistered; });
    }

    VEV_STATUS Create(const std::string& comment, const std::string& description, const std::string& computer)
    {
        // The record takes one character less than VEV_DESCRIPTION_SIZE, which leaves room for the
        // terminator; the description attribute below gets its text uncut.
        const std::string inRecord = comment.substr(0, VEV_DESCRIPTION_SIZE - 1);
        if (const VEV_STATUS status =
                VevAddSvc(&g_session, m_name, inRecord.c_str(), nullptr, VEV_SVC_TYPE_PC_BASED, nullptr, false))
            return status;
        VEV_STATUS status = Write(kComputer, VEV_ATTR_STRING, computer + '\0');
        if (status == VEV_OK)
            status = Write(kDescription, VEV_ATTR_BINARY, description + '\0');
        // The next attempt would take the half-made object for a finished one.
        if (status != VEV_OK)
            VevDeleteSDvSvc(&g_session, m_name);
        return status;
    }

    VEV_STATUS DeleteIfUnused()
    {
        VEV_ASSOC_RECORD record;
        if (const VEV_STATUS status = VevGetSDvAssocRecord(&g_session, VEV_RECORD_MAIN, m_name, VEV_CLASS_SERVICE,
                                                           &record, nullptr, nullptr, nullptr, nullptr))
            return status;
        if (record.service.type != VEV_SVC_TYPE_PC_BASED)
            return VEV_DV_WRONG_CLASS;
        RegistrationList list;
        if (const VEV_STATUS status = ReadList(list))
            return status;
        // Tests the raw bytes, not whole entries, so a damaged list also keeps the object from
        // being deleted. A missing list reads as empty.
        return list.Bytes().empty() ? VevDeleteSDvSvc(&g_session, m_name) : VEV_DV_BUSY;
    }

private:
    // Gathers a value that may come in several pieces. `offset` carries the position from call to
    // call, while `count` goes in as the room left and comes back as the piece's length: pieces of
    // 600 and 400 bytes bring `filled` to 600, then 1000. A value longer than `most` is cut there
    // and still gives VEV_OK. On failure `value` is not cut to what was read, so callers must not
    // rely on it.
    VEV_STATUS Read(const VEV_ATTR_ID& id, uint32_t type, size_t most, std::string& value)
    {
        value.assign(most, '\0');
        uint32_t filled = 0;
        for (uint32_t offset = 0, flags = VEV_ATTR_MORE; flags & VEV_ATTR_MORE && filled < most;) {
            uint32_t count = most - filled;
            flags = 0;
            const VEV_STATUS status =
                VevGetSDvAttr(&g_session, m_name, VEV_CLASS_ANY, &id, &type, &offset, &count, &value[filled], &flags);
            // Only before the first piece does a missing attribute mean an empty value; later it
            // is an error.
            if (status == VEV_ATTR_NOT_FOUND && filled == 0)
                break;
            if (status != VEV_OK)
                return status;
            // An empty piece that promises more could keep the loop going for good.
            if (count == 0 && flags & VEV_ATTR_MORE)
                return VEV_BAD_MESSAGE;
            filled += count;
        }
        value.resize(filled);
        return VEV_OK;
    }

    /// The former value stays when this fails.
    VEV_STATUS Write(const VEV_ATTR_ID& id, uint32_t type, std::string_view value)
    {
        uint32_t offset = 0;
        uint32_t flags = VEV_ATTR_REPLACE;
        return VevSetSDvAttr(&g_session, m_name, VEV_CLASS_ANY, &id, type, &offset, value.size(), value.data(), &flags);
    }

    VEV_STATUS ChangeList(const auto& change)
    {
        RegistrationList list;
        if (const VEV_STATUS status = ReadList(list))
            return status;
        // An entry appended behind a broken one would never be reached by a walk, and a removal
        // could miss entries there.
        if (!list.IsSound())
            return VEV_ATTR_BAD_RECORD;
        if (const VEV_STATUS status = change(list))
            return status;
        // An emptied list is removed as an attribute, which Read later turns into an empty list
        // again.
        return list.Bytes().empty() ? VevDeleteSDvAttr(&g_session, m_name, VEV_CLASS_ANY, &kRegistrations)
                                    : Write(kRegistrations, VEV_ATTR_BINARY, list.Bytes());
    }

    const std::scoped_lock<base::CriticalSection> m_lock;
    const char* const m_name;
};

VEV_STATUS FindOwnAddress(ServiceObject& object, bool withTexts, RegisteredService& found)
{
    if (const VEV_STATUS status = object.ReadAddress(found.address))
        return status;
    return withTexts ? object.ReadText(kDescription, VEV_ATTR_BINARY, kLongestComment, found.comment) : VEV_OK;
}

VEV_STATUS FindInList(ServiceObject& object, const GUID& serviceClass, RegisteredService& found)
{
    RegistrationList list;
    if (const VEV_STATUS status = object.ReadList(list))
        return status;
    const auto entry = list.Find(serviceClass);
    if (!entry)
        return kNotRegistered;
    found.address = entry->address;
    found.comment = base::TextIn(entry->comment);
    return VEV_OK;
}

} // namespace

VEV_STATUS FindService(const std::string& name, const GUID* serviceClass, bool withTexts, RegisteredService& found)
{
    ServiceObject object(name);
    if (const VEV_STATUS status = object.Reach())
        return status;
    if (const VEV_STATUS status =
            serviceClass ? FindInList(object, *serviceClass, found) : FindOwnAddress(object, withTexts, found))
        return status;
    return withTexts ? object.ReadText(kComputer, VEV_ATTR_STRING, VEV_NAME_SIZE - 1, found.computer) : VEV_OK;
}

VEV_STATUS RegisterService(const std::string& name, const GUID* serviceClass, const RegisteredService& service)
{
    ServiceObject object(name);
    if (const VEV_STATUS status = object.Reach())
        return status;
    const std::string comment = service.comment.empty() ? kDefaultComment : service.comment.substr(0, kLongestComment);
    // Creation is tried only when the object is missing and its name contains `@`; success and
    // other failures return here.
    if (const VEV_STATUS status = object.Register(serviceClass, service.address, comment);
        status != VEV_DV_NOT_FOUND || name.find('@') == name.npos)
        return status;
    // An object made for a class gets a fixed description, as the comment goes into its list
    // entry; otherwise the description holds the comment, where FindOwnAddress looks for it.
    if (const VEV_STATUS status = object.Create(comment, serviceClass ? "Service Object" : comment, service.computer))
        return status;
    // Create stores no address, so the registration runs again on the new object.
    return object.Register(serviceClass, service.address, comment);
}

VEV_STATUS DeregisterService(const std::string& name, const GUID* serviceClass)
{
    ServiceObject object(name);
    if (const VEV_STATUS status = object.Reach())
        return status;
    return serviceClass ? object.Deregister(*serviceClass) : object.DeleteIfUnused();
}

void EndRegistrationSession()
{
    VevEndDvSession(&g_session);
}

} // namespace provider

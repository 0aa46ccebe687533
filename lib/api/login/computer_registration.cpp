#include "lib/api/login/computer_registration.h"

#include "lib/api/login/computer_name_dialog.h"
#include "lib/api/login/login_steps.h"
#include "orvex/attributes.h"
#include "orvex/client_common.h"
#include "orvex/convert.h"
#include "orvex/services.h"
#include "orvex/setup.h"
#include "orvex/sockets.h"
#include "orvex/workstation.h"
#include "platform/base/guarded.h"
#include "platform/base/late_call.h"

#include <algorithm>
#include <cstring>
#include <ctime>

namespace api {
namespace {

constexpr VEV_ATTR_ID kProduct{18, 0};
/// Of a group: where the computers of its users are registered.
constexpr VEV_ATTR_ID kComputerGroup{18, 1};
constexpr VEV_ATTR_ID kAdapterAddress{18, 2};
constexpr VEV_ATTR_ID kPlatform{18, 3};
constexpr VEV_ATTR_ID kSystemVersion{18, 4};
constexpr VEV_ATTR_ID kClientVersion{18, 5};
constexpr VEV_ATTR_ID kLoginTime{18, 7};
constexpr VEV_ATTR_ID kLastUser{0, 4017};

constexpr uint32_t kClientComputer = 1;
constexpr uint32_t kWindowsNt = 4;
constexpr uint32_t kUnknown = 0xFFFFFFFF;
constexpr size_t kAdapterAddressSize = 32;

// These are stored as they lie in memory: little-endian, unlike the wire.
#pragma pack(push, 1)
struct Product {
    uint32_t kind = kClientComputer;
    char name[256] = "Orvex Workstation Client for Windows NT";
};

struct Version {
    uint32_t numbers[4];
    uint8_t terminator = 0;
};

struct LoginTime {
    std::tm utc;
    uint32_t seconds;
    uint32_t reserved;
    int32_t zoneSeconds;
};
#pragma pack(pop)
static_assert(sizeof(Product) == 260 && sizeof(Version) == 17 && sizeof(LoginTime) == 48);

Version SystemVersion()
{
    OSVERSIONINFOA system{sizeof system};
    if (!GetVersionExA(&system))
        return {{0, 0, kUnknown, kUnknown}};
    return {{system.dwMajorVersion, system.dwMinorVersion, kUnknown, system.dwBuildNumber}};
}

Version ClientVersion()
{
    const uint32_t version = VevGetClientVersionNumber();
    return {{version / 10000, version % 10000 / 100, version % 100, kUnknown}};
}

LoginTime Now()
{
    const __time64_t now = _time64(nullptr);
    std::tm utc{};
    _gmtime64_s(&utc, &now);
    _tzset();
    return {utc, static_cast<uint32_t>(now), 0, _timezone};
}

wire::Bytes OwnAdapterAddress()
{
    wire::Bytes address(kAdapterAddressSize);
    int32_t length = address.size();
    const bool known = VevGetNicAddress(address.data(), &length) == VEV_OK;
    address.resize(known ? std::min<size_t>(length, address.size()) : 0);
    return address;
}

/// The computer's settings, which belong to the setup library.
class ComputerSettings {
public:
    Name ComputerName() const
    {
        Name name;
        return Read({"Name", REG_SZ, name.data(), Name::kSize}) ? Name(name.View()) : Name();
    }

    void SetComputerName(Name name) const
    {
        const VEV_REG_VALUE table[] = {{"Name", REG_SZ, name.data(), name.size() + 1}, {}};
        if (m_write)
            m_write(HKEY_LOCAL_MACHINE, kKey, table, TRUE);
    }

    std::optional<VEV_PORT> NetAddress() const
    {
        VEV_PORT port{};
        return Read({"NetAddress", REG_BINARY, &port, sizeof port}) ? std::optional(port) : std::nullopt;
    }

private:
    static constexpr char kKey[] = "SOFTWARE\\Tolmar\\Computer";

    bool Read(const VEV_REG_VALUE& value) const
    {
        const VEV_REG_VALUE table[] = {value, {}};
        return m_read && m_read(HKEY_LOCAL_MACHINE, kKey, table) == ERROR_SUCCESS;
    }

    base::LateCall<decltype(RegistryReadKey)> m_read{VEV_SETUP_LIBRARY, "RegistryReadKey"};
    base::LateCall<decltype(RegistryConfigureKey)> m_write{VEV_SETUP_LIBRARY, "RegistryConfigureKey"};
};

struct DirectoryObject {
    VEV_DV_SESS& session;
    uint16_t objectClass;
    std::string name;

    std::optional<wire::Bytes> Read(VEV_ATTR_ID id, uint32_t most, uint32_t type = VEV_ATTR_BINARY) const
    {
        wire::Bytes value(most);
        uint32_t offset = 0, count = most, flags = 0;
        if (VevGetSDvAttr(&session, name.c_str(), objectClass, &id, &type, &offset, &count, value.data(), &flags))
            return std::nullopt;
        value.resize(std::min(count, most));
        return value;
    }

    std::string ReadName(VEV_ATTR_ID id) const
    {
        const wire::Bytes value = Read(id, VEV_NAME_SIZE, VEV_ATTR_STRING).value_or(wire::Bytes());
        return std::string(value.begin(), std::ranges::find(value, 0));
    }

    void Write(VEV_ATTR_ID id, uint32_t type, const void* value, size_t size) const
    {
        uint32_t offset = 0, flags = VEV_ATTR_REPLACE;
        VevSetSDvAttr(&session, name.c_str(), objectClass, &id, type, &offset, size, value, &flags);
    }

    template <typename Record>
    void Write(VEV_ATTR_ID id, const Record& record) const
    {
        Write(id, VEV_ATTR_BINARY, &record, sizeof record);
    }
};

/// What there is to do with the object of the computer's name.
enum class Claim {
    Register,
    AlreadyOurs,
    TryNewName,
    Leave,
};

class Registration {
public:
    explicit Registration(const VEV_DV_SESS& session) : m_session(session) { VevGetUserName(m_user.data()); }

    /// True when the user has chosen another name, which is to be tried next.
    bool TryStoredName()
    {
        const Name stored = m_settings.ComputerName();
        if (stored.empty())
            return false;
        const DirectoryObject computer{m_session, VEV_CLASS_SERVICE, Complete(stored)};
        const Status creation = VevAddSvc(&m_session, computer.name.c_str(), "Computer Name", nullptr,
                                          VEV_SVC_TYPE_PC_BASED, nullptr, false);

        const Claim claim = Judge(computer, creation);
        if (claim == Claim::Leave)
            LogRefusal(computer.name, creation);
        if (claim == Claim::Register)
            Describe(computer);
        if (claim == Claim::Register || claim == Claim::AlreadyOurs) {
            RecordLogin(computer);
            if (stored != computer.name)
                m_settings.SetComputerName(computer.name);
        }
        return claim == Claim::TryNewName;
    }

private:
    std::string Complete(std::string_view name)
    {
        if (name.find('@') != std::string_view::npos)
            return std::string(name);
        const DirectoryObject ownGroup{m_session, VEV_CLASS_GROUP, std::string(ParentOf(m_user))};
        const std::string group = ownGroup.ReadName(kComputerGroup);
        return std::string(name) + '@' + (group.empty() ? ownGroup.name : group);
    }

    Claim Judge(const DirectoryObject& computer, Status creation) const
    {
        if (creation == VEV_OK)
            return Claim::Register;
        if (creation != VEV_SVC_EXISTS && creation != VEV_DV_EXISTS)
            return Claim::Leave;
        if (auto product = computer.Read(kProduct, sizeof(Product))) {
            product->resize(sizeof kClientComputer);
            if (std::memcmp(product->data(), &kClientComputer, sizeof kClientComputer) != 0)
                return Claim::Leave;
        }
        if (const auto adapter = computer.Read(kAdapterAddress, kAdapterAddressSize)) {
            if (std::ranges::all_of(*adapter, [](uint8_t byte) { return byte == 0; }))
                return Claim::Register;
            if (*adapter == m_adapter)
                return Claim::AlreadyOurs;
        }
        return AskUser(computer);
    }

    Claim AskUser(const DirectoryObject& computer) const
    {
        NameConflict conflict{computer.name, computer.ReadName(kLastUser)};
        switch (AskAboutComputerName(conflict)) {
        case NameChoice::TakeOver:
            return Claim::Register;
        case NameChoice::UseTypedName:
            m_settings.SetComputerName(conflict.computer);
            return Claim::TryNewName;
        default:
            return Claim::Leave;
        }
    }

    void Describe(const DirectoryObject& computer) const
    {
        computer.Write(kProduct, Product());
        computer.Write(kAdapterAddress, VEV_ATTR_BINARY, m_adapter.data(), m_adapter.size());
        computer.Write(kLastUser, VEV_ATTR_STRING, m_user.c_str(), m_user.size());
        computer.Write(kPlatform, kWindowsNt);
        computer.Write(kSystemVersion, SystemVersion());
        computer.Write(kClientVersion, ClientVersion());
    }

    void RecordLogin(const DirectoryObject& computer)
    {
        computer.Write(kLoginTime, Now());
        if (const auto port = m_settings.NetAddress())
            VevSetSSppPort(&m_session, computer.name.c_str(), &*port, nullptr, nullptr);
    }

    static void LogRefusal(const std::string& name, Status status)
    {
        if (const base::LateCall<decltype(OrvexLogError)> logError{VEV_COMMON_LIBRARY, "OrvexLogError"})
            logError(base::Format("%s :=%d", name.c_str(), status).c_str(), VEV_EVENT_REGISTRATION_ERROR);
    }

    VEV_DV_SESS m_session;
    Name m_user;
    const ComputerSettings m_settings;
    const wire::Bytes m_adapter = OwnAdapterAddress();
};

} // namespace

void RegisterComputer(uint32_t directorySession, const VEV_PORT& directory)
{
    // The login stands whatever happens here.
    base::Guarded([&] {
        Registration registration(LoginSession(directory, directorySession));
        while (registration.TryStoredName()) {
        }
    });
}

} // namespace api

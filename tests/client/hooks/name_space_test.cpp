/*
 * Loads the name space provider orxnet32.dll, obtains its function table and registers, finds and
 * removes services through it. Set, Find and Describe wrap the provider's functions, while
 * StoredList and StoreList reach the list behind them directly through the test's own session. So
 * a test can check what a call stored, or plant a list the provider would not write. Names without
 * a group are completed from the groups that the fixture writes to the registry.
 */
#include "client/providers/network/name_space/interface_nt.h"

#include "orvex/attributes.h"
#include "platform/base/library.h"
#include "platform/base/registry.h"
#include "tests/support/fenced.h"
#include "tests/support/lab_test.h"
#include "tests/support/program_output.h"

#include <cstring>

namespace test {
namespace {

GUID g_first{1}, g_second{2};

constexpr char kApp[] = "App@Support@Acme";
constexpr VEV_ATTR_ID kList{18, 6};

class NameSpaceTest : public AdminTest {
protected:
    NameSpaceTest()
    {
        // The long group comes first, yet "App" must be completed to App@Support@Acme, so a group
        // that does not lead to the object may not end the search.
        const std::string groups[] = {std::string(60, 'g') + "@Acme", "Support@Acme"};
        m_computer.WriteStrings("Groups", groups);
        m_computer.WriteString("Name", "Desk@Support@Acme");
        VevInitDvSession(VEV_CHARSET_ANSI, nullptr, &session);

        const auto load = base::FindExport<decltype(NPLoadNameSpaces)>(m_library.Get(), "NPLoadNameSpaces");
        // The first call must raise `size` from 31 to what is needed, because the second call
        // passes the same variable and has to succeed.
        DWORD version, size = 31;
        EXPECT_EQ(load(&version, m_spaces.Get(), &size), -1);
        EXPECT_EQ(load(&version, m_spaces.Get(), &size), 1);
        provider = m_spaces.Get<NameSpace>()->functions;
    }
    // A null subkey empties the key itself, so no name or groups are left for later tests. The
    // handle is still open here, since members are destroyed after this body.
    ~NameSpaceTest() { RegDeleteTreeA(m_computer.Get(), nullptr); }

    /// The address is 16 times `byte`.
    DWORD Set(DWORD operation, GUID* serviceClass, std::wstring name, BYTE byte = 0, std::wstring comment = L"",
              DWORD length = 16) const
    {
        const FencedBytes address(length);
        std::memset(address.Get(), byte, length);
        SERVICE_ADDRESSES addresses{1, {{3, 0, length, 0, address.Get<BYTE>()}}};
        const SERVICE_INFOW service{.lpServiceType = serviceClass,
                                    .lpServiceName = name.data(),
                                    .lpComment = comment.data(),
                                    .lpServiceAddress = &addresses};
        return provider->setService(operation, VEV_NAME_SPACE, 0, &service);
    }

    /// The last byte of the address, or the error negated.
    int Find(GUID* serviceClass, const wchar_t* name, DWORD size = 40) const
    {
        const FencedBytes buffer(size);
        const int found =
            provider->getAddressByName(serviceClass, name, nullptr, 0, buffer.Get(), &size, nullptr, nullptr);
        // Read before the checks below, which could change the thread's last error.
        const int error = GetLastError();
        // Holds on failure too: a call with 39 bytes must report 40.
        EXPECT_EQ(size, 40u);
        if (found != 1)
            return -error;
        const auto* address = reinterpret_cast<BYTE*>(buffer.Get<CSADDR_INFO>()->RemoteAddr.lpSockaddr);
        // These two bytes come back as 03 00 whatever was registered. Only later bytes show the
        // value given to Set, so the last one is returned.
        EXPECT_EQ(lab::Bytes(address, address + 2), FromHex("0300"));
        return address[15];
    }

    /// "NAME|COMMENT|COMPUTER"
    std::wstring Describe(GUID* serviceClass, const wchar_t* name) const
    {
        DWORD size = 0;
        // Asks for the size only. It is 896 whatever the length of the texts.
        EXPECT_EQ(provider->getService(serviceClass, name, PROP_ALL, nullptr, &size), -1);
        EXPECT_EQ(size, 896u);
        const FencedBytes buffer(size);
        if (provider->getService(serviceClass, name, PROP_ALL, buffer.Get(), &size) != 0)
            return L"error " + std::to_wstring(GetLastError());
        const SERVICE_INFOW& service = *buffer.Get<SERVICE_INFOW>();
        return std::wstring(service.lpServiceName) + L'|' + service.lpComment + L'|' + service.lpMachineName;
    }

    // Returns the raw bytes, or "status N" on failure, so that one comparison covers both. The
    // buffer of 1000 bytes holds three entries of 296.
    std::string StoredList()
    {
        std::string list(1000, '\0');
        uint32_t type = VEV_ATTR_BINARY, offset = 0, count = list.size(), flags = 0;
        const VEV_STATUS status =
            VevGetSDvAttr(&session, kApp, VEV_CLASS_SERVICE, &kList, &type, &offset, &count, list.data(), &flags);
        return status ? "status " + std::to_string(status) : list.substr(0, count);
    }
    // Replaces the whole list without the provider. A failed ASSERT leaves only this function, not
    // the calling test.
    void StoreList(const std::string& list)
    {
        uint32_t offset = 0, flags = VEV_ATTR_REPLACE;
        ASSERT_EQ(VevSetSDvAttr(&session, kApp, VEV_CLASS_SERVICE, &kList, VEV_ATTR_BINARY, &offset, list.size(),
                                list.data(), &flags),
                  0);
    }

    const NameSpaceFunctions* provider;
    VEV_DV_SESS session;

private:
    const base::RegistryKey m_computer =
        base::RegistryKey::Create(HKEY_LOCAL_MACHINE, "SOFTWARE\\Tolmar\\Computer", KEY_ALL_ACCESS);
    const base::Library m_library{LoadLibraryA("C:\\Orvex\\orxws\\orxnet32.dll")};
    const FencedBytes m_spaces{32};
};

TEST_F(NameSpaceTest, ClassesAreRegisteredFoundThroughAGroupAndRemoved)
{
    ASSERT_EQ(Set(SERVICE_REGISTER, &g_first, L"App", 0x11, L"D\u00E9mo"), 0u);
    // An entry starts with its size, 0x128 or 296, in little-endian order, then the class, a
    // number and the comment in single-byte characters. The comment starts at byte 24 and takes
    // 256 bytes, which leaves 16 for the address.
    const lab::Bytes expected = FromHex("28010000 01000000000000000000000000000000 02000000 44E96D6F00");
    EXPECT_THAT(StoredList(), testing::StartsWith(std::string(expected.begin(), expected.end())));
    ASSERT_EQ(Set(SERVICE_ADD_TYPE, &g_second, L"App@Support@Acme", 0x22), 0u);
    // Registering the same class again replaces its address but adds no entry, and the empty
    // comment leaves the earlier one in place, as the checks below show.
    ASSERT_EQ(Set(SERVICE_REGISTER, &g_first, L"App", 0x33), 0u);
    EXPECT_EQ(StoredList().size(), 2 * 296u);

    EXPECT_EQ(Find(&g_first, L"App"), 0x33);
    EXPECT_EQ(Find(&g_first, L"App", 39), -ERROR_INSUFFICIENT_BUFFER);
    EXPECT_EQ(Describe(&g_first, L"App"), L"App@Support@Acme|D\u00E9mo|Desk@Support@Acme");
    // This class was added without a comment, so a default text appears.
    EXPECT_EQ(Describe(&g_second, L"App"), L"App@Support@Acme|PC-Service Interface|Desk@Support@Acme");

    EXPECT_EQ(Set(SERVICE_DEREGISTER, nullptr, L"App"), 67u) << "the object is still in use";
    // Removing one class leaves the other findable, and removing it twice is an error.
    EXPECT_EQ(Set(SERVICE_DEREGISTER, &g_first, L"App"), 0u);
    EXPECT_EQ(Set(SERVICE_DEREGISTER, &g_first, L"App"), 67u);
    EXPECT_EQ(Find(&g_first, L"App"), -67);
    EXPECT_EQ(Find(&g_second, L"App"), 0x22);
    EXPECT_EQ(Set(SERVICE_DELETE_TYPE, &g_second, L"App"), 67u) << "its name is not completed";
    EXPECT_EQ(Set(SERVICE_DEREGISTER, &g_second, L"App"), 0u);
    // The status differs between an object whose last entry is gone, 1055, and no object at all,
    // 1013. Only the first can still be deregistered without a class.
    EXPECT_EQ(StoredList(), "status 1055");
    EXPECT_EQ(Set(SERVICE_DEREGISTER, nullptr, L"App"), 0u);
    EXPECT_EQ(StoredList(), "status 1013");
}

TEST_F(NameSpaceTest, WithoutAClassTheObjectsOwnAddressIsMeant)
{
    // An empty name stands for the computer's own object, and its comment is cut to 259
    // characters.
    ASSERT_EQ(Set(SERVICE_REGISTER, nullptr, L"", 0x44, std::wstring(300, 'c')), 0u);
    EXPECT_EQ(Find(nullptr, nullptr), 0x44);
    EXPECT_EQ(Describe(nullptr, L"Desk"), L"Desk@Support@Acme|" + std::wstring(259, 'c') + L"|Desk@Support@Acme");

    EXPECT_EQ(Set(SERVICE_DEREGISTER, nullptr, L"Docs@Sales@Acme"), 67u);
    char fileService[VEV_NAME_SIZE] = "Docs@Sales@Acme";
    EXPECT_EQ(VevFormatDvName(fileService), 0);
}

TEST_F(NameSpaceTest, RefusesWhatDoesNotFit)
{
    EXPECT_EQ(Set(SERVICE_REGISTER, &g_first, L"App", 1, L"", 15), 1241u);
    EXPECT_EQ(Set(6, &g_first, L"App"), 87u);
    // The name has 16 characters and 48 spaces. The padding counts, so it is refused rather than
    // trimmed.
    EXPECT_EQ(Set(SERVICE_REGISTER, &g_first, L"App@Support@Acme" + std::wstring(48, ' ')), 67u);
    EXPECT_EQ(Set(SERVICE_FLUSH, &g_first, L"App"), 0u);
    // None of the calls above may have created the object.
    EXPECT_EQ(StoredList(), "status 1013");

    ASSERT_EQ(Set(SERVICE_REGISTER, &g_first, L"App"), 0u);
    const std::string entry = StoredList();
    std::string full;
    // Stops at 221 entries, 65416 bytes, because one more would make 65712. Registering a second
    // class must then fail, as it cannot reuse an existing entry.
    while (full.size() + entry.size() <= 65535)
        full += entry;
    StoreList(full);
    EXPECT_EQ(Set(SERVICE_REGISTER, &g_second, L"App"), 14u);
}

TEST_F(NameSpaceTest, ADamagedListIsReadAsFarAsItIsWholeAndNeverRewritten)
{
    ASSERT_EQ(Set(SERVICE_REGISTER, &g_first, L"App", 0x11), 0u);
    // Fills the whole comment field, so no terminating zero ends the text and the reader must stop
    // at 256 characters.
    const std::string good = StoredList().replace(24, 256, 256, 'x');
    // Copies the good entry, turns its class into `g_second` and gives it the size under test.
    const auto withSize = [&](uint32_t size) {
        std::string entry = good;
        entry[4] = 2;
        return entry.replace(0, 4, reinterpret_cast<char*>(&size), 4);
    };
    // A size of 0 would never advance, 297 is one byte more than is left, 0xFFFFFFFF could wrap
    // when added to an offset, and the last entry lacks its final byte.
    for (const std::string& rest : {withSize(0), withSize(297), withSize(0xFFFFFFFF), withSize(296).substr(0, 295)}) {
        StoreList(good + rest);
        EXPECT_EQ(Describe(&g_first, L"App"), L"App@Support@Acme|" + std::wstring(256, 'x') + L"|Desk@Support@Acme");
        EXPECT_EQ(Find(&g_second, L"App"), -67);
        // Even the intact entry may not be removed, since rewriting the list would drop the bytes
        // that could not be read.
        EXPECT_EQ(Set(SERVICE_DEREGISTER, &g_first, L"App"), 67u);
        EXPECT_EQ(StoredList(), good + rest);
    }
}

TEST_F(NameSpaceTest, AFailedWriteLosesNoOtherRegistrationAndALogoutEndsTheSession)
{
    ASSERT_EQ(Set(SERVICE_REGISTER, &g_first, L"App", 0x11), 0u);
    lab.ClearRequests();
    ASSERT_EQ(Set(SERVICE_REGISTER, &g_second, L"App", 0x22), 0u);
    const auto requests = lab.Requests();
    // The request with the largest body is taken to be the write, as it carries the whole list.
    // Clearing the requests first keeps the earlier registration out of the choice.
    const auto write = std::ranges::max(requests, {}, [](const lab::Request& request) { return request.body.size(); });
    lab.FailNext(write.target, VEV_DV_BUSY);
    EXPECT_NE(Set(SERVICE_DEREGISTER, &g_first, L"App"), 0u);
    EXPECT_EQ(Find(&g_second, L"App"), 0x22);

    lab.LogOut();
    EXPECT_LT(Find(&g_second, L"App"), 0) << "the session must not outlive its user";
}

TEST_F(NameSpaceTest, TheExampleRegistersFindsAndDeregisters)
{
    EXPECT_EQ(OutputOf("find_service"), "App: 03 00 00 20 00 01 80 01 01 90 00 00 00 00 00 00\nApp: error 67\n");
}

} // namespace
} // namespace test

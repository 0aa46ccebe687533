// One of the library's reading calls, with its seven arguments.
#pragma once

#include "orvex/alerts.h"
#include "orvex/history.h"
#include "orvex/management_interfaces.h"
#include "orvex/management_protocols.h"
#include "orvex/management_services.h"
#include "platform/base/files.h"
#include "platform/base/strings.h"
#include "tests/support/fenced.h"
#include "tests/support/lab_test.h"

namespace nsm_test {

constexpr VEV_NSM_SERVER kS1{"S1"};
/// Its agent speaks only the first protocol.
constexpr VEV_NSM_SERVER kS2{"S2"};
constexpr uint16_t kCurrentAgentPort = 25;
constexpr char kService[] = "Docs@Sales@Acme";

struct Reading {
    uint32_t level = VEV_NSM_LEVEL_CURRENT;
    VEV_NSM_SERVER server = kS1;
    uint16_t size = 8192;
    uint16_t needed = 0;
    uint32_t cursor = 0;
    test::FencedBytes buffer{1};

    /// Into a new buffer of `size` bytes, which ends at a fence.
    template <typename Selector>
    VEV_STATUS operator()(auto function, Selector selector)
    {
        buffer = test::FencedBytes(size);
        return function(&level, &server, &selector, buffer.Get(), size, &needed, &cursor);
    }
    VEV_STATUS operator()(auto function, int infoClass) { return (*this)(function, static_cast<uint16_t>(infoClass)); }

    template <typename Record>
    const Record& As() const
    {
        return *buffer.Get<Record>();
    }

    template <typename Entry>
    std::vector<Entry> List() const
    {
        const auto& list = As<VEV_NSM_LIST>();
        EXPECT_EQ(list.entries, buffer.Get() + sizeof list);
        const auto* entries = static_cast<const Entry*>(list.entries);
        return {entries, entries + list.count};
    }

    /// The answer from an offset on.
    lab::Bytes Bytes(size_t offset = 0) const
    {
        return {buffer.Get<uint8_t>() + offset, buffer.Get<uint8_t>() + needed};
    }
};

inline VEV_PSTK_SELECTOR Table(uint16_t type, uint16_t family = VEV_PSTK_FAMILY_ORVEX)
{
    return {.type = type, .family = family, .currentAgent = 1};
}

inline VEV_SVC_SELECTOR Service(uint16_t kind, std::string_view name = kService)
{
    VEV_SVC_SELECTOR selector{kind};
    base::CopyText(selector.service, name);
    return selector;
}

/// In the servers' folder for them, on the current drive.
inline void WriteMessageFile(const std::string& name, std::string_view content)
{
    const std::string path = base::JoinPath(R"(\disk1\TFS\ORVEXFiles\dos\usa\messages)", name);
    ASSERT_TRUE(base::CreateFolders(base::FolderOf(path)) && base::WriteWholeFile(path, content));
}

/// Makes the current drive the workstation's own, where message files can be written.
class ManagementTest : public test::AdminTest {
protected:
    ManagementTest() { SetCurrentDirectoryA("C:\\"); }

    Reading read;
};

} // namespace nsm_test

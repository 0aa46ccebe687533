#include "console/browse/attributes/attribute_access.h"

#include "console/browse/resource.h"
#include "platform/appfw/window.h"
#include "platform/base/strings.h"
#include "platform/base/sync.h"

#include <algorithm>

namespace browse {
namespace {

constexpr uint32_t kValueSize = 511;
constexpr uint32_t kMostNumbersShown = 100;
constexpr size_t kBytesPerDumpLine = 16;

// Only the dialog that holds the view file goes on to use these.
VEV_DV_SESS libraryDirSession;
char avdWorkBuffer[16384];

/// When it cannot be started, the call that gets it fails, and the next one tries again.
VEV_DV_SESS* GetDirectorySession()
{
    if (!libraryDirSession.open)
        VevStartDvSession(nullptr, VEV_CHARSET_LATIN1, nullptr, &libraryDirSession);
    return &libraryDirSession;
}

void AppendHexDump(std::string_view bytes, std::string& text)
{
    for (size_t start = 0; start < bytes.size(); start += kBytesPerDumpLine) {
        std::string digits;
        std::string characters;
        for (const char byte : bytes.substr(start, kBytesPerDumpLine)) {
            digits += base::Format("%02x ", static_cast<uint8_t>(byte));
            characters += byte >= ' ' && byte <= '~' ? byte : '.';
        }
        digits.resize(3 * kBytesPerDumpLine, ' ');
        characters.resize(kBytesPerDumpLine, '.');
        text += digits + "> " + characters + " <  |  ";
    }
}

std::string NumbersText(std::span<const uint32_t> numbers)
{
    std::vector<std::string> texts;
    for (const uint32_t number : numbers)
        texts.push_back(std::to_string(number));
    return base::Join(texts, ", ");
}

std::string ValueText(uint32_t type, const uint32_t* value, uint32_t count)
{
    const std::string_view bytes(reinterpret_cast<const char*>(value), count);
    std::string text;
    switch (type) {
    case VEV_ATTR_BOOLEAN:
        return appfw::LoadText(count == 0 ? IDS_EMPTY_BOOLEAN : IDS_BOOLEAN);
    case VEV_ATTR_STRING:
        return std::string(base::TextIn(bytes));
    case VEV_ATTR_INTEGER:
        return NumbersText({value, std::min(count, kMostNumbersShown)});
    case VEV_ATTR_ASN1:
        text = "ASN1: ";
        [[fallthrough]];
    case VEV_ATTR_BINARY:
        AppendHexDump(bytes, text);
        return text;
    default:
        return appfw::LoadText(IDS_UNKNOWN_TYPE);
    }
}

} // namespace

AttributeViewFile::~AttributeViewFile()
{
    if (m_open)
        VevCloseAvdFile();
}

VEV_STATUS AttributeViewFile::OpenAttributeViewFile(const std::string& path)
{
    // Dialogs on several threads may try at once.
    static base::CriticalSection lock;
    const std::scoped_lock hold(lock);
    const appfw::WaitCursor waiting;
    const VEV_STATUS status = VevOpenAvdFile(GetDirectorySession(), path.c_str(), avdWorkBuffer, sizeof avdWorkBuffer);
    m_open |= status == VEV_OK;
    return status;
}

VEV_STATUS MapCategoryFilter(uint16_t category, VEV_AVD_FILTER& filter)
{
    filter = {.viewClass = category};
    return VevMapAvdFilter(VEV_AVD_BY_VIEW_CLASS, &filter);
}

std::string GetAttributeDisplayName(VEV_ATTR_ID id, uint16_t category)
{
    VEV_AVD_FILTER filter;
    VEV_AVD_ATTR attribute{.vendor = id.vendor, .attribute = id.attribute};
    if (MapCategoryFilter(category, filter) || VevMapAvdAttribute(VEV_AVD_BY_NUMBERS, filter.index, &attribute))
        return {};
    return std::string(base::TextIn(attribute.name));
}

VEV_STATUS ScanAttributes(const DirectoryObject& object, std::vector<VEV_ATTR_ID>& ids)
{
    const appfw::WaitCursor waiting;
    return orvex::ScanAttributes(GetDirectorySession(), object.name.c_str(), object.objectClass, ids);
}

VEV_STATUS GetAttributeValueText(const DirectoryObject& object, VEV_ATTR_ID id, std::string& text)
{
    const appfw::WaitCursor waiting;
    const char* name = object.name.c_str();
    uint32_t type = 0;
    uint32_t size = 0;
    uint32_t count = 0;
    VEV_STATUS status = VevGetSDvAttrInfo(GetDirectorySession(), name, object.objectClass, &id, &type, &size, &count);
    if (status) {
        text = appfw::FormatText(IDS_SCAN_FAILED, status, name);
        return status;
    }

    uint32_t value[(kValueSize + 1) / sizeof(uint32_t)];
    uint32_t offset = 0;
    uint32_t flags = 0;
    count = type == VEV_ATTR_INTEGER ? kValueSize / sizeof(uint32_t) : kValueSize;
    status = VevGetSDvAttr(GetDirectorySession(), name, object.objectClass, &id, &type, &offset, &count, value, &flags);
    text = status ? appfw::FormatText(IDS_ERROR, status) : ValueText(type, value, count);
    return status;
}

} // namespace browse

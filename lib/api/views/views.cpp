// The process's one open view file, and the character set of its caller.
#include "lib/api/directory/caller_text.h"
#include "lib/api/views/view_file.h"
#include "platform/base/files.h"
#include "platform/base/immortal.h"
#include "platform/base/sync.h"

#include <algorithm>
#include <utility>

namespace api {
namespace {

constexpr size_t kUsualTextLimit = 200;

struct OpenViewFile {
    ViewFile file;
    uint16_t option = VEV_CHARSET_RAW;
};

std::optional<OpenViewFile> openViewFile;

/// Every export holds this while it looks at the file.
auto HoldViewFile()
{
    static base::Immortal<base::CriticalSection> lock;
    return std::scoped_lock(*lock);
}

void ConvertName(Conversion conversion, char* name)
{
    Convert(openViewFile->option, conversion, name);
}

/// A copy of a caller's record whose name is terminated and in the file's character set.
template <typename Record>
Record InLatin1(Record record)
{
    record.name[sizeof record.name - 1] = '\0';
    ConvertName(Conversion::ToLatin1, record.name);
    return record;
}

template <typename Record, typename Fetch>
Status GetPage(VEV_AVD_LIST* list, Record* records, const Fetch& fetch)
{
    const auto hold = HoldViewFile();
    if (!openViewFile)
        return VEV_AVD_NOT_OPEN;
    if (!list || !records)
        return VEV_AVD_BAD_ARGUMENT;
    VEV_AVD_LIST request = InLatin1(*list);
    const Status status = fetch(openViewFile->file, request);
    // The caller may send its name again.
    std::ranges::copy(list->name, request.name);
    *list = request;
    for (Record& record : std::span(records, status == VEV_OK ? request.count : 0))
        ConvertName(Conversion::FromLatin1, record.name);
    return status;
}

template <typename Record, typename Find>
Status Complete(Record* record, const Find& find)
{
    const auto hold = HoldViewFile();
    if (!openViewFile)
        return VEV_AVD_NOT_OPEN;
    if (!record)
        return VEV_AVD_BAD_ARGUMENT;
    Record found = InLatin1(*record);
    const Status status = find(openViewFile->file, found);
    if (status == VEV_OK || status == VEV_AVD_GENERAL_MATCH) {
        ConvertName(Conversion::FromLatin1, found.name);
        *record = found;
    }
    return status;
}

} // namespace
} // namespace api

using api::openViewFile;
using api::ViewFile;

VEV_STATUS WINAPI VevOpenAvdFile(const VEV_DV_SESS* session, const char* path, void* workBuffer, uint32_t workSize)
{
    const auto hold = api::HoldViewFile();
    if (openViewFile)
        return VEV_AVD_ALREADY_OPEN;
    if (!session || !session->open)
        return VEV_DV_NO_SESSION;
    return Guarded([&] {
        auto content = path ? base::ReadWholeFile(path) : std::nullopt;
        if (!content)
            return VEV_AVD_CANNOT_OPEN;
        // The whole file is read at once, so all that a work buffer still does is admit longer texts.
        const size_t textLimit = std::max<size_t>(api::kUsualTextLimit, workBuffer ? workSize / 2 : 0);
        ViewFile file;
        if (const Status status = file.Load(std::move(*content), textLimit))
            return status;
        openViewFile = api::OpenViewFile{std::move(file), session->option};
        return VEV_OK;
    });
}

VEV_STATUS WINAPI VevCloseAvdFile()
{
    const auto hold = api::HoldViewFile();
    return std::exchange(openViewFile, std::nullopt) ? VEV_OK : VEV_AVD_NOT_OPEN;
}

VEV_STATUS WINAPI VevGetAvdHistory(uint32_t* time, char author[VEV_AVD_AUTHOR_SIZE])
{
    if (!time || !author)
        return VEV_AVD_BAD_ARGUMENT;
    const auto hold = api::HoldViewFile();
    if (!openViewFile)
        return VEV_AVD_NOT_OPEN;
    std::string_view stored;
    if (const Status status = openViewFile->file.History(*time, stored))
        return status;
    base::CopyText({author, VEV_AVD_AUTHOR_SIZE}, stored);
    api::ConvertName(api::Conversion::FromLatin1, author);
    return VEV_OK;
}

VEV_STATUS WINAPI VevGetAvdFilters(VEV_AVD_LIST* list, VEV_AVD_FILTER* filters)
{
    return api::GetPage(list, filters,
                        [&](ViewFile& file, VEV_AVD_LIST& request) { return file.Filters(request, filters); });
}

VEV_STATUS WINAPI VevGetAvdCollections(VEV_AVD_LIST* list, uint32_t filterIndex, VEV_AVD_COLLECTION* collections)
{
    return api::GetPage(list, collections, [&](ViewFile& file, VEV_AVD_LIST& request) {
        return file.Collections(request, filterIndex, collections);
    });
}

VEV_STATUS WINAPI VevGetAvdAttributes(VEV_AVD_LIST* list, uint32_t collectionKey, VEV_AVD_ATTR* attributes)
{
    return api::GetPage(list, attributes, [&](ViewFile& file, VEV_AVD_LIST& request) {
        return file.Attributes(request, collectionKey, attributes);
    });
}

VEV_STATUS WINAPI VevMapAvdFilter(uint32_t way, VEV_AVD_FILTER* filter)
{
    return api::Complete(filter, [&](ViewFile& file, VEV_AVD_FILTER& key) { return file.MapFilter(way, key); });
}

VEV_STATUS WINAPI VevMapAvdAttribute(uint32_t way, uint32_t filterIndex, VEV_AVD_ATTR* attribute)
{
    return api::Complete(attribute,
                         [&](ViewFile& file, VEV_AVD_ATTR& key) { return file.MapAttribute(way, filterIndex, key); });
}

/*
 * Logs the update's steps and packs file lists into bytes for the 16-bit partners. A list is a run
 * of records, each a counted name followed by a counted folder, and an empty name ends it.
 * MakeFileList writes this layout and PathsIn reads it, so both must change together.
 */
#include "lab/hosts/update/partner.h"

#include "lab/shared/host_calls.h"
#include "platform/base/process.h"

namespace lab {
namespace {

std::string Counted(const std::string& text)
{
    // "abc" becomes 3, 0, a, b, c, 0: the length excludes the final zero.
    return std::string{static_cast<char>(text.size()), static_cast<char>(text.size() >> 8)} + text + '\0';
}

size_t LengthAt(FileList position)
{
    return position[0] | position[1] << 8;
}

const char* TakeCounted(FileList& position)
{
    return reinterpret_cast<const char*>(std::exchange(position, position + 2 + LengthAt(position) + 1) + 2);
}

} // namespace

bool BeginStep(const std::string& step, const std::string& details)
{
    RecordHostCall("update " + step + (details.empty() ? "" : " ") + details);
    return base::ReadEnvironment("LAB_FAILING_STEP") != step;
}

std::string InClientFolder(std::string_view name)
{
    return base::JoinPath(update::ClientFolder(), name);
}

update::SegmentedPointer MakeFileList(const std::vector<std::string>& names)
{
    static std::string list;
    list.clear();
    for (const std::string& name : names)
        list += Counted(name) + Counted(update::ClientFolder());
    list += Counted("");
    return ToSegmented(list.data());
}

std::vector<std::string> PathsIn(FileList list)
{
    std::vector<std::string> paths;
    while (LengthAt(list) > 0) {
        const char* name = TakeCounted(list);
        // The folder is taken even for a blanked name, or the next record would be misread.
        if (const char* folder = TakeCounted(list); *name)
            paths.push_back(base::JoinPath(folder, name));
    }
    return paths;
}

} // namespace lab

// The patterns that browsing offers, kept in the client's INI file.
#include "lib/api/dvda/settings.h"
#include "lib/api/variables/registry_lock.h"
#include "lib/wire/status.h"
#include "orvex/dvda.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace api {
namespace {

constexpr char kPatternsKey[] = "Patterns";
constexpr char kEveryName[] = "*@*@*";
constexpr size_t kListSize = 8192;

using Patterns = std::vector<std::string>;

Patterns ReadPatterns()
{
    const std::string list = ReadDvdaSetting(kPatternsKey, kEveryName, kListSize);
    Patterns patterns;
    for (const std::string_view pattern : base::Split(list, ',')) {
        if (!pattern.empty())
            patterns.emplace_back(pattern);
    }
    return patterns;
}

bool WritePatterns(const Patterns& patterns)
{
    return WriteDvdaSetting(kPatternsKey, base::Join(patterns, ",").c_str());
}

auto Equals(const char* pattern)
{
    return [pattern](const std::string& listed) { return base::EqualsNoCase(listed, base::OrEmpty(pattern)); };
}

/// False when the list could not be locked or `action(patterns)` failed.
template <typename Action>
bool WithPatterns(const Action& action)
{
    const auto locked = [&] {
        const RegistryLock lock;
        if (!lock)
            return VEV_TIMED_OUT;
        return action(ReadPatterns()) ? VEV_OK : VEV_ACCESS_DENIED;
    };
    return Guarded(locked) == VEV_OK;
}

} // namespace
} // namespace api

int WINAPI VevGetDvdaContainerList(char* buffer, uint32_t* size)
{
    if (!buffer || !size || *size == 0)
        return 0;
    std::fill_n(buffer, std::min<size_t>(*size, 2), '\0');
    return api::WithPatterns([&](const api::Patterns& patterns) {
        char* end = buffer;
        for (const std::string& pattern : patterns) {
            // With its terminator and the empty string that ends the list.
            if (end - buffer + pattern.size() + 2 > *size)
                break;
            end = std::ranges::copy(pattern, end).out;
            *end++ = '\0';
        }
        *end = '\0';
        return true;
    });
}

int WINAPI VevAddDvdaContainer(const char* pattern, int atFront)
{
    // The comma separates the stored patterns.
    if (base::OrEmpty(pattern).find(',') != std::string_view::npos)
        return 0;
    return api::WithPatterns([&](api::Patterns patterns) {
        if (base::OrEmpty(pattern).empty() || std::ranges::any_of(patterns, api::Equals(pattern)))
            return true;
        patterns.insert(atFront ? patterns.begin() : patterns.end(), pattern);
        return api::WritePatterns(patterns);
    });
}

int WINAPI VevDeleteDvdaContainer(const char* pattern)
{
    return api::WithPatterns([&](api::Patterns patterns) {
        std::erase_if(patterns, api::Equals(pattern));
        return api::WritePatterns(patterns);
    });
}

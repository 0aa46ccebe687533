#include "setup/library/areas/transport/linkage.h"

#include "platform/base/files.h"
#include "platform/base/strings.h"
#include "setup/library/registry/keys.h"

#include <algorithm>

namespace setup {
namespace {

constexpr char kEnabledSubkey[] = "Vev\\Linkage";
constexpr char kDisabledSubkey[] = "Vev\\Linkage\\Disabled";

/// A key holds its bindings as three lists, which go in step.
constexpr std::array kColumns{"Bind", "Export", "Route"};
using Binding = std::array<std::string, kColumns.size()>;

const std::string& DeviceOf(const Binding& binding)
{
    return binding.front();
}

std::vector<Binding> ReadBindings(const char* subkey)
{
    const auto key = OpenMachineKey(ServiceKey(subkey));
    std::vector<Binding> bindings;
    for (size_t column = 0; column < kColumns.size(); ++column) {
        const Strings texts = key.ReadStrings(kColumns[column]).value_or(Strings());
        if (column == 0)
            bindings.resize(texts.size());
        for (size_t row = 0; row < std::min(texts.size(), bindings.size()); ++row)
            bindings[row][column] = texts[row];
    }
    return bindings;
}

/// The enabled ones first.
std::vector<Binding> AllBindings()
{
    std::vector<Binding> bindings = ReadBindings(kEnabledSubkey);
    std::ranges::copy(ReadBindings(kDisabledSubkey), std::back_inserter(bindings));
    return bindings;
}

void WriteBindings(const char* subkey, std::vector<Binding> bindings)
{
    // An empty text ends a list, so the bindings that lack one go last.
    std::ranges::stable_sort(bindings, {}, [](const Binding& binding) { return std::ranges::count(binding, ""); });
    const auto key = CreateMachineKey(ServiceKey(subkey));
    for (size_t column = 0; column < kColumns.size(); ++column) {
        Strings texts;
        for (const Binding& binding : bindings) {
            if (!binding[column].empty())
                texts.push_back(binding[column]);
        }
        key.WriteStrings(kColumns[column], texts);
    }
}

} // namespace

Strings Dependencies(const TransportSettings& settings)
{
    return settings.InIpMode() ? Strings{kTcpipService} : Strings();
}

void WriteLinkage(const TransportSettings& settings)
{
    std::vector<Binding> others = AllBindings();
    std::vector<Binding> enabled;
    for (const std::string& device : settings.Bindings()) {
        const auto isChosen = [&](const Binding& binding) {
            return base::EqualsNoCase(base::FileNameOf(DeviceOf(binding)), base::FileNameOf(device));
        };
        // Windows adds the rest of a new binding when it reviews them.
        const auto known = std::ranges::find_if(others, isChosen);
        enabled.push_back(known == others.end() ? Binding{device} : *known);
        std::erase_if(others, isChosen);
    }
    WriteBindings(kEnabledSubkey, enabled);
    WriteBindings(kDisabledSubkey, others);
    CreateMachineKey(ServiceKey(kEnabledSubkey)).WriteStrings("OtherDependencies", Dependencies(settings));
}

void RebuildBinding(TransportSettings& settings, bool keepChoice)
{
    const std::vector<Binding> bindings = AllBindings();
    const bool takesFirst = settings.adapter.empty() || (!keepChoice && ReadBindings(kEnabledSubkey).size() == 1);
    if (takesFirst && !bindings.empty())
        settings.adapter = base::FileNameOf(DeviceOf(bindings.front()));
    CreateMachineKey(ServiceKey("Vev\\Parameters")).WriteStrings("Bind", settings.Bindings());
    WriteLinkage(settings);
}

} // namespace setup

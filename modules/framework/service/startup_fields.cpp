#include "modules/framework/service/startup_fields.h"

#include "modules/framework/service/categories.h"
#include "platform/base/strings.h"

#include <algorithm>

namespace modules {
namespace {

using Fields = std::vector<std::string_view>;

constexpr std::string_view kOption = "-o";
/// Older print services must be told which printers they serve.
constexpr uint32_t kPrintersOptionalRevision = 50000;

constexpr int kWithOptionAlone[] = {8, 10, 12};
/// The first and the last category of each run.
constexpr std::pair<int, int> kWithOptionAndDrive[] = {{2, 4},   {9, 9},   {11, 11}, {14, 15}, {18, 20},
                                                       {22, 23}, {25, 39}, {41, 44}, {55, 55}};

Fields ScriptedFields(std::string_view configuration)
{
    Fields fields = base::Split(configuration, '\n');
    if (!fields.empty() && fields.back().empty())
        fields.pop_back();
    fields.insert(fields.begin(), kOption);
    return fields;
}

Fields FieldsFor(const StartupChoices& choices)
{
    const int kind = choices.category;
    if (kind == category::kPrint && choices.serverRevision < kPrintersOptionalRevision)
        return {kOption, choices.drive, "pcprinter", "any"};
    if (kind == category::kFileTransfer)
        return {kOption, "/disk1/tolmar/ftp/tmp"};
    if (kind == category::kScripted)
        return ScriptedFields(choices.configuration);
    if (std::ranges::count(kWithOptionAlone, kind))
        return {kOption};
    if (std::ranges::any_of(kWithOptionAndDrive, [kind](auto run) { return kind >= run.first && kind <= run.second; }))
        return {kOption, choices.drive};
    return {choices.drive};
}

} // namespace

VEV_FIELD_LIST StartupFields(const StartupChoices& choices)
{
    VEV_FIELD_LIST list{};
    for (const std::string_view field : FieldsFor(choices)) {
        if (list.count < std::size(list.fields))
            base::CopyText(list.fields[list.count++], field);
    }
    return list;
}

} // namespace modules

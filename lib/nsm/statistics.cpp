#include "lib/nsm/statistics.h"

#include "lib/wire/fields.h"

namespace nsm {
namespace {

struct Item {
    Descriptor descriptor;
    Value value;
};

std::optional<std::vector<Item>> ItemsOf(const Statistics& statistics)
{
    wire::Reader reader(statistics.block);
    std::vector<Item> items;
    while (items.size() < statistics.count) {
        const auto descriptor = reader.Read<Descriptor>();
        items.push_back({descriptor, ReadValue(reader, descriptor.type)});
        if (!reader.Ok())
            return std::nullopt;
    }
    return items;
}

} // namespace

VEV_NSM_NAMES DescribedBlock::NamesHead(const Answer& answer, size_t count) const
{
    VEV_NSM_NAMES head{
        .group = answer.At<char>(offsetof(VEV_NSM_NAMES, groupText)),
        .messageFile = answer.At<char>(offsetof(VEV_NSM_NAMES, messageFileText)),
        .count = static_cast<uint16_t>(count),
        .entries = answer.At(sizeof head),
    };
    base::CopyText(head.groupText, group);
    base::CopyText(head.messageFileText, wording.messageFile);
    return head;
}

void Statistics::ReadFrom(wire::Reader& reader)
{
    reader(group, wording.locale, count, wire::List(block), wording.messageFile);
}

Status Statistics::GiveNames(const Answer& answer, size_t limit) const
{
    answer.Write(0, NamesHead(answer, count));
    size_t end = sizeof(VEV_NSM_NAMES) + count * sizeof(char*);
    wire::Reader reader(block);
    for (size_t i = 0; i < count; ++i) {
        const std::string_view sent = reader.TakeText();
        if (!reader.Ok())
            return VEV_BAD_MESSAGE;
        const std::string name = wording.Translate(sent, limit);
        answer.Write(sizeof(VEV_NSM_NAMES) + i * sizeof(char*), answer.At<char>(end));
        answer.WriteText(end, name);
        end += name.size() + 1;
    }
    return answer.Need(end);
}

Status Statistics::GiveValues(const Answer& answer) const
{
    auto items = ItemsOf(*this);
    if (!items)
        return VEV_BAD_MESSAGE;

    std::vector<VEV_NSM_VALUE> entries;
    size_t end = sizeof(VEV_NSM_LIST) + items->size() * sizeof(VEV_NSM_VALUE);
    for (auto& [descriptor, value] : *items) {
        value.Translate(wording);
        entries.push_back({descriptor.type, descriptor.id, descriptor.length, answer.At(end)});
        answer.WriteBytes(end, value.form.data(), value.form.size());
        end += Aligned(value.room);
    }
    answer.WriteList(entries);
    return answer.Need(end);
}

Status Statistics::GiveCounters(const Answer& answer) const
{
    const auto items = ItemsOf(*this);
    if (!items)
        return VEV_BAD_MESSAGE;
    std::vector<uint32_t> counters;
    for (const Item& item : *items)
        counters.push_back(item.value.Number());
    return answer.GiveList(counters);
}

} // namespace nsm

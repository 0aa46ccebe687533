#include "lib/nsm/values.h"

#include "orvex/management.h"

#include <algorithm>

namespace nsm {
namespace {

enum class Shape {
    Unknown,
    Number,
    Raw,
    Text,
    CountedBytes,
    CountedWords,
};

struct Layout {
    Shape shape;
    /// The size in bytes or, where the value brings a count, the highest count.
    size_t size;
    std::initializer_list<uint16_t> types;
};

constexpr size_t kLongestName = 31;

constexpr Layout kUnknown{Shape::Unknown, 4};
const Layout kLayouts[] = {
    {Shape::Number, 1, {VEV_NSM_TYPE_BYTE}},
    {Shape::Number, 2, {VEV_NSM_TYPE_U16, 3, 4, 6, 8, 13, 14, 16, 25, 28, 29}},
    {Shape::Number, 4, {VEV_NSM_TYPE_U32, 5, 7, 15, 17, 26, 30, 31}},
    {Shape::Raw, 4, {VEV_NSM_TYPE_FOUR_BYTES}},
    {Shape::Raw, 6, {VEV_NSM_TYPE_SIX_BYTES}},
    {Shape::Text, 255, {VEV_NSM_TYPE_TEXT}},
    {Shape::Text, kLongestName, {VEV_NSM_TYPE_NAME}},
    {Shape::CountedBytes, 256, {VEV_NSM_TYPE_BYTES}},
    {Shape::CountedBytes, 255, {11}},
    {Shape::CountedBytes, 32, {12, 24}},
    {Shape::CountedBytes, 20, {22}},
    {Shape::CountedBytes, 8, {23}},
    {Shape::CountedWords, 255, {VEV_NSM_TYPE_WORDS}},
};

constexpr uint16_t kSettableTypes[] = {1, 2, 3, 8, 9, 10, 13, 18, 19, 20, 21, 25, 26, 30, 31};

const Layout& LayoutOf(uint16_t type)
{
    for (const Layout& layout : kLayouts) {
        if (std::ranges::count(layout.types, type))
            return layout;
    }
    return kUnknown;
}

size_t ElementSize(const Layout& layout)
{
    return layout.shape == Shape::CountedWords ? sizeof(uint16_t) : 1;
}

void ReadCounted(wire::Reader& reader, const Layout& layout, wire::Bytes& form)
{
    const size_t count = AppendNumber(reader, sizeof(uint16_t), form);
    if (count > layout.size)
        return reader.Fail();
    for (size_t i = 0; i < count; ++i)
        AppendNumber(reader, ElementSize(layout), form);
}

void WriteCounted(wire::Writer& writer, const Layout& layout, wire::ByteView form)
{
    const size_t count = NumberIn(form.first(sizeof(uint16_t)));
    const size_t width = ElementSize(layout);
    const wire::ByteView elements = form.subspan(sizeof(uint16_t));
    if (count * width > elements.size())
        return writer.Fail();
    writer.PutNumber(count, sizeof(uint16_t));
    for (size_t i = 0; i < count; ++i)
        writer.PutNumber(NumberIn(elements.subspan(i * width, width)), width);
}

void WriteText(wire::Writer& writer, wire::ByteView form)
{
    const std::string_view text = base::TextIn({reinterpret_cast<const char*>(form.data()), form.size()});
    if (text.size() == form.size())
        return writer.Fail();
    writer.PutText(text, form.size());
}

} // namespace

uint32_t AppendNumber(wire::Reader& reader, size_t width, wire::Bytes& form)
{
    const uint32_t number = reader.TakeNumber(width);
    const auto* bytes = reinterpret_cast<const uint8_t*>(&number);
    form.insert(form.end(), bytes, bytes + width);
    return number;
}

uint32_t NumberIn(wire::ByteView form)
{
    uint32_t number = 0;
    std::copy_n(form.data(), std::min(form.size(), sizeof number), reinterpret_cast<uint8_t*>(&number));
    return number;
}

wire::Bytes Terminated(std::string_view text)
{
    wire::Bytes form(text.begin(), text.end());
    form.push_back(0);
    return form;
}

uint32_t Value::Number() const
{
    return NumberIn(form);
}

void Value::Translate(const Wording& wording)
{
    if (type != VEV_NSM_TYPE_NAME)
        return;
    form = Terminated(wording.Translate(reinterpret_cast<const char*>(form.data()), kLongestName + 1));
    // As if the text itself had been sent: with its length, and an even number of bytes.
    room = sizeof(uint16_t) + form.size() / 2 * 2;
}

Value ReadValue(wire::Reader& reader, uint16_t type)
{
    const Layout& layout = LayoutOf(type);
    const size_t before = reader.Remaining();
    Value value{type};
    switch (layout.shape) {
    case Shape::Unknown:
        reader.TakeBytes(layout.size);
        break;
    case Shape::Number:
        AppendNumber(reader, layout.size, value.form);
        break;
    case Shape::Raw:
        std::ranges::copy(reader.TakeBytes(layout.size), std::back_inserter(value.form));
        break;
    case Shape::Text:
        value.form = Terminated(reader.TakeText().substr(0, layout.size));
        break;
    case Shape::CountedBytes:
    case Shape::CountedWords:
        ReadCounted(reader, layout, value.form);
        break;
    }
    value.room = before - reader.Remaining();
    return value;
}

void WriteValue(wire::Writer& writer, uint16_t type, wire::ByteView form)
{
    if (!std::ranges::count(kSettableTypes, type))
        return writer.Fail();
    const Layout& layout = LayoutOf(type);
    switch (layout.shape) {
    case Shape::Number:
        return writer.PutNumber(NumberIn(form.first(layout.size)), layout.size);
    case Shape::Raw:
        return writer.PutBytes(form.data(), layout.size);
    case Shape::Text:
        return WriteText(writer, form);
    default:
        return WriteCounted(writer, layout, form);
    }
}

} // namespace nsm

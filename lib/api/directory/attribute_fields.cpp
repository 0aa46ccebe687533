#include "lib/api/directory/attribute_fields.h"

void wire::Fields(Writer& writer, const VEV_ATTR_VALUE& value)
{
    writer(value.type);
    if (value.type == VEV_ATTR_NONE)
        return;
    if (value.type > VEV_ATTR_LAST_TYPE || (value.count && !value.data))
        return writer.Fail();
    writer(value.count);
    if (value.type != VEV_ATTR_INTEGER)
        return writer.PutBytes(value.data, value.count);
    for (const uint32_t word : std::span(static_cast<const uint32_t*>(value.data), value.count))
        writer(word);
}

void api::TypedValue::ReadFrom(wire::Reader& reader)
{
    data.clear();
    reader(type);
    if (type == VEV_ATTR_NONE)
        return;
    if (type > VEV_ATTR_LAST_TYPE)
        return reader.Fail();
    const size_t elementSize = ElementSize(type);
    const wire::ByteView elements = reader.TakeBytes(reader.Read<uint16_t>() * elementSize);
    data.assign(elements.begin(), elements.end());
    if (type == VEV_ATTR_INTEGER) {
        for (auto word = data.begin(); word != data.end(); word += elementSize)
            std::reverse(word, word + elementSize);
    }
}

#include "lib/mail/fields/value_decoding.h"

#include "lib/mail/caller.h"
#include "lib/mail/fields/value_types.h"

#include <algorithm>
#include <cstring>

namespace mail {
namespace {

class ValueDecoder {
public:
    ValueDecoder(const ValueType& type, std::string_view encoded) : m_type(type), m_reader(encoded) {}

    Status Into(VEV_MAIL_VALUE& value)
    {
        if (m_type.isList)
            ReadList(value);
        else if (m_type.IsBuffer())
            ReadBuffer(value);
        else
            ReadSingle(value);
        if (!m_reader.Ok())
            return VEV_BAD_MESSAGE;
        return m_cut ? VEV_MAIL_VALUE_CUT : VEV_OK;
    }

private:
    static size_t Room(const VEV_MAIL_VALUE& value) { return value.as.data ? value.length : 0; }

    void ReadSingle(VEV_MAIL_VALUE& value)
    {
        m_cut = !m_type.IsInline() && Room(value) < m_type.size;
        value.length = m_cut ? 0 : m_type.size;
        if (!m_cut)
            ReadElement(m_type.IsInline() ? &value.as : value.as.data);
    }

    void ReadList(VEV_MAIL_VALUE& list)
    {
        const auto count = m_reader.Number<uint32_t>();
        m_cut = count > Room(list);
        list.length = std::min<size_t>(count, Room(list));
        for (size_t i = 0; i < list.length && m_reader.Ok(); ++i)
            ReadElement(static_cast<char*>(list.as.data) + i * m_type.size);
    }

    void ReadElement(void* at)
    {
        const auto store = [&](const auto& element) { std::memcpy(at, &element, m_type.size); };
        if (m_type.IsBuffer())
            ReadBuffer(*static_cast<VEV_MAIL_VALUE*>(at));
        else if (m_type.form == Form::Character)
            m_reader.Take(1).copy(static_cast<char*>(at), 1);
        else if (m_type.form == Form::Number)
            store(ReadNumber());
        else if (m_type.form == Form::TimeStamp)
            store(ReadTimeStamp());
        else if (m_type.form == Form::Recipient)
            store(DecodeRecipient(m_reader));
        else if (m_type.form == Form::BodyPart)
            store(DecodeBodyPart(m_reader));
    }

    uint64_t ReadNumber()
    {
        if (m_type.isSigned)
            m_reader.SkipSign();
        uint64_t pattern = 0;
        for (size_t i = 0; i < m_type.size; ++i)
            pattern = pattern << 8 | m_reader.Number<uint8_t>();
        return pattern;
    }

    VEV_MAIL_TIME_STAMP ReadTimeStamp()
    {
        VEV_MAIL_TIME_STAMP stamp{m_reader.Number<uint32_t>(), m_reader.Number<int16_t>()};
        const std::string_view name = m_type.isList ? m_reader.Take(VEV_MAIL_ZONE_NAME_SIZE - 1) : m_reader.TakeRest();
        base::CopyText(stamp.zoneName, base::TextIn(name));
        return stamp;
    }

    void ReadBuffer(VEV_MAIL_VALUE& value)
    {
        VEV_MAIL_VALUE noRoom{};
        VEV_MAIL_VALUE* buffer = &value;
        if (m_type.form == Form::Tagged) {
            value.length = m_reader.Number<uint32_t>();
            buffer = value.as.data ? static_cast<VEV_MAIL_VALUE*>(value.as.data) : &noRoom;
        }
        const std::string_view bytes = m_type.isList ? m_reader.Take(m_reader.Number<uint32_t>()) : m_reader.TakeRest();
        m_cut |= bytes.size() > Room(*buffer);

        std::string fitting(bytes.substr(0, Room(*buffer)));
        buffer->length = fitting.size();
        if (fitting.empty())
            return;
        if (m_type.form == Form::Text) {
            fitting.back() = '\0';
            fitting = ToCaller(fitting);
        }
        std::memcpy(buffer->as.data, fitting.data(), fitting.size());
    }

    ValueType m_type;
    HexReader m_reader;
    bool m_cut = false;
};

} // namespace

Status DecodeValue(int32_t typeCode, std::string_view encoded, VEV_MAIL_VALUE& value)
{
    if (encoded.empty()) {
        value.length = 0;
        return VEV_OK;
    }
    const ValueType type = Describe(typeCode);
    if (type.form == Form::Unknown || (type.isList && type.form == Form::Nothing))
        return VEV_MAIL_BAD_VALUE_TYPE;
    return ValueDecoder(type, encoded).Into(value);
}

std::string DecodeText(std::string_view encoded)
{
    return ToCaller(base::TextIn(encoded));
}

VEV_MAIL_RECIPIENT DecodeRecipient(HexReader& reader)
{
    VEV_MAIL_RECIPIENT recipient{reader.Number<uint32_t>(), reader.Number<uint32_t>()};
    base::CopyText(recipient.name, DecodeText(reader.TakeRest()));
    return recipient;
}

VEV_MAIL_BODY_PART DecodeBodyPart(HexReader& reader)
{
    VEV_MAIL_BODY_PART part{.inUse = 1,
                            .number = static_cast<uint8_t>(reader.Number<uint16_t>()),
                            .first = reader.Number<uint16_t>(),
                            .second = reader.Number<uint16_t>()};
    std::ranges::copy(reader.Take(sizeof part.attributes), part.attributes);
    base::CopyText(part.name, DecodeText(reader.TakeRest()));
    return part;
}

} // namespace mail

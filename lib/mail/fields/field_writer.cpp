#include "lib/mail/fields/field_writer.h"

namespace mail {

Status FieldWriter::Add(const FieldItem& item)
{
    if (m_envelope.stream.TryAdd(item))
        return VEV_OK;
    if (!FieldStream::CanCarry(item))
        return VEV_MAIL_DATA_TOO_LONG;
    if (const Status status = Flush())
        return status;
    m_envelope.stream.TryAdd(item);
    return VEV_OK;
}

Status FieldWriter::Flush(uint32_t time)
{
    constexpr uint16_t kStoreMessage = 0;
    constexpr uint16_t kChangeStoredMessage = 2;
    const uint16_t purpose = m_envelope.kind == EnvelopeKind::Temporary ? kChangeStoredMessage : kStoreMessage;
    const LargePiece stream{m_envelope.stream.Encoded()};
    MessageId id;
    uint16_t continuation = 0;
    if (const Status status = m_folder.Ask(kStoreFields, rpc::In(m_envelope.id, stream, kSpare, time, purpose),
                                           rpc::Out(id, continuation)))
        return status;
    m_envelope.id = id;
    m_envelope.stream = {};
    return VEV_OK;
}

} // namespace mail

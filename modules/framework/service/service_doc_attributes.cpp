#include "modules/framework/service/service_doc.h"
#include "platform/base/line_ends.h"

namespace modules {
namespace {

const dirvale::AttributeKey kConfiguration{"", 1, 700};

constexpr uint32_t kLongestText = 1024;
constexpr Status kNotAString = 1;

constexpr int32_t kLongValuesRevision = 71000;
constexpr int32_t kLongValuesRevisionOnNT = 72000;

/// A carriage return, a line feed and the two together are each one line end.
std::string WithLineFeeds(std::string_view text)
{
    std::string changed;
    char previous = '\0';
    for (const char c : text) {
        if (c != '\r' && c != '\n')
            changed += c;
        else if (c == '\r' || previous != '\r')
            changed += '\n';
        previous = c;
    }
    return changed;
}

} // namespace

bool CZelServiceDoc::UseConfigARs()
{
    if (m_settledOnPieces)
        return *m_settledOnPieces;
    return GetServerRevision() < (GetIsANTServer() ? kLongValuesRevisionOnNT : kLongValuesRevision);
}

Status CZelServiceDoc::SettleStorage()
{
    const int32_t revision = GetServerRevision();
    if (revision <= 0)
        return GetObjectErrorCode() ? GetObjectErrorCode() : VEV_DV_UNAVAILABLE;
    if (revision >= kLongValuesRevision && revision < kLongValuesRevisionOnNT) {
        // An agent that does not know the question is not that of Windows NT.
        if (!IsServiceName() || (!Succeeded(m_agent.QueryServerInfo()) && m_result != VEV_NO_SUCH_PROCEDURE))
            return m_result;
    }
    m_settledOnPieces = UseConfigARs();
    return VEV_OK;
}

std::string CZelServiceDoc::GetServiceConfig()
{
    // A text beyond the usual size is read to its end too, since saving a part of it would lose the rest.
    std::string stored;
    int32_t offset = 0;
    std::optional<std::string> piece;
    do {
        piece = m_service.ReadAttributeData(kConfiguration, kLongestText, &offset);
        m_result = m_service.ObjectErrorCode();
        stored += piece.value_or("");
    } while (m_result == dirvale::kMoreFollows && piece && !piece->empty());

    if (m_result == VEV_OK)
        SetServiceConfig(base::TextIn(stored));
    return base::WithCarriageReturns(m_configuration);
}

void CZelServiceDoc::SetServiceConfig(std::string_view text)
{
    m_configuration = WithLineFeeds(text);
}

bool CZelServiceDoc::CommitServiceConfig()
{
    m_service.WriteAttributeData(kConfiguration, m_configuration, m_configuration.size() + 1, VEV_ATTR_STRING);
    return Succeeded(m_service.ObjectErrorCode());
}

Status CZelServiceDoc::AttrDel(VEV_ATTR_ID id)
{
    return m_result = VevDeleteSDvAttr(GetDvSession(), m_serviceName.c_str(), VEV_CLASS_SERVICE, &id);
}

Status CZelServiceDoc::AttrExists(VEV_ATTR_ID id)
{
    uint32_t type = 0, size = 0, count = 0;
    return m_result =
               VevGetSDvAttrInfo(GetDvSession(), m_serviceName.c_str(), VEV_CLASS_SERVICE, &id, &type, &size, &count);
}

Status CZelServiceDoc::ReadString(const std::string& object, uint16_t objectClass, VEV_ATTR_ID id, std::string& text)
{
    uint32_t type = 0, size = 0, count = 0;
    if (!Succeeded(VevGetSDvAttrInfo(GetDvSession(), object.c_str(), objectClass, &id, &type, &size, &count)))
        return m_result;
    if (type != VEV_ATTR_STRING)
        return m_result = kNotAString;

    char buffer[kLongestText] = {};
    uint32_t offset = 0, flags = 0;
    count = std::min(size, kLongestText);
    if (size == 0 ||
        Succeeded(VevGetSDvAttr(&m_session, object.c_str(), objectClass, &id, &type, &offset, &count, buffer, &flags)))
        text = base::TextIn(buffer);
    return m_result;
}

Status CZelServiceDoc::SetStringAttr(VEV_ATTR_ID id, const std::string& text)
{
    uint32_t offset = 0, flags = VEV_ATTR_REPLACE;
    return m_result = VevSetSDvAttr(GetDvSession(), m_serviceName.c_str(), VEV_CLASS_SERVICE, &id, VEV_ATTR_STRING,
                                    &offset, text.size() + 1, text.c_str(), &flags);
}

Status CZelServiceDoc::ReadRecord(uint16_t type, std::string& value)
{
    VEV_ASSOC_RECORD record{};
    char bytes[kRecordSize];
    uint16_t size = sizeof bytes;
    const Status status = VevGetSDvAssocRecord(GetDvSession(), type, m_serviceName.c_str(), VEV_CLASS_SERVICE, &record,
                                               nullptr, nullptr, bytes, &size);
    value.assign(bytes, status == VEV_OK ? size : 0);
    return IsNothingStored(status) ? VEV_OK : status;
}

Status CZelServiceDoc::WriteRecord(uint16_t type, std::string_view value)
{
    if (value.size() > kRecordSize)
        return VEV_DV_RECORD_TOO_LONG;
    const auto write = [&](decltype(VevSetSDvAssocRecord) call) {
        return call(GetDvSession(), type, m_serviceName.c_str(), VEV_CLASS_SERVICE, value.data(), value.size());
    };
    const Status status = write(VevSetSDvAssocRecord);
    return status == VEV_DV_NOT_FOUND ? write(VevAddSDvAssocRecord) : status;
}

Status CZelServiceDoc::ReadBytes(VEV_ATTR_ID id, void* buffer, uint32_t& size)
{
    uint32_t type = VEV_ATTR_BINARY, offset = 0, flags = 0;
    m_result = VevGetSDvAttr(GetDvSession(), m_serviceName.c_str(), VEV_CLASS_SERVICE, &id, &type, &offset, &size,
                             buffer, &flags);
    return m_result;
}

Status CZelServiceDoc::WriteBytes(VEV_ATTR_ID id, const void* bytes, size_t size)
{
    uint32_t offset = 0, flags = IsNothingStored(AttrExists(id)) ? 0 : VEV_ATTR_REPLACE;
    return m_result = VevSetSDvAttr(GetDvSession(), m_serviceName.c_str(), VEV_CLASS_SERVICE, &id, VEV_ATTR_BINARY,
                                    &offset, size, bytes, &flags);
}

} // namespace modules

#include "automation/server/objects/server.h"

namespace ole {
namespace {

using Self = CDirvaleServer;

/// The only type of server that there is.
constexpr int16_t kNativeServer = 1;

} // namespace

const DispatchTable& CDirvaleServer::Members() const
{
    static const DispatchTable kTable{
        IDirvaleServer,
        {
            Property("ServerName", &Self::FullName, Reported(&Self::Bind)),
            Property(
                "IsAnAdministrator", [](Self& self) { return self.m_bound.isAdministrator; },
                Reported(&Self::SetAdministrator)),
            ReadOnly("ServerType", &Self::m_serverType),
            Method("Renew", [](Self&) { return true; }),
            Method("PositionResourcesAtStart", Reported(&Self::PositionResourcesAtStart)),
            Method("ReadNextDiskResource", Reported(&Self::ReadNextDiskResource)),
            Method("ReadNextPrinterResource", Reported(&Self::ReadNextPrinterResource)),
        },
        {ObjectMembers()}};
    return kTable;
}

Status CDirvaleServer::Bind(const std::string& name)
{
    m_serverType = 0;
    m_resources.reset();
    if (const Status status = BindName(name, Nicknames::Resolve))
        return status;
    if (const Status status = m_bound.classCode == kGroup ? SetObjectClass(kGroup) : VEV_OK)
        return status;
    if (!IsBoundTo(kGroup))
        return VEV_DV_NO_SUCH_GROUP;
    m_serverType = kNativeServer;
    SelectFilter();
    return FirstFailure(
        {ReadDescription(), TestAdministrator(), ReadServerRevision(Session(), FullName(), m_bound.server)});
}

Status CDirvaleServer::PositionResourcesAtStart()
{
    m_resources.reset();
    if (const Status status = EnsureSession())
        return status;
    VEV_PORT port;
    if (const Status status = VevGetSRpcPort(Session(), ("SS@" + FullName()).c_str(), &port, nullptr, nullptr))
        return status;

    Resources resources;
    VEV_SVR_CONFIG_ENUM state{};
    for (uint16_t index = 0;;) {
        VEV_SVR_CONFIG_ITEM item{};
        if (const Status status = VevGetSvrConfig(&port, &index, &state, &item))
            return status;
        if (index == 0)
            break;
        resources.push_back(item);
    }
    m_resources = std::move(resources);
    return VEV_OK;
}

Status CDirvaleServer::ReadResource(uint16_t kind, int32_t& index, TextBuffer name, VEV_SVR_CONFIG_ITEM& item)
{
    if (!m_resources)
        return kNotPositioned;
    Resources ofKind = *m_resources;
    std::erase_if(ofKind, [kind](const VEV_SVR_CONFIG_ITEM& other) { return other.kind != kind; });
    if (index < 0 || index >= std::ssize(ofKind))
        return kNoSuchIndex;
    item = ofKind[index];
    index = (index + 1) % ofKind.size();
    return DeliverName(name, base::TextIn(item.name));
}

Status CDirvaleServer::ReadNextDiskResource(int32_t& index, TextBuffer name, int32_t& first, int32_t& second)
{
    VEV_SVR_CONFIG_ITEM item{};
    const Status status = ReadResource(VEV_CONFIG_DISK, index, name, item);
    first = item.values.disk[0];
    second = item.values.disk[1];
    return status;
}

Status CDirvaleServer::ReadNextPrinterResource(int32_t& index, TextBuffer name, bool& first, bool& second)
{
    VEV_SVR_CONFIG_ITEM item{};
    const Status status = ReadResource(VEV_CONFIG_PRINTER, index, name, item);
    first = item.values.printer[0];
    second = item.values.printer[1];
    return status;
}

} // namespace ole

#include "automation/server/objects/service.h"

namespace ole {
namespace {

using Self = CDirvaleService;

/// A service of this type runs on a workstation, which has no revision to ask for.
constexpr uint16_t kWorkstationService = 13;
constexpr uint16_t kUsualDescriptionSize = 256;

} // namespace

const DispatchTable& CDirvaleService::Members() const
{
    static const DispatchTable kTable{IDirvaleService,
                                      {
                                          Property("ServiceName", &Self::FullName, Reported(&Self::Bind)),
                                          Method("CommitChanges", [](Self&) { return true; }),
                                          Method("Renew", [](Self&) { return true; }),
                                      },
                                      {ObjectMembers()}};
    return kTable;
}

Status CDirvaleService::Bind(const std::string& name)
{
    if (const Status status = BindName(name, Nicknames::Resolve))
        return status;
    if (const Status status = SetObjectClass(kService)) {
        // At best it is the group's.
        m_bound.server = {};
        return status;
    }
    if (m_bound.classCode != kService)
        return VEV_DV_BAD_NAME;
    SelectFilter();
    return FirstFailure({m_bound.exists ? ReadService() : VEV_DV_NOT_FOUND, TestAdministrator()});
}

Status CDirvaleService::ReadService()
{
    std::string description;
    NameBuffer server;
    uint16_t descriptionSize = kUsualDescriptionSize, type = 0;
    const auto read = [&] {
        uint16_t serverSize = server.kSize;
        description.assign(descriptionSize, '\0');
        return VevGetSDvSvc(Session(), FullName().c_str(), description.data(), &descriptionSize, server.data(),
                            &serverSize, &type);
    };
    // So far it is the group's server, which must not pass for the one that runs the service.
    ServerInfo groupServer = std::exchange(m_bound.server, {});
    Status status = read();
    if (status == VEV_DV_VALUE_CUT)
        status = read();
    if (status)
        return status;

    m_bound.description = base::TextIn(description);
    if (type == kWorkstationService)
        m_bound.server = std::move(groupServer);
    m_bound.server.name = server.View();
    return type == kWorkstationService ? VEV_OK
                                       : ReadServerRevision(Session(), GroupOfServer(server.c_str()), m_bound.server);
}

} // namespace ole

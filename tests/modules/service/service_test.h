// What the tests of the service document and of ZelSvc share.
#pragma once

#include "modules/framework/service/service_doc.h"
#include "orvex/rpc.h"
#include "tests/support/drive_z.h"
#include "tests/support/lab_test.h"

namespace test {

constexpr char kTerminals[] = "Orders Host@Sales@Acme";
constexpr char kDocs[] = "Docs@Sales@Acme";
constexpr char kLaser[] = "Laser@Sales@Acme";
constexpr char kAnn[] = "Ann@Sales@Acme";

constexpr lab::Target kAdminCommand{7, 23};
constexpr lab::Target kServiceStatus{VEV_RPC_STATUS_INTERFACE, 246};
constexpr lab::Target kOldServiceStatus{VEV_RPC_STATUS_INTERFACE, 253};
constexpr lab::Target kReadAttribute{9004, 41};
constexpr lab::Target kWriteAttribute{9004, 42};
constexpr lab::Target kLogReport{7, 44};

/// The document of a service, as a sheet opens it.
class OpenService : public modules::CZelServiceDoc {
public:
    explicit OpenService(const std::string& name)
    {
        SetServiceName(name);
        if (!IsServiceName() || GetServiceInfo() != VEV_OK)
            throw std::runtime_error("cannot open " + name + ": " + GetErrorString());
    }

    /// The bytes of one of its attributes of vendor 1; empty when there is none.
    std::string Stored(uint32_t attribute)
    {
        const VEV_ATTR_ID id{1, attribute};
        std::string bytes(4096, '\0');
        uint32_t type = VEV_ATTR_BINARY, offset = 0, size = 0, count = 0, flags = 0;
        const char* name = GetServiceName().c_str();
        if (VevGetSDvAttrInfo(GetDvSession(), name, VEV_CLASS_SERVICE, &id, &type, &size, &count) ||
            VevGetSDvAttr(GetDvSession(), name, VEV_CLASS_SERVICE, &id, &type, &offset, &count, bytes.data(), &flags))
            return {};
        return bytes.substr(0, count);
    }
};

class ServiceTest : public AdminTest {
protected:
    ServiceTest() { MapDriveZ(); }

    bool Exists(const char* name, uint16_t objectClass)
    {
        VEV_ASSOC_RECORD record;
        return VevGetDvAssocRecord(VEV_RECORD_MAIN, name, objectClass, &record, nullptr, nullptr, 0) == VEV_OK;
    }

    /// Every request for a service's status ends with this one.
    void FailStatusRequests(VEV_STATUS status)
    {
        lab.FailNext(kServiceStatus, status, kAlways);
        lab.FailNext(kOldServiceStatus, status, kAlways);
    }

    appfw::OleApartment apartment;
};

} // namespace test

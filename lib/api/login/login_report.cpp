#include "lib/api/login/login_report.h"

#include "lib/wire/port.h"
#include "platform/base/registry.h"
#include "platform/base/strings.h"

namespace api {
namespace {

constexpr char kStatusKey[] = ".Default\\SOFTWARE\\Tolmar\\Status";

} // namespace

void StartLoginReport()
{
    RegDeleteKeyA(HKEY_USERS, kStatusKey);
}

void ReportLoginValue(const char* name, const std::string& value)
{
    base::RegistryKey::Create(HKEY_USERS, kStatusKey).WriteString(name, value);
}

void ReportService(const char* name, const VEV_PORT& port, const VEV_SVC_STATUS& service)
{
    ReportLoginValue(name, base::Format("%s,%s,%u", service.text, service.name, wire::AddressOf(port).network));
}

void ReportService(const char* name, const VEV_PORT& port)
{
    VEV_SVC_STATUS service;
    const VEV_STATUS status = VevGetSvcStatus(&port, "", &service);
    if (status == VEV_OK)
        return ReportService(name, port, service);
    std::vector<std::string> bytes;
    for (const uint8_t byte : port.bytes)
        bytes.push_back(base::Format("%02X", byte));
    ReportLoginValue(name, base::Format("status error %d, port [%s]", status, base::Join(bytes, ".").c_str()));
}

} // namespace api

// What a login notes in the registry, for whoever has to find out why it went wrong. Registry errors are ignored.
#pragma once

#include "orvex/services.h"

#include <string>

namespace api {

/// Forgets the notes of the last login.
void StartLoginReport();

void ReportLoginValue(const char* name, const std::string& value);
/// Notes what the service at a port says about itself, or why it does not.
void ReportService(const char* name, const VEV_PORT& port);
void ReportService(const char* name, const VEV_PORT& port, const VEV_SVC_STATUS& service);

} // namespace api

// The program categories of the services that the framework treats in a way of their own.
#pragma once

#include <cstdint>

namespace modules::category {

constexpr int16_t kDirectory = 1;
constexpr int16_t kFile = 2;
constexpr int16_t kPrint = 3;
constexpr int16_t kMail = 4;
constexpr int16_t kServer = 5;
constexpr int16_t kFileTransfer = 7;
constexpr int16_t kPcBased = 13;
constexpr int16_t kTime = 16;
constexpr int16_t kLogin = 17;
constexpr int16_t kAssistance = 18;
constexpr int16_t kManagement = 19;
/// Its start-up fields are the lines of its configuration text.
constexpr int16_t kScripted = 40;
constexpr int16_t kLdap = 55;

} // namespace modules::category

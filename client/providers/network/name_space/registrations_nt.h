// The addresses that WinSock programs register in the directory. An object has one address of its own, which a null
// class stands for, and a list with one for each service class.
#pragma once

#include "orvex/types.h"

#include <windows.h>

#include <string>

namespace provider {

/// Two results that are Win32 errors already; the others are the directory's statuses.
constexpr VEV_STATUS kListIsFull = ERROR_OUTOFMEMORY;
constexpr VEV_STATUS kNotRegistered = ERROR_BAD_NET_NAME;

constexpr size_t kLongestComment = 259;

struct RegisteredService {
    VEV_PORT address{};
    std::string comment;
    /// The computer that created the object.
    std::string computer;
};

/// The texts are read only `withTexts`.
VEV_STATUS FindService(const std::string& name, const GUID* serviceClass, bool withTexts, RegisteredService& found);
/// Creates the object when a name with "@" names none.
VEV_STATUS RegisterService(const std::string& name, const GUID* serviceClass, const RegisteredService& service);
/// Without a class it deletes the object, if that is a PC-based service with no registrations left.
VEV_STATUS DeregisterService(const std::string& name, const GUID* serviceClass);

void EndRegistrationSession();

} // namespace provider

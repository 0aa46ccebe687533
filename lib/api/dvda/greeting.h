// How a directory-assistance service is found and greeted.
#pragma once

#include "lib/api/dvda/session.h"

namespace api {

/// The port at which a service hears greetings of the native protocol.
constexpr uint16_t kDvdaGreetingPort = 22;

struct Greeting {
    bool search = false; ///< by broadcast, in place of `port`
    Ticks timeout{};
    uint8_t hops = 0;

    // The answer replaces these.
    VEV_PORT port{};
    base::FixedString<VEV_DVDA_LABEL_SIZE> label;
    Name name;
    uint32_t replyWord = 0;
};

bool PrefersNativeProtocol();

/// With `keptSocket` the native protocol's connection stays open, and its socket is the caller's to close.
Status Greet(Greeting& greeting, uint32_t* keptSocket = nullptr);

} // namespace api

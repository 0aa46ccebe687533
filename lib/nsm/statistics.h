// The named, typed statistics of a LAN interface or a protocol, and the answers that are made of them.
#pragma once

#include "lib/nsm/answer.h"
#include "lib/nsm/values.h"

namespace nsm {

/// What a request for statistics or for a table asks for.
enum class Mode : uint16_t {
    Names = 1,
    Values = 2,
};

/// A reply's block, with what the reply says about it.
struct DescribedBlock {
    base::FixedString<64> group;
    Wording wording;
    wire::Bytes block;

    /// The head of a list of `count` names. It goes at the start of the answer.
    VEV_NSM_NAMES NamesHead(const Answer& answer, size_t count) const;
};

struct Statistics : DescribedBlock {
    uint16_t count = 0;

    void ReadFrom(wire::Reader& reader);

    /// Names are cut to fit a buffer of `limit` bytes.
    Status GiveNames(const Answer& answer, size_t limit) const;
    Status GiveValues(const Answer& answer) const;
    /// The values as plain 32-bit numbers.
    Status GiveCounters(const Answer& answer) const;
};

} // namespace nsm

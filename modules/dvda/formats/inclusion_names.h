// The file in which an administrator lists names that are not in the directory:
//
//     LABEL: Fax@HQ@Acme
//     DESC: Front desk
//     ATTR: <0:2> 555 0100
//
//     ADDR: An address or attribute goes on,
//      without its line ends, up to an empty line
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace dvda {

// Lines count from 1.

struct InclusionValue {
    uint32_t vendor = 0;
    uint32_t attribute = 0;
    std::string text;
    size_t line = 0;
};

struct Inclusion {
    std::string label;
    size_t line = 0;
    std::vector<InclusionValue> values;
};

struct InclusionNames {
    std::vector<Inclusion> entries;
    /// The first line that could not be used, or 0.
    size_t badLine = 0;
};

InclusionNames ParseInclusionNames(std::string_view content);

} // namespace dvda

// The lines of the install profile and of the uninstall log, whose values are fields separated by "|".
#pragma once

#include "installer/engine/install_path.h"

#include <vector>

namespace installer {

/// A field that is missing reads as empty, or as `fallback`; one that is no number as 0.
class CProfileValue {
public:
    CProfileValue(const CInstallPath& file, const std::string& section, std::string key);

    const std::string& Key() const { return m_key; }
    int16_t KeyNumber() const;

    std::string ExtractField(size_t index) const { return index < m_fields.size() ? m_fields[index] : ""; }
    int32_t ExtractLong(size_t index, int32_t fallback = 0) const;
    int16_t ExtractShort(size_t index, int16_t fallback = 0) const { return ExtractLong(index, fallback); }
    bool ExtractFlag(size_t index) const { return ExtractLong(index) != 0; }

private:
    std::string m_key;
    std::vector<std::string> m_fields;
};

/// In the order of the file; empty when there is no such section.
std::vector<CProfileValue> ReadSection(const CInstallPath& file, const std::string& section);

} // namespace installer

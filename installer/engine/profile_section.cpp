#include "installer/engine/profile_section.h"

#include "platform/base/profile_file.h"
#include "platform/base/strings.h"

#include <cstdlib>

namespace installer {

CProfileValue::CProfileValue(const CInstallPath& file, const std::string& section, std::string key)
    : m_key(std::move(key))
{
    const std::string text = base::ProfileFile(file.Text()).Text(section, m_key);
    for (const std::string_view field : base::Split(text, '|'))
        m_fields.emplace_back(field);
}

int16_t CProfileValue::KeyNumber() const
{
    return std::atoi(m_key.c_str());
}

int32_t CProfileValue::ExtractLong(size_t index, int32_t fallback) const
{
    return index < m_fields.size() ? std::atol(m_fields[index].c_str()) : fallback;
}

std::vector<CProfileValue> ReadSection(const CInstallPath& file, const std::string& section)
{
    std::vector<CProfileValue> values;
    for (const std::string& key : base::ProfileFile(file.Text()).Keys(section))
        values.emplace_back(file, section, key);
    return values;
}

} // namespace installer

#include "setup/library/saved_settings.h"

#include "platform/base/files.h"
#include "platform/base/strings.h"
#include "platform/base/trace.h"
#include "setup/library/machine.h"
#include "setup/library/registry/shared_lists.h"

#include <algorithm>
#include <cstdlib>

namespace setup {
namespace {

constexpr char kEndOfText = '\x1A';

std::optional<std::string> ReadText(const std::string& path)
{
    auto text = base::ReadWholeFile(path);
    if (text)
        text->resize(std::min(text->find(kEndOfText), text->size()));
    return text;
}

template <typename Named>
const Named* FindByName(const std::vector<Named>& list, std::string_view name)
{
    const auto found =
        std::ranges::find_if(list, [&](const Named& each) { return base::EqualsNoCase(each.name, name); });
    return found == list.end() ? nullptr : &*found;
}

void Assign(const VEV_INI_KEY& key, const std::string& value)
{
    if (DWORD* const* number = std::get_if<DWORD*>(&key.field)) {
        char* end = nullptr;
        if (const DWORD parsed = std::strtoul(value.c_str(), &end, key.radix); end != value.c_str())
            **number = parsed;
    } else if (std::string* const* text = std::get_if<std::string*>(&key.field)) {
        **text = value.substr(0, key.size - 1);
    } else {
        *std::get<Strings*>(key.field) = SplitList(value.substr(0, key.size - 2), ',');
    }
}

void ReadKeyLine(std::string_view line, const VEV_INI_SECTION& section)
{
    constexpr char kSeparators[] = " =";
    const size_t nameEnd = line.find_first_of(kSeparators);
    if (nameEnd == std::string_view::npos)
        return;
    if (const VEV_INI_KEY* key = FindByName(section.keys, line.substr(0, nameEnd)))
        Assign(*key, std::string(line.substr(std::min(line.find_first_not_of(kSeparators, nameEnd), line.size()))));
}

std::string Spell(const VEV_INI_KEY& key)
{
    if (DWORD* const* number = std::get_if<DWORD*>(&key.field))
        return base::Format(key.radix == 16 ? "%lX" : "%ld", **number);
    if (std::string* const* text = std::get_if<std::string*>(&key.field))
        return **text;
    std::string list;
    for (const std::string& element : *std::get<Strings*>(key.field))
        list += element + ',';
    base::Trace("$parse - adding %s=%s\r\n", key.name, list.c_str());
    return list;
}

} // namespace

std::string GetIniFilePath()
{
    return base::JoinPath(HomeDirectory(), "ORVEX.INI");
}

bool ReadIniFile(const std::string& path, const IniSections& sections)
{
    const auto text = ReadText(path);
    if (!text || text->empty())
        return false;
    const VEV_INI_SECTION* section = nullptr;
    for (std::string_view line : base::Split(*text, '\r')) {
        if (line.starts_with('\n'))
            line.remove_prefix(1);
        if (line.starts_with('['))
            section = FindByName(sections, line.substr(1, line.find(']') - 1));
        else if (section && !line.starts_with(';'))
            ReadKeyLine(line, *section);
    }
    return true;
}

bool WriteIniFile(const std::string& path, const IniSections& sections)
{
    auto text = base::FileExists(path) ? ReadText(path) : std::string();
    if (!text)
        return false;
    for (const VEV_INI_SECTION& section : sections) {
        *text += base::Format("[%s]\r\n", section.name);
        for (const VEV_INI_KEY& key : section.keys)
            *text += base::Format("%s=%s\r\n", key.name, Spell(key).c_str());
    }
    return base::WriteWholeFile(path, *text + kEndOfText);
}

void ReadSavedSettings(const IniSections& sections)
{
    if (!ReadIniFile(GetIniFilePath(), sections))
        ReadIniFile(".\\ORVEX.INI", sections);
}

} // namespace setup

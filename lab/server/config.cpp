/*
 * Reads JSON files and hands out their values as small views that point into the parsed document.
 * Load returns a view of the root; indexing and iteration lead to views of the parts, and the
 * readers convert a part or fall back when there is none. Texts and member names leave as Latin-1.
 */
#include "lab/server/config.h"

#include "platform/base/files.h"

#include <nlohmann/json.hpp>

#include <list>

namespace lab {
namespace {

/// JSON is UTF-8, in which every Latin-1 character above ASCII takes two bytes.
std::string ToLatin1(const std::string& utf8)
{
    std::string text;
    for (size_t i = 0; i < utf8.size(); ++i) {
        const auto lead = static_cast<uint8_t>(utf8[i]);
        if (lead > 0xC3)
            throw std::runtime_error("not Latin-1: " + utf8);
        // The lead byte gives the top two bits and the next byte the lower six; the cast drops the
        // rest. The bytes C3 A9 become E9.
        text += static_cast<char>(lead < 0x80 ? lead : lead << 6 | (utf8[++i] & 0x3F));
    }
    return text;
}

} // namespace

Config Config::Load(const std::string& path)
{
    // A list never moves its elements, so views of one file stay valid when another is loaded.
    static std::list<nlohmann::ordered_json> files;
    const auto content = base::ReadWholeFile(path);
    if (!content)
        throw std::runtime_error("cannot read " + path);
    return Config(&files.emplace_back(nlohmann::ordered_json::parse(*content)));
}

Config Config::operator[](const std::string& key) const
{
    // A missing key gives an empty view, which can itself be indexed, so a chain of keys needs no
    // checks between.
    return Config(m_value && m_value->contains(key) ? &m_value->at(key) : nullptr);
}

std::string Config::Text(const std::string& otherwise) const
{
    return m_value ? ToLatin1(m_value->get<std::string>()) : otherwise;
}

uint32_t Config::Number(uint32_t otherwise) const
{
    return m_value ? m_value->get<uint32_t>() : otherwise;
}

bool Config::Flag(bool otherwise) const
{
    return m_value ? m_value->get<bool>() : otherwise;
}

std::vector<Config> Config::Items() const
{
    std::vector<Config> items;
    if (m_value) {
        for (const auto& item : *m_value)
            items.push_back(Config(&item));
    }
    return items;
}

std::vector<std::string> Config::Texts() const
{
    std::vector<std::string> texts;
    for (const Config& item : Items())
        texts.push_back(item.Text());
    return texts;
}

std::vector<std::pair<std::string, Config>> Config::Members() const
{
    std::vector<std::pair<std::string, Config>> members;
    if (m_value) {
        for (const auto& [key, value] : m_value->items())
            members.emplace_back(ToLatin1(key), Config(&value));
    }
    return members;
}

} // namespace lab

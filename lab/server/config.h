#pragma once

#include <nlohmann/json_fwd.hpp>

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

namespace lab {

/// A value of the network file. One that is missing reads as empty, or as the default given. Texts are Latin-1.
class Config {
public:
    Config() = default;
    /// The file's content stays for the life of the program.
    static Config Load(const std::string& path);

    explicit operator bool() const { return m_value != nullptr; }
    Config operator[](const std::string& key) const;

    std::string Text(const std::string& otherwise = "") const;
    uint32_t Number(uint32_t otherwise = 0) const;
    bool Flag(bool otherwise = false) const;

    /// Of an array.
    std::vector<Config> Items() const;
    std::vector<std::string> Texts() const;
    /// Of an object, in the file's order.
    std::vector<std::pair<std::string, Config>> Members() const;

private:
    explicit Config(const nlohmann::ordered_json* value) : m_value(value) {}

    const nlohmann::ordered_json* m_value = nullptr;
};

} // namespace lab

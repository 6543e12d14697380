#pragma once

#include <boost/json.hpp>

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

namespace platform {

/// Key-value pairs in one file; Save writes the changes.
class Preferences {
public:
    /// Loads the values from the file. If `file` is empty, the values are kept in memory only.
    explicit Preferences(std::filesystem::path file);

    /// The Get functions return the default if the value is missing or has another type.
    int GetInt(std::string_view key, int defaultValue = 0) const;
    float GetFloat(std::string_view key, float defaultValue = 0) const;
    std::string GetString(std::string_view key, std::string_view defaultValue = {}) const;
    void SetInt(std::string_view key, int value) { values[key] = value; }
    void SetFloat(std::string_view key, float value) { values[key] = value; }
    void SetString(std::string_view key, std::string_view value) { values[key] = value; }

    bool HasKey(std::string_view key) const { return values.contains(key); }
    std::vector<std::string> Keys() const;
    void DeleteKey(std::string_view key) { values.erase(key); }
    void DeleteAll() { values.clear(); }
    /// Writes the preferences to the file. Returns false if that fails.
    bool Save() const;

private:
    std::filesystem::path file;
    boost::json::object values;
};

} // namespace platform

#include "platform/devices/Preferences.h"

#include "platform/core/Files.h"
#include "platform/core/Log.h"

namespace platform {

namespace json = boost::json;

Preferences::Preferences(std::filesystem::path file) : file(std::move(file)) {
    std::error_code ignored;
    if (!std::filesystem::exists(this->file, ignored)) return;
    const auto text = ReadFile(this->file);
    json::error_code error;
    json::value parsed = text ? json::parse(*text, error) : json::value();
    if (!error && parsed.is_object()) {
        values = std::move(parsed.get_object());
        return;
    }
    const std::string brokenFile = this->file.string() + ".broken";
    const bool kept = std::rename(this->file.c_str(), brokenFile.c_str()) == 0;
    logger.Error("Cannot read {}, starting with no preferences{}", this->file.string(),
                 kept ? "; kept as " + brokenFile : "");
}

int Preferences::GetInt(std::string_view key, int defaultValue) const {
    const auto* value = values.if_contains(key);
    return value && value->is_int64() ? int(value->get_int64()) : defaultValue;
}

float Preferences::GetFloat(std::string_view key, float defaultValue) const {
    const auto* value = values.if_contains(key);
    return value && value->is_double() ? float(value->get_double()) : defaultValue;
}

std::string Preferences::GetString(std::string_view key, std::string_view defaultValue) const {
    const auto* value = values.if_contains(key);
    return std::string(value && value->is_string() ? std::string_view(value->get_string()) : defaultValue);
}

std::vector<std::string> Preferences::Keys() const {
    std::vector<std::string> keys;
    for (const auto& entry : values) keys.emplace_back(entry.key());
    return keys;
}

bool Preferences::Save() const {
    if (file.empty()) return true;
    const int error = ReplaceFile(file, json::serialize(values));
    if (error) logger.Error("Cannot write {}: {}", file.string(), std::strerror(error));
    return !error;
}

} // namespace platform

#pragma once

#include "app/util/Json.h"

#include <string>
#include <string_view>

namespace client {

/// Values that the maker can change from afar: texts by key, read as what the caller needs.
class RemoteConfigurationManager {
public:
    /// The default stands in for a missing value and for one that is no whole number.
    int GetInt(std::string_view name, int defaultVal = 0) const {
        return SafeGetInt(mergedConfiguration, name, defaultVal);
    }
    /// On is any number above 0.
    bool GetBool(std::string_view name, bool defaultVal = false) const { return GetInt(name, defaultVal) > 0; }
    std::string GetString(std::string_view name, std::string_view defaultVal = {}) const {
        return SafeGetString(mergedConfiguration, name, defaultVal);
    }

    void OverrideValue(std::string key, std::string value) {
        mergedConfiguration.insert_or_assign(std::move(key), std::move(value));
    }
    const TextMap& GetCurrentConfiguration() const { return mergedConfiguration; }

private:
    TextMap mergedConfiguration;
};

} // namespace client

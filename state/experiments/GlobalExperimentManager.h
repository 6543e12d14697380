#pragma once

#include "platform/core/Task.h"

#include <filesystem>

namespace client {

/// Can override configuration values, including the variants of experiments, with those from a file on this device.
class GlobalExperimentManager : public platform::Object {
public:
    platform::Task<bool> Init() { co_return true; }
    /// Loads the overrides from a JSON object with strings and integers by key. Returns false if the file is invalid.
    /// If there is no file, changes nothing.
    bool LoadExperimentSettings(const std::filesystem::path& path = SettingsPath());
    static std::filesystem::path SettingsPath();
};

} // namespace client

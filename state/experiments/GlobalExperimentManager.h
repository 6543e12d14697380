#pragma once

#include "platform/core/Task.h"

#include <filesystem>

namespace client {

/// Lets a developer replace configuration values, and with them the variants of experiments, on this device alone.
class GlobalExperimentManager : public platform::Object {
public:
    platform::Task<bool> Init() { co_return true; }
    /// Loads strings and integers by key from a JSON object. Returns false for an invalid file; a missing one changes
    /// nothing.
    bool LoadExperimentSettings(const std::filesystem::path& path = SettingsPath());
    static std::filesystem::path SettingsPath();
};

} // namespace client

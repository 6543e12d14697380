#include "state/experiments/GlobalExperimentManager.h"

#include "app/ServiceLocator.h"
#include "app/util/GameFile.h"
#include "platform/core/Log.h"
#include "state/RemoteConfigurationManager.h"

namespace client {

std::filesystem::path GlobalExperimentManager::SettingsPath() {
    return platform::AssetsFolder() / "Resources" / "experiments.json.txt";
}

bool GlobalExperimentManager::LoadExperimentSettings(const std::filesystem::path& path) {
    if (!std::filesystem::exists(path)) {
        logger.Warn("No experiments override file exists at {}", path.string());
        return true;
    }
    const auto text = ReadAllText(path);
    const auto settings = text ? ParseJsonObject(*text) : std::unexpected(text.error());
    if (!settings) {
        logger.Error("Invalid experiment json");
        return false;
    }
    for (const auto& [key, value] : *settings) {
        if (value.is_string())
            ServiceLocator::RemoteConfiguration->OverrideValue(key, std::string(value.get_string()));
        else if (value.is_int64())
            ServiceLocator::RemoteConfiguration->OverrideValue(key, std::to_string(value.get_int64()));
        else
            logger.Error("Unsupported type in experiment override {}", std::string_view(json::to_string(value.kind())));
    }
    return true;
}

} // namespace client

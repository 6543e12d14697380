#pragma once

#include "app/net/HttpRequestManager.h"

namespace game {
class WordLevelComponent;
}

namespace client {

/// Fetches the files of word levels ahead of the player and keeps them on the device.
class ILevelDataManager : public platform::Object {
public:
    platform::Task<void> Init();
    /// From the device, else from the network. Nothing, and logged, when neither has a sound one.
    platform::Task<std::optional<game::WordLevelComponent>> LoadLevelAsync(std::string levelId);
    /// From the device alone.
    std::optional<game::WordLevelComponent> LoadLevelImmediate(const std::string& levelId) const;
    bool HasLevelCached(const std::string& levelId) const;
    void Update();

    std::string GetUrl(const std::string& levelId) const;
    /// Empty for an id that is no file name.
    std::filesystem::path GetLocalFileName(const std::string& levelId) const;

private:
    platform::Task<void> BeginLevelPrefetch(int level);
    /// True once the device has the file.
    platform::Task<bool> Fetch(std::string levelId);

    int levelDataVersion = 0, lastLevelPrefetchedFrom = 0;
    bool isPrefetching = false;
};

struct Features;
void RegisterWordLevels(Features& features);

} // namespace client

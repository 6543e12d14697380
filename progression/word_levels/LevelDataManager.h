#pragma once

#include "app/net/HttpRequestManager.h"

namespace game {
class WordLevelComponent;
}

namespace client {

/// Downloads the files of word levels before the player reaches them, and caches them on the device.
class ILevelDataManager : public platform::Object {
public:
    platform::Task<void> Init();
    /// Loads a level from the cache, or from the network if it is not cached. If neither has a valid file, logs an
    /// error and returns none.
    platform::Task<std::optional<game::WordLevelComponent>> LoadLevelAsync(std::string levelId);
    /// Loads a level from the cache only.
    std::optional<game::WordLevelComponent> LoadLevelImmediate(const std::string& levelId) const;
    bool HasLevelCached(const std::string& levelId) const;
    void Update();

    std::string GetUrl(const std::string& levelId) const;
    /// Returns the path of the level's file in the cache; empty if the id cannot be used as a file name.
    std::filesystem::path GetLocalFileName(const std::string& levelId) const;

private:
    platform::Task<void> BeginLevelPrefetch(int level);
    /// Downloads a level into the cache; returns whether that succeeded.
    platform::Task<bool> Download(std::string levelId);

    int levelDataVersion = 0, lastLevelPrefetchedFrom = 0;
    bool isPrefetching = false;
};

struct Features;
void RegisterWordLevels(Features& features);

} // namespace client

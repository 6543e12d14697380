#include "progression/word_levels/LevelDataManager.h"

#include "app/Environment.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/util/GameFile.h"
#include "content/KnownETs.h"
#include "platform/core/Files.h"
#include "platform/core/Log.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/devices/Devices.h"
#include "progression/word_levels/BonusWordsDialog.h"
#include "progression/word_levels/WordLevels.h"
#include "state/Tuning.h"
#include "ui/Features.h"

namespace client {

using game::WordLevelComponent;
using platform::Task;

namespace {

const platform::Log levelLog("client.LevelDataManager");

// Delays between the downloads of two levels. They limit the load on the network and keep the frame rate stable.
constexpr std::chrono::milliseconds delayAfterCachedLevel(100), delayAfterDownload(500);
// After this many levels, a failed download ends the prefetch. Before that, the prefetch continues with the next level.
constexpr int minPrefetchedLevels = 500;

std::expected<WordLevelComponent, std::string> ReadWordLevel(const std::string& text) {
    WordLevelComponent level;
    google::protobuf::util::JsonParseOptions options;
    options.ignore_unknown_fields = true;
    const auto parseStatus = google::protobuf::util::JsonStringToMessage(text, &level, options);
    if (!parseStatus.ok()) return std::unexpected(parseStatus.ToString());
    return level;
}

} // namespace

Task<void> ILevelDataManager::Init() {
    levelDataVersion = game::Tuning(*GameState::Player).level_tuning_version();
    co_return;
}

std::string ILevelDataManager::GetUrl(const std::string& levelId) const {
    const auto& environment = *Environment::Current;
    return fmt::format("{}LevelData/LevelData/{}/{}.json", environment.AssetPath(), environment.LevelDataSet,
                       game::WordLevelToName(levelId));
}

std::filesystem::path ILevelDataManager::GetLocalFileName(const std::string& levelId) const {
    const auto name = fmt::format("{}_{}.json", game::WordLevelToName(levelId), levelDataVersion);
    return platform::PathInside(platform::Devices::Get().store.Folder(), name).value_or(std::filesystem::path());
}

bool ILevelDataManager::HasLevelCached(const std::string& levelId) const {
    const auto file = GetLocalFileName(levelId);
    return !file.empty() && ExistsWithLength(file);
}

std::optional<WordLevelComponent> ILevelDataManager::LoadLevelImmediate(const std::string& levelId) const {
    if (!HasLevelCached(levelId)) return std::nullopt;
    const auto text = ReadAllText(GetLocalFileName(levelId));
    auto level = text ? ReadWordLevel(*text) : std::unexpected(text.error());
    if (level) return std::move(*level);
    levelLog.Error("Caught exception loading level {} - {}", levelId, level.error());
    return std::nullopt;
}

Task<std::optional<WordLevelComponent>> ILevelDataManager::LoadLevelAsync(std::string levelId) {
    if (auto level = LoadLevelImmediate(levelId)) co_return level;
    if (!co_await Download(levelId)) co_return std::nullopt;
    co_return LoadLevelImmediate(levelId);
}

Task<bool> ILevelDataManager::Download(std::string levelId) {
    const auto file = GetLocalFileName(levelId);
    if (file.empty() || !ServiceLocator::Requests) co_return false;
    const std::string url = GetUrl(levelId);
    const auto response = co_await ServiceLocator::Requests->Get(url, {.cacheBust = true, .retry = true});
    if (!response.Success) {
        levelLog.Error("Failed to load level {} from {}", levelId, url);
        co_return false;
    }
    const auto level = ReadWordLevel(response.Bytes);
    const auto writeResult =
        level ? WriteAllText(file, response.Bytes) : std::expected<void, std::string>(std::unexpected(level.error()));
    if (!writeResult) levelLog.Error("Caught error loading level data {} {}", url, writeResult.error());
    co_return writeResult.has_value();
}

void ILevelDataManager::Update() {
    if (isPrefetching || !GameState::Player) return;
    const int lastLevel = GameState::Player->record.last_level_attempted();
    if (lastLevel == lastLevelPrefetchedFrom) return;
    lastLevelPrefetchedFrom = lastLevel;
    WrapErrors(BeginLevelPrefetch(lastLevel < 1 ? game::KnownETs::FirstLevelEtid : lastLevel));
}

Task<void> ILevelDataManager::BeginLevelPrefetch(int level) {
    levelLog.Info("Begin prefetch from {}", level);
    const ReentrancyGuard guard(isPrefetching);
    int fetchedCount = 0;
    std::deque<std::string> queue;
    for (const auto& daily : GameState::Player->record.daily_puzzle_queue_revised()) queue.push_back(daily);
    while (GameState::Player) {
        const auto* record = GameState::Player->Templates().GetEntityTemplateById(level);
        if (!record) {
            levelLog.Error("Failed to get currently entity level to prefetch ({}). Prefetch will stop for this session",
                           level);
            co_return;
        }
        level = record->components().derived().next_word_level_id();
        if (level > 0)
            if (const auto* next = game::FindComponent<game::WordLevelReferenceComponent>(*GameState::Player, level))
                queue.push_back(next->referenced_level_id());
        while (!queue.empty()) {
            const std::string id = queue.front();
            queue.pop_front();
            const bool isCached = HasLevelCached(id);
            if (isCached || co_await Download(id))
                ++fetchedCount;
            else if (fetchedCount >= minPrefetchedLevels)
                co_return levelLog.Info("Prefetch succeeded up to {}", minPrefetchedLevels);
            co_await platform::Wait(isCached ? delayAfterCachedLevel : delayAfterDownload);
        }
        if (level < 1) co_return;
    }
}

void RegisterWordLevels(Features& features) {
    game::AddWordLevelCommands(*features.commands);
    features.Manager(ServiceLocator::LevelData);
    features.At(LifecycleEvent::EveryFrame, ServiceLocator::LevelData, &ILevelDataManager::Update);
    features.Widget<FoundBonusWord>();
    features.Layout<BonusWordsDialog>("UI/Dialogs/BonusWordDialog");
}

} // namespace client

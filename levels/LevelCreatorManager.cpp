#include "levels/LevelCreatorManager.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "levels/LevelService.h"
#include "levels/Prefill.h"
#include "levels/QuibbletLevelTemplateManager.h"
#include "levels/SoloLevels.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "platform/devices/Devices.h"
#include "state/experiments/FTUEExperiments.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/FtueBoards.h"
#include "state/PlayerNames.h"
#include "state/PlayerStats.h"

namespace client {

using game::QuibbletGameState;
using platform::Task;

namespace {

const platform::Log creatorLog("client.LevelCreatorManager");

constexpr std::string_view recentLevelsKey = "RecentLevels", lastCluesKey = "LastClues";
/// Maximum length of the stored list of recent levels, in characters.
constexpr size_t maxRecentLevelsLength = 56'000;
/// Solo crosswords use the boards of this many days ago, because matches use the boards of today.
constexpr int soloBoardAge = 30;

/// Returns the number of the day, the same for all players.
int Today() { return DayIndex(GameTime::Now()); }

/// Returns the packed boards; null until they are loaded. Also restores which clues this device has shown last.
std::shared_ptr<QuibbletLevelTemplateManager> Templates() {
    const auto templates = ServiceLocator::LevelTemplates;
    if (templates && templates->LastClues.empty())
        templates->LastClues = platform::Devices::Get().store.preferences.GetString(lastCluesKey);
    return templates;
}

void RememberShownBoard(const std::string& levelId) {
    RememberLevel(levelId);
    platform::Devices::Get().store.preferences.SetString(lastCluesKey, ServiceLocator::LevelTemplates->LastClues);
}

bool ShouldPrefill(const std::string& difficulty) {
    const auto& player = *GameState::Player;
    return game::ShouldGetFtueBoard(player, difficulty) ||
           (FTUEExperiments::PrefillMoreBoards() &&
            game::CountStartedMatches(player) <= game::Newcomer::MatchesOnPrefilledBoards);
}

/// In an experiment, gives the bot a name and a picture in the player's first matches.
void AssignTrainerImageAndName(QuibbletGameState& state) {
    static constexpr struct {
        const char *name, *avatar;
    } trainers[] = {{"Anna K.", "Cat"}, {"Ben S.", "Bear"}, {"Clara M.", "Koala"}};
    const int matches = game::CountStartedMatches(*GameState::Player);
    if (!FTUEExperiments::BotsInTutorialMatch() || matches < 0 || matches >= std::ssize(trainers)) return;
    state.set_tutorial_name(trainers[matches].name);
    state.set_tutorial_picture_url(trainers[matches].avatar);
}

} // namespace

std::vector<std::string> RecentLevels() {
    std::vector<std::string> levels;
    for (const auto level :
         std::views::split(platform::Devices::Get().store.preferences.GetString(recentLevelsKey), ' '))
        if (!level.empty()) levels.emplace_back(std::string_view(level));
    return levels;
}

void RememberLevel(const std::string& levelId) {
    auto& preferences = platform::Devices::Get().store.preferences;
    // Edits the list as one string, since it holds thousands of ids.
    std::string levels = fmt::format("{} {} ", levelId, preferences.GetString(recentLevelsKey));
    if (const auto oldPosition = levels.find(fmt::format(" {} ", levelId)); oldPosition != levels.npos)
        levels.erase(oldPosition, levelId.size() + 1);
    preferences.SetString(recentLevelsKey, levels.substr(0, levels.find_last_of(' ', maxRecentLevelsLength)));
}

Task<std::optional<QuibbletGameState>> LevelCreatorManager::CreateLevel(game::BoardSetup setup,
                                                                        std::vector<std::string> recentLevels,
                                                                        std::string locale, bool isInvite) {
    return Create("", std::move(setup), std::move(recentLevels), std::move(locale), "", !isInvite);
}

Task<std::optional<QuibbletGameState>> LevelCreatorManager::CreatePracticeLevel(game::BoardSetup setup,
                                                                                std::string locale, std::string theme) {
    auto state = co_await Create("Practice ", std::move(setup), {}, std::move(locale), std::move(theme), true);
    if (state) AssignTrainerImageAndName(*state);
    co_return state;
}

Task<std::optional<game::SoloQuibbletGameState>> LevelCreatorManager::CreateSoloLevel(std::string difficulty,
                                                                                      std::string locale) {
    if (!Feature::IsUnlocked(game::KnownETs::FeatureServiceLevelCreator)) {
        const auto templates = Templates();
        if (!templates) co_return std::nullopt;
        auto board = templates->CreateSoloGameForDifficulty(difficulty, RecentLevels(), Today() - soloBoardAge);
        if (board) RememberShownBoard(board->level_template_id());
        co_return board;
    }
    creatorLog.Info("Creating Solo Level From Service | difficulty:{}, locale:{}", difficulty, locale);
    const auto crossword = co_await RequestLevel(
        caller(),
        {.Locale = locale, .Difficulty = std::move(difficulty), .RecentLevels = RecentLevels(), .IsSolo = true});
    auto board = crossword ? game::ToSoloGame(*crossword) : std::nullopt;
    if (!board) co_return std::nullopt;
    board->set_locale(locale);
    WrapErrors(icons->LoadHintIcons(board->hints(), locale));
    RememberLevel(board->level_template_id());
    co_return board;
}

Task<std::optional<QuibbletGameState>> LevelCreatorManager::Create(std::string logPrefix, game::BoardSetup setup,
                                                                   std::vector<std::string> recentLevels,
                                                                   std::string locale, std::string theme,
                                                                   bool mayUseNewcomerBoards) {
    const auto templates = Templates();
    if (!templates) co_return std::nullopt;
    const auto& player = *GameState::Player;
    // Adds the boards that this device remembers. The service's list, `recentLevels`, contains only the latest boards
    // of online matches.
    std::ranges::copy(RecentLevels(), std::back_inserter(recentLevels));
    if (mayUseNewcomerBoards) {
        auto board = game::GetNextFtueBoard(player, setup.difficulty);
        if (board.empty()) board = game::GetNextPictureBoard(player, setup.difficulty);
        if (!board.empty())
            if (auto state = templates->CreateGameFromBakedLevel(board, setup)) {
                RememberShownBoard(board);
                co_return state;
            }
    }

    std::optional<QuibbletGameState> state;
    if (Feature::IsUnlocked(game::KnownETs::FeatureServiceLevelCreator)) {
        creatorLog.Info("Creating {}Level From Service | difficulty:{}, locale:{}", logPrefix, setup.difficulty,
                        locale);
        state = co_await RequestLevel(caller(), {.Locale = locale,
                                                 .Difficulty = setup.difficulty,
                                                 .RecentLevels = std::move(recentLevels),
                                                 .Theme = std::move(theme)});
        if (state) game::SetUpBoard(*state, setup, random);
    } else {
        creatorLog.Info("Creating {}Level From Local | difficulty:{}", logPrefix, setup.difficulty);
        const bool isBeginner = mayUseNewcomerBoards && setup.difficulty == PuzzleDifficulty_Easy && theme.empty() &&
                                game::CountStartedMatches(player) <= game::Newcomer::MatchesOnPrefilledBoards;
        if (isBeginner) {
            // Excludes only the latest 100 boards in the list. The list also contains the boards of other players on
            // this device, and a beginner has played fewer than 100.
            const auto end = recentLevels.begin() + std::ptrdiff_t(std::min(recentLevels.size(), size_t(100)));
            state = templates->CreateTutorialGame(setup, {recentLevels.begin(), end});
        }
        // Prefers today's boards, unless the opponent is still unknown: that player may have played all of them
        // already.
        const bool isOpponentUnknown = logPrefix.empty() && setup.opponent == game::ComputerPlayerId;
        if (!state)
            state = templates->CreateGame(setup, recentLevels, theme,
                                          isOpponentUnknown ? std::nullopt : std::optional(Today()));
    }
    if (!state) co_return std::nullopt;
    WrapErrors(icons->LoadHintIcons(state->hints(), locale));
    if (mayUseNewcomerBoards && ShouldPrefill(setup.difficulty)) game::PartiallyFillFtueGame(*state, player, random);
    RememberShownBoard(state->level_id());
    co_return state;
}

} // namespace client

#include "modes/survivor/SurvivorModeManager.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "levels/LevelCreatorManager.h"
#include "levels/Prefill.h"
#include "levels/QuibbletLevelTemplateManager.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/practice/PracticeCommands.h"
#include "match/QuibbletsGameboard.h"
#include "match/rules/PracticeMatches.h"
#include "modes/events/GameEventManager.h"
#include "modes/survivor/SurvivorRewardDialog.h"
#include "modes/survivor/SurvivorRoundEndDialog.h"
#include "platform/core/Log.h"
#include "platform/core/ReentrancyGuard.h"
#include "services/social/SocialManager.h"
#include "state/EngagementMods.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/Resources.h"
#include "state/Rewards.h"
#include "ui/places/HomeEntries.h"

namespace client {

using platform::Task;

namespace {

const game::SurvivorModeComponent& Tuning() { return *game::SurvivorTuning(*GameState::Player); }

int PickInRange(Random& random, const game::Int32Range& range) {
    return random.Next(range.min(), std::max(range.min(), range.max()) + 1);
}

int PointsForPlace(int place) {
    const auto* points = game::SurvivorTuning(*GameState::Player)
                             ? game::FindSurvivorReward(Tuning().leaderboard_placement_points(), place)
                             : nullptr;
    return points ? points->leaderboard_points() : 0;
}

std::string_view PickBoardSize(Random& random, const game::SurvivorModeRound& round) {
    const int roll = random.Next(100);
    return roll < round.puzzle_small_weight()                                  ? PuzzleDifficulty_Easy
           : roll < round.puzzle_small_weight() + round.puzzle_medium_weight() ? PuzzleDifficulty_Medium
                                                                               : PuzzleDifficulty_Hard;
}

} // namespace

Task<void> SurvivorModeManager::OnSessionStart(bool) {
    if (!GameState::Player || !game::IsSurvivorRunning(GameState::Player->record)) co_return;
    if (!State().has_board_state() && State().round_index() == 0) co_return co_await CancelTournament();
    const int place = game::SurvivorPlace(State().players_remaining(), false);
    std::vector commands{game::CreateCloseSurvivorCommand()};
    // Closing the game has ended the tournament. So the player gets the prize for the place reached until then.
    if (const auto prize = game::SurvivorPrize(*GameState::Player, place); !prize.empty())
        commands.push_back(game::CreateAddPendingRewardCommand({prize.begin(), prize.end()}, "survivor_end",
                                                               game::KnownETs::FeatureSurvivorMode));
    // Refunds the coins that the player paid to re-enter a round, if the game was closed before that round ended.
    if (const int buyBackCost = game::GetFlag(*GameState::Player, game::SurvivorBuyBackCostFlag, 0); buyBackCost > 0) {
        commands.push_back(
            game::CreateGrantResourceCommand(game::KnownETs::Coins, buyBackCost, "survivor_buy_back_refund"));
        commands.push_back(game::CreateSetFlagCommand(game::SurvivorBuyBackCostFlag, 0));
    }
    co_await EnqueueTogether(std::move(commands));
    ScorePlace(place);
}

platform::DetachedTask<void> SurvivorModeManager::CancelTournament() {
    std::vector commands{game::CreateCloseSurvivorCommand()};
    if (const auto* tuning = game::SurvivorTuning(*GameState::Player))
        commands.push_back(game::CreateGrantResourceCommand(tuning->currency_cost_etid(),
                                                            tuning->currency_cost_amount(), "survivor_mode_refund"));
    co_await EnqueueTogether(std::move(commands));
}

bool SurvivorModeManager::IsFeatureUnlocked() {
    return GameState::Player && Feature::IsUnlocked(game::KnownETs::FeatureSurvivorMode) &&
           game::SurvivorTuning(*GameState::Player);
}

const game::SurvivorModeState& SurvivorModeManager::State() { return GameState::Player->record.survivor_mode_state(); }

int SurvivorModeManager::Tickets() {
    return game::GetResourceValue(*GameState::Player, game::KnownETs::SurvivorModeTicket, GameTime::Now());
}

std::optional<EventInstance> SurvivorModeManager::FindLeaderboard() const {
    const auto& events = ServiceLocator::Events;
    if (!events || !IsFeatureUnlocked() ||
        !game::CheckRequirements(Tuning().leaderboard_requirements(), *GameState::Player, GameTime::Now()))
        return std::nullopt;
    for (const EventInstance* event : events->FindEligibleEvents())
        if (event->HasStarted() && !event->HasEnded() && event->Type == EventType::SurvivorMode &&
            event->IsJoinedBy("SurvivorPointsEarned"))
            return *event;
    return std::nullopt;
}

Run SurvivorModeManager::CurrentRun() {
    const auto& manager = ServiceLocator::SurvivorModeManager;
    const auto ranking = manager ? manager->FindLeaderboard() : std::nullopt;
    return ranking ? Run{ranking->UniqueId} : Run();
}

void SurvivorModeManager::SubmitLeaderboardScore(int letterPoints, int taskPoints, int placePoints) const {
    const int totalPoints = letterPoints + taskPoints + placePoints;
    const auto event = totalPoints > 0 ? FindLeaderboard() : std::nullopt;
    if (!event) return;
    Stats::Count(StatsAction::survivor_leaderboard_points, {{StatsProp::total_points, totalPoints},
                                                            {StatsProp::letter_placed_points, letterPoints},
                                                            {StatsProp::round_won_points, taskPoints},
                                                            {StatsProp::placement_points, placePoints}});
    ServiceLocator::Events->ForceRegisterAndScore(*event, totalPoints);
}

/// Adds the points for the player's final place to the ranking, and reports the place to achievements.
void SurvivorModeManager::ScorePlace(int place) const {
    SubmitLeaderboardScore(0, 0, PointsForPlace(place));
    WrapErrors(game::FeatureHooks::ScoreAchievements(game::SurvivorOutcome, {{game::Rank, place}}));
}

platform::DetachedTask<std::vector<game::Grant>> SurvivorModeManager::ClaimLastRanking() {
    std::vector<game::Grant> rewards;
    const auto ranking = FindLeaderboard();
    const std::int64_t previousRankingId = State().last_leaderboard_instance_id();
    if (!ranking || ranking->UniqueId == previousRankingId) co_return rewards;
    const auto& service = ServiceLocator::Social->Events;
    int place = -1;
    if (service->HasRegistered(previousRankingId)) {
        // Passes only the id, because the service may no longer list the previous ranking. ClaimPlace() still returns
        // the place for the id.
        const auto claim = co_await service->ClaimPlace({.UniqueId = previousRankingId});
        if (!claim) co_return rewards;
        place = claim->Rank + 1;
    }
    const auto result = co_await Enqueue(game::CreateSurvivorModeLeaderboardCommand(ranking->UniqueId, place));
    const auto& grants = result.generic_grants_command_result().grants();
    rewards.assign(grants.begin(), grants.end());
    co_return rewards;
}

// --- The tournament

Task<std::map<std::int64_t, std::string>> SurvivorModeManager::FindOpponents(int count) {
    const std::shared_ptr<SocialManager> social = ServiceLocator::Social;
    std::vector<std::int64_t> ids = social->Bots();
    Shuffle(ids, random);
    ids.resize(std::min(ids.size(), size_t(count)));
    const auto profiles = co_await social->LoadPlayerProfiles(ids);
    const auto& pictures = Tuning().valid_bot_profiles();
    int customPicturesLeft = PickInRange(random, Tuning().num_bot_profile_pics());
    std::map<std::int64_t, std::string> opponents;
    for (const std::int64_t id : ids) {
        const auto profile = profiles.find(id);
        if (profile == profiles.end()) continue;
        const std::string& avatar = profile->second.AvatarUrl;
        const bool usesOwnAvatar =
            avatar.starts_with("Avatar:") || (avatar.starts_with("https://") && customPicturesLeft-- > 0);
        opponents[id] = usesOwnAvatar ? avatar : PickRandom(pictures, random);
    }
    for (std::int64_t id = -2; int(opponents.size()) < count; --id) opponents[id] = PickRandom(pictures, random);
    co_return opponents;
}

Task<bool> SurvivorModeManager::StartNewTournament(bool didWatchVideo) {
    const ReentrancyGuard guard(isStarting);
    if (!guard || !IsFeatureUnlocked() || !game::CanEnterSurvivor(*GameState::Player, GameTime::Now())) co_return false;
    // Recalculates the measure of how much the player plays, since the difficulty of the rounds may depend on it.
    game::ForceRefreshEngagementModValue(*GameState::Player, game::KnownETs::FeatureSurvivorMode,
                                         "e_feature_survivor_mode", GameTime::Now());
    auto opponents = co_await FindOpponents(Tuning().num_other_players());
    const auto result = co_await Enqueue(game::CreateSurvivorModeResetCommand(opponents));
    if (result.successful())
        Stats::Count(StatsAction::survivor_play,
                     {{StatsProp::tickets_left, Tickets()}, {StatsProp::entry, didWatchVideo ? "rv" : "free"}});
    co_return result.successful();
}

Task<std::optional<game::QuibbletGameState>> SurvivorModeManager::CreateRoundBoard(game::SurvivorModeRound round) {
    const game::BoardSetup setup{.player = GameState::Player->record.id(),
                                 .difficulty = std::string(PickBoardSize(random, round)),
                                 .hasBonusCells = false,
                                 .hasSeasonalCells = false};
    const auto levels = ServiceLocator::LevelCreator;
    auto board =
        levels ? co_await levels->CreatePracticeLevel(setup, ServiceLocator::Preferences->Locale(), "") : std::nullopt;
    const auto* bucket = game::FindSurvivorBucket(*GameState::Player, round, GameTime::Now());
    if (!board || !bucket) co_return board;
    const auto cells = game::BoardGrid(*board).OpenCells().size();
    game::PrefillBoard(*board, int(std::nearbyint(float(cells) * float(bucket->puzzle_fill_percent()) / 100)), random);
    board->set_is_prefilled(true);
    co_return board;
}

Task<bool> SurvivorModeManager::StartNewRound(std::vector<game::PlayerCommand> extraCommands) {
    const ReentrancyGuard guard(isStarting);
    const int roundIndex = State().round_index();
    if (!guard || !IsFeatureUnlocked() || roundIndex >= Tuning().round_tuning_size()) co_return false;
    const auto& round = Tuning().round_tuning(roundIndex);
    auto board = co_await CreateRoundBoard(round);
    if (!board) co_return false;
    const std::string difficulty = board->difficulty();
    extraCommands.push_back(
        game::CreateSurvivorModeStartRoundCommand(*board, PickInRange(random, round.letters_goal())));
    const std::string id(game::SurvivorMatchId);
    extraCommands.push_back(game::CreateBeginPracticeMatchCommand({.type = game::LocalMatchType::SurvivorMode,
                                                                   .board = std::move(*board),
                                                                   .id = id,
                                                                   .difficulty = difficulty,
                                                                   .source = "survivor_mode",
                                                                   .rematchOf = id}));
    for (const auto& result : co_await EnqueueTogether(std::move(extraCommands)))
        if (!result.successful()) co_return false;
    WrapErrors(OpenRound());
    co_return true;
}

/// Opens the round's match. If a match is already open, shows the round on that board.
Task<void> SurvivorModeManager::OpenRound() {
    const std::string id(game::SurvivorMatchId);
    const auto board = GameState::Gameboard.lock();
    if (!board || !HomeEntries::Get().isMatchShown()) {
        ServiceLocator::Matches->OnOpenMatchRequested(id);
        co_return;
    }
    const auto& record = GameState::Player->record.practice_matches().at(id);
    board->RenderGameboard(ToMatch(record, GameState::Player->record.id()), record.save_state());
    board->StartGameLoop();
}

Task<void> SurvivorModeManager::EndRound(bool didSurvive, int validPlacedLetters) {
    if (!IsFeatureUnlocked() || !game::IsSurvivorRunning(GameState::Player->record)) co_return;
    const auto& tuning = Tuning();
    const int roundIndex = std::min(State().round_index(), tuning.round_tuning_size() - 1);
    const auto* bucket = game::FindSurvivorBucket(*GameState::Player, tuning.round_tuning(roundIndex), GameTime::Now());
    const bool isLast = roundIndex + 1 >= tuning.round_tuning_size();
    const int eliminatedCount = isLast   ? State().players_remaining()
                                : bucket ? PickInRange(random, bucket->bots_lose())
                                         : 0;
    const int letterPoints = tuning.leaderboard_letter_placed_points() * validPlacedLetters,
              taskPoints = didSurvive ? tuning.leaderboard_round_survived_points() : 0;
    auto round = game::CreateSurvivorModeEndRoundCommand(eliminatedCount, letterPoints, taskPoints);
    const int remaining = std::max(State().players_remaining() - eliminatedCount, 1);
    // Saves the end of the last round together with the prize. If these were two separate saves and the game was closed
    // in between, a win would become second place.
    if (remaining == 1) {
        SubmitLeaderboardScore(letterPoints, taskPoints, 0);
        co_return co_await EndTournamentAtPlace(game::SurvivorPlace(remaining, didSurvive), {std::move(round)});
    }
    co_await Enqueue(std::move(round));
    SubmitLeaderboardScore(letterPoints, taskPoints, 0);
    // Shows the result while the board is still open. On the home screen, other prompts could cover it.
    if (!co_await SurvivorRoundEndDialog::Display({didSurvive, letterPoints, taskPoints}))
        co_await EndTournament(didSurvive);
}

platform::DetachedTask<void> SurvivorModeManager::EndTournament(bool didSurvive) {
    if (GameState::Player) co_await EndTournamentAtPlace(game::SurvivorPlace(State().players_remaining(), didSurvive));
}

platform::DetachedTask<void> SurvivorModeManager::EndTournamentAtPlace(int place,
                                                                       std::vector<game::PlayerCommand> extraCommands) {
    const ReentrancyGuard guard(isEnding);
    if (!guard || !GameState::Player || !game::IsSurvivorRunning(GameState::Player->record)) co_return;
    std::ranges::move(game::CreateEndSurvivorCommands(*GameState::Player, place), std::back_inserter(extraCommands));
    auto prize = game::SurvivorPrize(*GameState::Player, place);
    co_await EnqueueTogether(std::move(extraCommands));
    ScorePlace(place);
    co_await SurvivorRewardDialog::Display({.DidWin = place == 1,
                                            .Place = place,
                                            .LetterPoints = State().total_letter_points(),
                                            .TaskPoints = State().total_task_points(),
                                            .PlacePoints = PointsForPlace(place),
                                            .Given = std::move(prize)});
}

} // namespace client

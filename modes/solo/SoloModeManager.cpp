#include "modes/solo/SoloModeManager.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/Culture.h"
#include "content/ContentDates.h"
#include "content/KnownETs.h"
#include "economy/chest_opened/ChestOpenedDialog.h"
#include "levels/LevelCreatorManager.h"
#include "levels/SoloLevels.h"
#include "modes/leagues/LeagueBooster.h"
#include "modes/solo/rules/SoloCommands.h"
#include "modes/solo/SoloGameScreen.h"
#include "platform/core/Dates.h"
#include "platform/core/Log.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/EngagementMods.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PuzzleDates.h"
#include "ui/BaseScene.h"
#include "ui/dialogs/MatchStartFailure.h"
#include "ui/loading/LoadingCover.h"
#include "ui/Loc.h"
#include "ui/Payment.h"
#include "ui/UIManager.h"

#include <boost/algorithm/string/case_conv.hpp>

namespace client {

using game::SoloBoard;
using platform::Task;

namespace {

const platform::Log soloLog("client.SoloModeManager");
constexpr const char* engagementTimer = "solo_mode_engagement_set";
constexpr int engagementRefreshSeconds = 5 * 86400;

int FirstOfMonth() {
    const int day = int(unsigned(std::chrono::year_month_day(platform::DayOf(GameTime::NowLocal())).day()));
    return SoloModeManager::Today() - day + 1;
}

bool IsCurrentMonth(const game::Date& month) {
    return game::AreSameMonth(month, game::FromDateTime(GameTime::NowLocal(), game::DateType_Local));
}

} // namespace

// --- Boards and days

int SoloModeManager::Today() { return game::LocalDayNumber(GameTime::Now()); }

bool SoloModeManager::IsSoloModeUnlocked() const {
    return GameState::Player && game::CheckFeature(*GameState::Player, KnownETs::FeatureSoloMode, GameTime::Now());
}
bool SoloModeManager::IsSoloMetaEnabled() { return game::IsSoloMetaEnabled(*GameState::Player); }
bool SoloModeManager::IsSoloMetaStreakEnabled() { return game::IsSoloMetaStreakEnabled(*GameState::Player); }

const SoloBoard* SoloModeManager::GetGameStateForDay(int day) {
    return game::FindSoloBoard(std::as_const(GameState::Player->record), {SoloBoard::Normal, day});
}

int SoloModeManager::GetPlayableFreeDayIndex() const {
    if (!IsSoloModeUnlocked()) return -1;
    const int today = Today(), firstOfMonth = FirstOfMonth();
    const auto isOpen = [](const SoloBoard* board) { return board && !board->is_complete(); };
    // First looks for an unfinished board that the player began yesterday. It is chosen if it can still save the
    // streak, or if it belongs to last month, whose boards are soon deleted.
    for (int day = today - 1; day >= today - 31; --day)
        if (const auto* board = GetGameStateForDay(day); isOpen(board) && game::WasBegunOn(*board, today - 1))
            if (day < firstOfMonth || game::WouldKeepStreak(GameState::Player->record, *board, GameTime::Now()))
                return day;
    if (const auto* board = GetGameStateForDay(today); !board || !board->is_complete()) return today;
    for (int day = today - 1; day >= firstOfMonth; --day)
        if (isOpen(GetGameStateForDay(day))) return day;
    return -1;
}

std::string SoloModeManager::GetDifficultyForDay(int day) const {
    if (const auto* board = GetGameStateForDay(day)) return board->difficulty();
    const auto& player = *GameState::Player;
    const auto* mode = game::SoloMode(player);
    if (!mode || mode->difficulty_tuning().empty()) {
        soloLog.Error("failed to get solo mode component or difficulty count 0");
        return {};
    }
    const auto& cycles = mode->difficulty_tuning();
    const auto matchingCycle = std::ranges::find_if(cycles, [&](const auto& cycle) {
        return bool(game::CheckRequirements(cycle.requirements(), player, GameTime::Now()));
    });
    const auto& difficulties = (matchingCycle == cycles.end() ? *cycles.begin() : *matchingCycle).difficulty_cycle();
    if (difficulties.empty()) {
        soloLog.Error("a difficulty cycle is empty");
        return {};
    }
    return difficulties[player.record.solo_game_state().total_solo_matches_started() % difficulties.size()];
}

std::string SoloModeManager::LocalizeDifficulty(const std::string& difficulty) {
    return Loc::alize("solo_difficulty_" + boost::to_lower_copy(difficulty));
}

std::string SoloModeManager::FormatDay(int day) {
    return FormatMonthAndDay(game::DateOfSoloDay(day), ServiceLocator::Preferences->Locale());
}

std::string SoloModeManager::GetLeagueScoringAction(const std::string& difficulty, int numStars) {
    return fmt::format("solo_mode_{}_{}", difficulty, numStars);
}
int SoloModeManager::GetLeagueCupsForSolo(const std::string& difficulty, int numStars, bool withBooster) {
    const int points = game::FeatureHooks::GetLeaguePointsForAction(GetLeagueScoringAction(difficulty, numStars), 1);
    return withBooster ? game::BoostLeaguePoints(GameState::Player->record, points, GameTime::Now()) : points;
}

// --- Playing

Task<std::optional<SoloBoard>> CreateSoloLevel(std::string difficulty) {
    const auto levels = ServiceLocator::LevelCreator;
    auto board = levels ? co_await levels->CreateSoloLevel(difficulty, "en-US") : std::nullopt;
    if (!board || !game::IsValidSoloBoard(*board)) {
        soloLog.Error("There is no solo board of difficulty {}", difficulty);
        WrapErrors(ShowMatchStartFailure());
        co_return std::nullopt;
    }
    board->set_difficulty(difficulty);
    if (board->locale().empty()) board->set_locale("en-US"); // the levels that come with the game are in English
    co_return board;
}

Task<void> BeginSoloGame(game::SoloBoardId board, bool offersPowerups, std::set<int> powerupsOfLastBoard) {
    auto* scene = ServiceLocator::UI->ActiveScene();
    if (!scene) co_return;
    co_await scene->BeginShowScreenAsync("SoloGameScreen", std::make_shared<SoloGameScreenArguments>(
                                                               board, offersPowerups, std::move(powerupsOfLastBoard)));
}

Task<bool> SoloModeManager::Begin(int day, bool offersPowerups, SoloPayment payment) {
    const ReentrancyGuard guard(isBeginning);
    if (!guard) co_return false;
    co_return co_await Play(day, offersPowerups, payment);
}

Task<bool> SoloModeManager::BeginFreeDay() {
    return Begin(GetPlayableFreeDayIndex(),
                 game::IsUXScriptComplete(GameState::Player->record, KnownETs::FtueSoloGame));
}

Task<bool> SoloModeManager::Play(int day, bool offersPowerups, SoloPayment payment) {
    if (!IsSoloModeUnlocked() || day < 0) co_return false;
    co_await ClaimChests(true);
    // Checks the day's current state, since the screen may show an outdated state.
    const auto* existingBoard = GetGameStateForDay(day);
    if (existingBoard && existingBoard->is_complete() && !IsSoloMetaEnabled()) co_return false;
    if (payment == SoloPayment::Coins && !CanPay({ReplayPrice()})) {
        co_await game::FeatureHooks::OpenShop(game::ShoppingContext::Coins);
        if (!CanPay({ReplayPrice()})) co_return false;
    }
    if (!existingBoard) co_await RefreshEngagement();

    const auto difficulty = GetDifficultyForDay(day);
    const bool isNew = game::ShouldCreateGameState(*GameState::Player, day);
    std::optional<LoadingCover> loading(std::in_place, "solo_loading_screen");
    std::optional<SoloBoard> board;
    if (isNew) {
        board = co_await CreateSoloLevel(difficulty);
        if (!board) co_return false;
    }
    if (payment == SoloPayment::Video) loading.reset(); // hides the loading screen, since the video covers everything
    std::set<int> powerupsOfLastBoard; // copied now, since starting the new board clears this list in the record
    for (const auto& [etid, isUsed] : GameState::Player->record.solo_game_state().solo_game_last_used_powerups())
        powerupsOfLastBoard.insert(etid);
    if (!co_await PayAndStore(day, std::move(board), difficulty, payment)) co_return false;
    Stats::Count(StatsAction::game_started,
                 {{StatsProp::game_mode, "quibblets_solo"}, {StatsProp::difficulty, boost::to_lower_copy(difficulty)}});
    co_await BeginSoloGame({SoloBoard::Normal, day}, offersPowerups && isNew, std::move(powerupsOfLastBoard));
    co_return true;
}

Task<bool> SoloModeManager::PayAndStore(int day, std::optional<SoloBoard> board, std::string difficulty,
                                        SoloPayment payment) {
    std::vector<game::PlayerCommand> commands{
        game::CreateSoloGamePlayCommand(day, std::move(difficulty), std::move(board))};
    if (payment == SoloPayment::Video)
        co_return bool(co_await game::FeatureHooks::WatchRewardedVideo({.Reason = "solo_meta_replay",
                                                                        .Placement = "solo_meta_replay",
                                                                        .RewardedAmount = -1,
                                                                        .Reward = std::move(commands)}));
    if (payment == SoloPayment::Coins) {
        const auto price = [] { return std::optional(ResourcePrice{ReplayPrice()}); };
        co_return bool(co_await Pay(OfferForCoins(price, "solo_meta_replay", std::move(commands))));
    }
    const auto results = co_await EnqueueTogether(std::move(commands));
    co_return results.back().has_solo_game_play_result();
}

int SoloModeManager::ReplayPrice() {
    const auto* tuning = game::SoloMonthTuning(*GameState::Player);
    return tuning ? tuning->day_replay_coin_cost() : 0;
}

Task<void> SoloModeManager::RefreshEngagement() {
    const auto now = GameTime::Now();
    if (game::GetTimeSinceTimer(GameState::Player->record, engagementTimer, now) <= engagementRefreshSeconds) co_return;
    co_await Enqueue(game::CreateSetTimerCommand(engagementTimer, now));
    game::ForceRefreshEngagementModValue(*GameState::Player, KnownETs::FeatureSoloMode, "solo_mode", now);
}

bool SoloModeManager::HasChestsOfPastMonth() {
    const auto& month = GameState::Player->record.solo_game_state().meta_state();
    const auto isDue = [&](const auto& chest) {
        return !chest.isClaimed && chest.IsReached(month.current_month_stars());
    };
    return game::HasUnseenSoloStars(GameState::Player->record) && !IsCurrentMonth(month.current_month()) &&
           std::ranges::any_of(game::SoloChests(*GameState::Player, month.current_month()), isDue);
}

platform::DetachedTask<std::vector<game::Grant>> SoloModeManager::ClaimChestRewards() {
    const game::Player& record = GameState::Player->record;
    if (!game::HasUnseenSoloStars(record)) co_return std::vector<game::Grant>();
    const auto result =
        co_await Enqueue(game::CreateSoloGameMetaStarsCommand(record.solo_game_state().meta_state().current_month()));
    const auto& rewards = result.solo_game_meta_stars_result().rewards();
    co_return std::vector<game::Grant>(rewards.begin(), rewards.end());
}

Task<bool> SoloModeManager::ClaimChests(bool onlyOfPastMonths) {
    const auto& month = GameState::Player->record.solo_game_state().meta_state();
    if (onlyOfPastMonths && IsCurrentMonth(month.current_month())) co_return false;
    auto rewards = co_await ClaimChestRewards();
    if (rewards.empty()) co_return false;
    co_await ChestOpenedDialog::DisplayAsOverlay(std::move(rewards));
    co_return true;
}

void SoloModeManager::ScheduleLocalNotifs(const ScheduleReminder& schedule) const {
    const auto* mode = game::SoloMode(*GameState::Player);
    if (!IsSoloModeUnlocked() || !mode) return;
    const auto now = GameTime::Now();
    const auto& solo = GameState::Player->record.solo_game_state();
    const bool hasPlayed = solo.has_last_played() && solo.total_solo_matches_started() > 0;
    if (hasPlayed && now - game::ToTime(solo.last_played()) >= std::chrono::days(6)) return;
    const auto today = platform::GetStartOfDay(ToLocalTime(now));
    for (int day = 1; day <= 6; ++day)
        schedule(FromLocalTime(today + std::chrono::days(day) + std::chrono::hours(mode->daily_notif_hour())), "",
                 Loc::alize(mode->daily_notif_loc()));
}

} // namespace client

#include "modes/themed_daily/ThemedDailyPuzzleManager.h"

#include "app/GameState.h"
#include "app/PlayerPreferencesManager.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "app/util/SeededRandom.h"
#include "content/KnownETs.h"
#include "economy/chest_opened/ChestOpenedDialog.h"
#include "levels/LevelCreatorManager.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/practice/PracticeCommands.h"
#include "match/records/MatchResult.h"
#include "match/rules/MatchHooks.h"
#include "match/turn/LocalTurnState.h"
#include "modes/themed_daily/ThemedDailyRules.h"
#include "platform/core/ReentrancyGuard.h"
#include "services/social/SocialManager.h"
#include "state/Feature.h"
#include "state/ISimulationManager.h"
#include "state/PuzzleDates.h"
#include "ui/dialogs/MatchStartFailure.h"
#include "ui/loading/LoadingCover.h"
#include "ui/PlayerIcons.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using platform::DetachedTask;
using platform::Task;

namespace {

const std::string matchId(game::ThemedDailyMatchId);

const game::ThemedDailyPuzzleComponent& Tuning() { return game::ThemedDailyTuning(*GameState::Player); }

const game::PracticeMatch* CurrentMatch() {
    const auto& matches = GameState::Player->record.practice_matches();
    const auto found = matches.find(matchId);
    return found == matches.end() || !found->second.has_save_state() ? nullptr : &found->second;
}

/// Whether the player has begun a turn in the match. A match without a turn is replaced by the next day's match.
bool HasBegunTurn(const game::PracticeMatch& match) {
    if (match.turn_count() > 0) return true;
    const auto turn = LocalTurnState::Load(ToMatch(match, GameState::Player->record.id()));
    return turn && turn->HasSeenTurnIntro;
}

game::PracticeOpponent ChooseOpponent() {
    game::PracticeOpponent opponent;
    const auto* names = game::FindComponent<game::DuelJourneyLocalComponent>(*GameState::Player,
                                                                             game::KnownETs::DuelJourneyLocalTuning);
    if (names && !names->bot_names().empty())
        opponent.name = names->bot_names(Random::Shared().Next(names->bot_names_size()));
    std::string league;
    if (const auto& pictures = PictureService::Current)
        if (const auto images = pictures->AvailableProfileImages(); !images.empty())
            opponent.icon = images[size_t(Random::Shared().Next(int(images.size())))];
    if (const auto& social = ServiceLocator::Social) league = social->Me().CurrentLeague;
    opponent.botDifficultyEtid = game::ThemedBotDifficulty(*GameState::Player, league);
    return opponent;
}

} // namespace

void ThemedDailyPuzzleManager::Init() {
    MatchHooks::Settlements[game::LocalMatchType::ThemedDaily] = &SettleResult;
    if (GameState::Player) WrapErrors(SettleLastMatch());
}

DetachedTask<std::vector<game::Grant>> ThemedDailyPuzzleManager::SettleMatch(bool didWin) {
    const auto commandResult = co_await Enqueue(game::CreateFinishThemedDailyMatchCommand(didWin));
    const auto& grants = commandResult.generic_grants_command_result().grants();
    co_return std::vector(grants.begin(), grants.end());
}

DetachedTask<MatchResult> ThemedDailyPuzzleManager::SettleResult(MatchResult result) {
    result.Coins = result.Crowns = result.Gems = result.LeaguePoints = 0;
    result.IsFirstView = game::IsThemedMatchUnsettled(*GameState::Player);
    if (result.IsFirstView) result.ModeRewards = co_await SettleMatch(result.Outcome == MatchEnding::Won);
    co_return result;
}

DetachedTask<void> ThemedDailyPuzzleManager::SettleLastMatch() {
    if (!game::IsThemedMatchUnsettled(*GameState::Player)) co_return;
    const auto* record = CurrentMatch();
    const auto result =
        record ? ResultOf(ToMatch(*record, GameState::Player->record.id()), record->save_state()) : std::nullopt;
    auto grants = co_await SettleMatch(result && result->Outcome == MatchEnding::Won);
    if (!grants.empty()) co_await ChestOpenedDialog::Display(std::move(grants), false, Loc::alize("themed_daily_won"));
}

bool ThemedDailyPuzzleManager::IsFeatureUnlocked() const {
    if (!GameState::Player || !Feature::IsUnlocked(game::KnownETs::FeatureThemedDailyPuzzle)) return false;
    const auto& locales = Tuning().valid_locales();
    const auto locale = locales.find(ServiceLocator::Preferences->Locale());
    return locale != locales.end() && locale->second;
}

bool ThemedDailyPuzzleManager::IsNewMatchAvailable() const {
    if (!IsFeatureUnlocked()) return false;
    const auto& player = GameState::Player->record;
    return !player.has_themed_daily_puzzle_state() ||
           game::IsOver(game::ToTime(player.themed_daily_puzzle_state().next_game_available_at()), std::chrono::days(2),
                        GameTime::Now());
}

bool ThemedDailyPuzzleManager::HasUnfinishedMatch() const {
    // Does not require IsFeatureUnlocked(). That is false in languages without new matches, but the player may have
    // changed the language after starting this match.
    const auto* match = GameState::Player ? CurrentMatch() : nullptr;
    return match && match->status() != game::MatchComplete && (!IsNewMatchAvailable() || HasBegunTurn(*match));
}

std::optional<ThemedDailyPuzzleManager::ThemeInfo>
ThemedDailyPuzzleManager::GetThemeInfo(const std::string& themeName) const {
    if (!GameState::Player || !Feature::IsUnlocked(game::KnownETs::FeatureThemedDailyPuzzle)) return std::nullopt;
    const auto theme = Tuning().theme_configs().find(themeName);
    if (theme == Tuning().theme_configs().end()) return std::nullopt;
    const auto presentation = Tuning().theme_category_presentation().find(theme->second.theme_category());
    if (presentation == Tuning().theme_category_presentation().end()) return std::nullopt;
    const auto colour = ToColour(presentation->second.color());
    return ThemeInfo{theme->second.theme_name(), presentation->second.icon(), colour,
                     colour.WithOpacity(float(presentation->second.color_tile_alpha()) / 255)};
}

std::optional<ThemedDailyPuzzleManager::ThemeInfo> ThemedDailyPuzzleManager::GetNextThemeMatchInfo() const {
    if (!GameState::Player) return std::nullopt;
    const auto* unfinished = HasUnfinishedMatch() ? CurrentMatch() : nullptr;
    return GetThemeInfo(unfinished ? unfinished->save_state().theme() : game::ThemeOfDay(Tuning(), GameTime::Now()));
}

DetachedTask<void> ThemedDailyPuzzleManager::Play() {
    const ReentrancyGuard guard(isStarting);
    if (!guard) co_return;
    Feature::MarkOpened(game::KnownETs::FeatureThemedDailyPuzzle);
    std::string matchToOpen = HasUnfinishedMatch() ? matchId : "";
    if (matchToOpen.empty() && IsNewMatchAvailable()) {
        co_await SettleLastMatch(); // settles the previous match first, since the new one replaces it in the record
        const LoadingCover cover("starting_match_loading_screen");
        matchToOpen = co_await BeginDailyThemedMatch();
        if (matchToOpen.empty()) WrapErrors(ShowMatchStartFailure());
    }
    if (!matchToOpen.empty()) ServiceLocator::Matches->OnOpenMatchRequested(matchToOpen);
}

Task<std::string> ThemedDailyPuzzleManager::BeginDailyThemedMatch() {
    const std::string& theme = game::ThemeOfDay(Tuning(), GameTime::Now());
    const auto config = Tuning().theme_configs().find(theme);
    if (config == Tuning().theme_configs().end()) co_return "";
    const auto difficulty = game::ThemedDifficulty(config->second, GameState::CurrentGameDifficulty());
    if (difficulty.empty() || !ServiceLocator::LevelCreator) co_return "";
    auto board = co_await ServiceLocator::LevelCreator->CreatePracticeLevel(
        {.player = GameState::Player->record.id(), .difficulty = difficulty}, ServiceLocator::Preferences->Locale(),
        theme);
    if (!board) co_return "";
    co_await EnqueueTogether({game::CreateBeginPracticeMatchCommand({.type = game::LocalMatchType::ThemedDaily,
                                                                     .board = std::move(*board),
                                                                     .id = matchId,
                                                                     .difficulty = difficulty,
                                                                     .source = matchId,
                                                                     .rematchOf = matchId,
                                                                     .opponent = ChooseOpponent()}),
                              game::CreateBeginThemedDailyMatchCommand()});
    co_return CurrentMatch() ? matchId : "";
}

void ThemedDailyPuzzleManager::ScheduleNotifications(const ScheduleReminder& schedule) const {
    if (!IsFeatureUnlocked()) return;
    const game::Time reminderTime = game::NextThemedDailyMatch(*GameState::Player, GameTime::Now());
    if (const auto theme = GetThemeInfo(game::ThemeOfDay(Tuning(), reminderTime)))
        schedule(reminderTime, "", Loc::alize(Tuning().daily_local_notif(), {{"theme", Loc::alize(theme->ThemeName)}}));
}

} // namespace client

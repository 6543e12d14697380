#include "progression/achievements/GoalDestinations.h"

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "content/KnownETs.h"
#include "match/lifecycle/GameMatchManager.h"
#include "match/lifecycle/NewMatch.h"
#include "match/rules/Match.h"
#include "social/account/NetworkConnect.h"
#include "state/AdOffers.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/FeatureHooks.h"
#include "state/FtueBoards.h"
#include "state/Tuning.h"
#include "ui/BaseScene.h"
#include "ui/places/HomeEntries.h"
#include "ui/UIManager.h"
#include "ui/widgets/FlyUpText.h"

namespace client {

namespace KnownETs = game::KnownETs;

namespace {

// --- Matches

/// Returns the id of the first finished match, from which the player can start a rematch; empty if there is none.
std::string FindFinishedMatch() {
    if (OnlineMatches())
        for (const auto& [id, match] : OnlineMatches()->AllMatches())
            if (match.IsComplete()) return id;
    const game::Player& player = GameState::Player->record;
    for (const auto& [id, record] : player.practice_matches())
        if (record.has_save_state() && record.local_match_type() != game::LocalMatchType::DuelsJourney &&
            ToMatch(record, player.id()).IsComplete())
            return id;
    return "";
}

void PlayRematch(const std::string& source) {
    const std::string match = FindFinishedMatch();
    if (!match.empty() && ServiceLocator::Matches)
        ServiceLocator::Matches->OnOpenMatchRequested(match);
    else
        WrapErrors(PlayMatchNow(source, {}));
}

bool HasHighStakesTables() {
    return Feature::IsUnlocked(KnownETs::FeatureHighStakes) && OnlineMatches() &&
           !game::ShouldGetFtueBoard(*GameState::Player, GameState::CurrentGameDifficulty());
}

// --- Coins for a video

bool HasCoinVideo() {
    return game::CanWatchCoinVideo(*GameState::Player) && game::FeatureHooks::IsRewardedVideoAvailable();
}

platform::DetachedTask<void> WatchCoinVideo(std::string source) {
    const int coins = game::Tuning(*GameState::Player).powerup_bar_coin_rv_reward();
    const auto watched = co_await game::FeatureHooks::WatchRewardedVideo(
        {source, source, "coins", coins, game::CreateCoinVideoReward(*GameState::Player, coins, source)});
    if (watched) co_await FlyUpText::Play(KnownETs::Coins, coins, std::chrono::milliseconds(250));
}

// --- Solo puzzles

/// Opens the month view of the solo puzzles. For players without this view, opens the solo mode.
void ShowSoloMonth(const std::string& source) {
    auto* scene = ServiceLocator::UI->ActiveScene();
    if (scene && GetExperimentVariant(ExperimentNames::SoloMeta) > 0)
        WrapErrors(scene->BeginShowScreenAsync("SoloMetaView"));
    else
        HomeEntries::Get().OpenFeature(KnownETs::FeatureSoloMode, source);
}

// --- All destinations

struct GoalDestination {
    // The feature that must be unlocked; 0 for none. If `open` is null, the destination is this feature's screen.
    int feature = 0;
    bool (*isAvailable)() = nullptr;
    void (*open)(const std::string& source) = nullptr;
};

const std::map<std::string, GoalDestination>& Destinations() {
    static const std::map<std::string, GoalDestination> destinations{
        {"play_match", {.open = [](auto& source) { WrapErrors(PlayMatchNow(source, {})); }}},
        {"play_match_standard",
         {.open =
              [](auto& source) {
                  WrapErrors(PlayMatchNow(source, [](const Match& match) { return match.Difficulty == "Hard"; }));
              }}},
        {"rematch", {.open = &PlayRematch}},
        {"watch_rv", {.isAvailable = &HasCoinVideo, .open = [](auto& source) { WrapErrors(WatchCoinVideo(source)); }}},
        {"challenges", {.feature = KnownETs::FeatureHighStakes, .isAvailable = &HasHighStakesTables}},
        {"connect_fb",
         {.isAvailable = [] { return !game::FeatureHooks::IsConnectedToSocialNetwork(); },
          .open = [](auto&) { WrapErrors(ConnectForReward()); }}},
        {"friends",
         {.isAvailable = [] { return HomeEntries::Get().FindVisible(HomeShortcut::Friends) != nullptr; },
          .open =
              [](auto&) {
                  if (const auto* friends = HomeEntries::Get().FindVisible(HomeShortcut::Friends); friends->button)
                      friends->button->open();
              }}},
        // The league booster is sold on the leagues page.
        {"league_booster",
         {.feature = KnownETs::FeatureLeagues,
          .isAvailable = [] { return Feature::IsUnlocked(KnownETs::FeatureLeaguesBooster); }}},
        {"leagues", {.feature = KnownETs::FeatureLeagues}},
        {"weekend_points_tourney",
         {.feature = KnownETs::FeatureWeekendPointsTourney,
          .isAvailable = [] { return HomeEntries::Get().FindVisible(HomeCard::WeekendTourney) != nullptr; }}},
        // Available only while the match list offers a word of the day.
        {"wordly",
         {.feature = KnownETs::FeatureWordly,
          .isAvailable = [] { return HomeEntries::Get().FindVisible(MatchListRow::Wordly) != nullptr; }}},
        {"go_collections",
         {.isAvailable = [] { return HomeEntries::Get().FindVisible(EventsCard::CollectionEvent) != nullptr; },
          .open = [](auto& source) { HomeEntries::Get().tabRequested("EVENTS", source); }}},
        {"go_dj", {.feature = KnownETs::FeatureDuelJourney}},
        {"go_piggy", {.feature = KnownETs::FeaturePiggyBank}},
        {"go_solo", {.feature = KnownETs::FeatureSoloMode, .open = &ShowSoloMonth}},
        {"go_survivor", {.feature = KnownETs::FeatureSurvivorMode}},
        {"go_wordly", {.feature = KnownETs::FeatureWordly}},
    };
    return destinations;
}

} // namespace

bool IsGoalDestination(const std::string& key) { return Destinations().contains(key); }

bool IsGoalDestinationAvailable(const std::string& key) {
    const auto found = Destinations().find(key);
    if (found == Destinations().end()) return false;
    const GoalDestination& destination = found->second;
    if (destination.feature && !Feature::IsUnlocked(destination.feature)) return false;
    if (!destination.open && !HomeEntries::Get().HasDestination(destination.feature)) return false;
    return !destination.isAvailable || destination.isAvailable();
}

void OpenGoalDestination(const std::string& key, const std::string& source) {
    const auto found = Destinations().find(key);
    if (found == Destinations().end()) return;
    if (found->second.open)
        found->second.open(source);
    else
        HomeEntries::Get().OpenFeature(found->second.feature, source);
}

} // namespace client

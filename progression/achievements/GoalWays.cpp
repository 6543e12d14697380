#include "progression/achievements/GoalWays.h"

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

/// Returns the first finished match, for a rematch.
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

void PlayAgain(const std::string& source) {
    const std::string match = FindFinishedMatch();
    if (!match.empty() && ServiceLocator::Matches)
        ServiceLocator::Matches->OnMatchWanted(match);
    else
        WrapErrors(PlayMatchNow(source, {}));
}

bool HasTables() {
    return Feature::IsUnlocked(KnownETs::FeatureHighStakes) && OnlineMatches() &&
           !game::ShouldGetFtueBoard(*GameState::Player, GameState::CurrentGameDifficulty());
}

// --- Coins for a video

bool HasVideo() { return game::IsCoinVideoLeft(*GameState::Player) && game::FeatureHooks::IsRewardedVideoAvailable(); }

platform::Errand<void> Watch(std::string source) {
    const int coins = game::Tuning(*GameState::Player).powerup_bar_coin_rv_reward();
    const auto watched = co_await game::FeatureHooks::WatchRewardedVideo(
        {source, source, "coins", coins, game::CreateCoinVideoReward(*GameState::Player, coins, source)});
    if (watched) co_await FlyUpText::Play(KnownETs::Coins, coins, std::chrono::milliseconds(250));
}

// --- Solo puzzles

/// Opens the month's puzzles if the player has them, for past days and missing stars.
void ShowSoloMonth(const std::string& source) {
    auto* scene = ServiceLocator::UI->ActiveScene();
    if (scene && GetExperimentVariant(ExperimentNames::SoloMeta) > 0)
        WrapErrors(scene->BeginShowScreenAsync("SoloMetaView"));
    else
        HomeEntries::Get().Go(KnownETs::FeatureSoloMode, source);
}

// --- All places

struct GoalWay {
    int feature = 0; // this must be unlocked; it opens if `go` is not set
    bool (*isOpen)() = nullptr;
    void (*go)(const std::string& source) = nullptr;
};

const std::map<std::string, GoalWay>& Ways() {
    static const std::map<std::string, GoalWay> ways{
        {"play_match", {.go = [](auto& source) { WrapErrors(PlayMatchNow(source, {})); }}},
        {"play_match_standard",
         {.go =
              [](auto& source) {
                  WrapErrors(PlayMatchNow(source, [](const Match& match) { return match.Difficulty == "Hard"; }));
              }}},
        {"rematch", {.go = &PlayAgain}},
        {"watch_rv", {.isOpen = &HasVideo, .go = [](auto& source) { WrapErrors(Watch(source)); }}},
        {"challenges", {.feature = KnownETs::FeatureHighStakes, .isOpen = &HasTables}},
        {"connect_fb",
         {.isOpen = [] { return !game::FeatureHooks::IsConnectedToSocialNetwork(); },
          .go = [](auto&) { WrapErrors(ConnectForReward()); }}},
        {"friends",
         {.isOpen = [] { return HomeEntries::Get().FindWanted(HomeShortcut::Friends) != nullptr; },
          .go =
              [](auto&) {
                  if (const auto* friends = HomeEntries::Get().FindWanted(HomeShortcut::Friends); friends->button)
                      friends->button->open();
              }}},
        // The booster is sold on the leagues page.
        {"league_booster",
         {.feature = KnownETs::FeatureLeagues,
          .isOpen = [] { return Feature::IsUnlocked(KnownETs::FeatureLeaguesBooster); }}},
        {"leagues", {.feature = KnownETs::FeatureLeagues}},
        {"weekend_points_tourney",
         {.feature = KnownETs::FeatureWeekendPointsTourney,
          .isOpen = [] { return HomeEntries::Get().FindWanted(HomeCard::WeekendTourney) != nullptr; }}},
        // Not available once today's word is found.
        {"wordly",
         {.feature = KnownETs::FeatureWordly,
          .isOpen = [] { return HomeEntries::Get().FindWanted(MatchListRow::Wordly) != nullptr; }}},
        {"go_collections",
         {.isOpen = [] { return HomeEntries::Get().FindWanted(EventsCard::CollectionEvent) != nullptr; },
          .go = [](auto& source) { HomeEntries::Get().tabIsWanted("EVENTS", source); }}},
        {"go_dj", {.feature = KnownETs::FeatureDuelJourney}},
        {"go_piggy", {.feature = KnownETs::FeaturePiggyBank}},
        {"go_solo", {.feature = KnownETs::FeatureSoloMode, .go = &ShowSoloMonth}},
        {"go_survivor", {.feature = KnownETs::FeatureSurvivorMode}},
        {"go_wordly", {.feature = KnownETs::FeatureWordly}},
    };
    return ways;
}

} // namespace

bool IsGoalDestination(const std::string& key) { return Ways().contains(key); }

bool IsGoalDestinationAvailable(const std::string& key) {
    const auto found = Ways().find(key);
    if (found == Ways().end()) return false;
    const GoalWay& way = found->second;
    if (way.feature && !Feature::IsUnlocked(way.feature)) return false;
    if (!way.go && !HomeEntries::Get().HasWay(way.feature)) return false;
    return !way.isOpen || way.isOpen();
}

void OpenGoalDestination(const std::string& key, const std::string& source) {
    const auto found = Ways().find(key);
    if (found == Ways().end()) return;
    if (found->second.go)
        found->second.go(source);
    else
        HomeEntries::Get().Go(found->second.feature, source);
}

} // namespace client

#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "modes/leagues/GameLeagueManager.h"
#include "modes/leagues/LeagueActionsDialog.h"
#include "modes/leagues/LeagueBoosterTier.h"
#include "modes/leagues/LeagueDivisionsDialog.h"
#include "modes/leagues/LeagueHudButton.h"
#include "modes/leagues/LeagueRewardsDialog.h"
#include "modes/leagues/LeagueTutorialDialog.h"
#include "modes/leagues/LeagueView.h"
#include "platform/core/Dates.h"
#include "services/social/SocialManager.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/PlayerNames.h"
#include "ui/places/HomeEntries.h"
#include "ui/Sample.h"
#include "ui/UIManager.h"

namespace client {
namespace {

using platform::Task;

/// Returns league rules in the JSON format of the service.
json::object MakeSampleLeagueRules(std::int64_t start) {
    json::array tiers, prizes;
    for (const auto& [presentation, first, last, coins] :
         {std::tuple("Gold", 0, 0, 30), {"Silver", 1, 2, 15}, {"Bronze", 3, 9, 5}})
        prizes.push_back({{"ThresholdType", 0},
                          {"Presentation", presentation},
                          {"StartThreshold", first},
                          {"EndThreshold", last},
                          {"Rewards",
                           {{"Grants", json::array{json::object{{"grantType", "ResourceGrant"},
                                                                {"grantSubjectId", "e_resource_coin"},
                                                                {"grantAmount", coins}}}}}}});
    for (const char* id : {"Beginner1", "Beginner2", "Beginner3", "Rookie1", "Rookie2", "Rookie3", "Pro1", "Pro2",
                           "Pro3", "Genius", "Genius2", "Genius3", "Champion"})
        tiers.push_back({{"Id", id},
                         {"TintColor", "#4BA3D6"},
                         {"PromotionCount", 7},
                         {"StayCount", 18},
                         {"DemotionCount", 5},
                         {"Rewards", {{"Tiers", prizes}}}});
    json::array actions;
    for (const auto& [name, points] : {std::pair("PlayValidLetter", 1),
                                       {"WinEasyMatch", 10},
                                       {"WinMediumMatch", 15},
                                       {"WinHardMatch", 20},
                                       {"WinEasyMatchFast", 8},
                                       {"WinMediumMatchFast", 12},
                                       {"WinHardMatchFast", 16},
                                       {"WinEasyStakesMatch12", 15},
                                       {"WinEasyStakesMatch600", 45},
                                       {"WinHardStakesMatch12", 25},
                                       {"WinHardStakesMatch600", 75},
                                       {"CompleteLeagueTutorial", 20}})
        actions.push_back({{"ScoringName", name}, {"ScoringAmount", points}});
    return {{"RecurSeconds", 604'800},
            {"RecurBaseTime", start},
            {"Tiers", std::move(tiers)},
            {"Actions", std::move(actions)}};
}

json::object MakeSampleStandings(int place) {
    const char *names[] = {"Wilhelmina", "Max", "Ana Clara Pereira", "Jo", "Oksana", "Christopher the Great"},
               *avatars[] = {"Owl", "Bear", "Cat", "Frog", "Panda", "Rabbit"};
    const std::int64_t me = ServiceLocator::Social->Me().PlayerId;
    json::array scores;
    for (int i = 0; i < 30; ++i) {
        const std::int64_t id = i == place - 1 ? me : 100 + i;
        scores.push_back({{"PlayerId", id}, {"Score", 1260 - 41 * i}});
        if (id != me)
            ServiceLocator::Social->CacheProfile(json::object{{"PlayerId", id},
                                                              {"AppId", 1},
                                                              {"ScreenName", names[i % 6]},
                                                              {"AvatarUrl", fmt::format("Avatar:{}", avatars[i % 6])}});
    }
    return {{"EventId", 1}, {"Scores", std::move(scores)}};
}

/// Gives the player the rank `place` in the middle of the second season. With a rank of 0, the player has no points
/// yet.
void JoinSampleLeague(int place) {
    const auto now = std::int64_t(platform::ToUnixTime(GameTime::Now()));
    PlayerProfile me = ServiceLocator::Social->Me();
    me.CurrentLeague = "Rookie2";
    me.LeagueSeason = 2;
    me.LeaguePoints = place > 0 ? 1260 - 41 * (place - 1) : 0;
    ServiceLocator::Social->UpdateMyLeague(me);
    json::object initAnswer{{"League", MakeSampleLeagueRules(now - 604'800 - 4 * 86'400)}};
    if (place > 0) initAnswer["LeagueLeaderboard"] = MakeSampleStandings(place);
    ServiceLocator::Social->Leagues->Init(initAnswer);
}

/// Unlocks leagues and boosters by adding turns, and marks the introductions of all features as seen.
void UnlockByTurns(game::LivePlayer& player) {
    game::IncTurnsCompletedForFeatures(player, 100);
    (*player.record.mutable_flags())["LeaguesTutorialAutoPrompt"] = 1;
    (*player.record.mutable_flags())[game::Flag_FTUEComplete] = 1;
    for (const auto* record : player.Templates().GetEntityTemplatesByTag(game::Feature))
        (*player.record.mutable_ftue_unlocking_features_state()
              ->mutable_new_dialog_seen_count_by_feature_etid())[record->entity_template_id()] = 1;
}

Task<void> OpenLeague(int place) {
    JoinSampleLeague(place);
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    ShowLeague("sample");
}

/// Shows the league's button on the home screen, with the player at place 17.
Task<void> OpenHomeInLeague() {
    JoinSampleLeague(17);
    co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
}

Task<void> OpenScreen() {
    JoinSampleLeague(12);
    const auto scene = co_await ServiceLocator::UI->LoadScene(UIManager::HomeScene);
    co_await scene->BeginShowScreenAsync(LeagueScreenView::ScreenId);
}

Task<void> EndSeason(int place) {
    JoinSampleLeague(12);
    LeagueReward season{.Season = 1,
                        .Position = place,
                        .CompletedLeague = "Rookie2",
                        .NewLeague = place < 8    ? "Rookie3"
                                     : place < 26 ? "Rookie2"
                                                  : "Rookie1",
                        .DidPromote = place < 8,
                        .DidDemote = place > 25};
    season.FinalLeaderboard =
        EventLeaderboard::Parse(MakeSampleStandings(place), ServiceLocator::Social->Me().PlayerId);
    if (const auto* prize = ServiceLocator::Social->Leagues->CurrentTier()->PrizeFor(place - 1)) season.Reward = *prize;
    co_await LeagueRewardsDialog::Display(std::move(season), false);
}

/// Ends a season with the player at `place`, and taps the button of the result dialog `slides` times.
Task<void> EndSeason(int place, int slides) {
    WrapErrors(EndSeason(place));
    for (int i = 0; i < slides; ++i) {
        co_await platform::Wait(std::chrono::seconds(1));
        if (auto* dialog = ServiceLocator::UI->FindDialog<LeagueRewardsDialog>()) dialog->OnContinueClicked();
    }
}

Task<void> ShowBoosterList() {
    JoinSampleLeague(12);
    auto& booster = *GameState::Player->record.mutable_league_booster();
    booster.set_multiplier_percent(50);
    *booster.mutable_expiration() = game::ToTimestamp(GameTime::Now() + std::chrono::minutes(47));
    co_await ShowLeagueBoosters("sample");
}

const Samples leaguesSamples("leagues", {
                                            {"League", [] { return OpenLeague(12); }, &UnlockByTurns},
                                            {"League-first", [] { return OpenLeague(1); }, &UnlockByTurns},
                                            {"League-before-points", [] { return OpenLeague(0); }, &UnlockByTurns},
                                            {"League-at-home", &OpenHomeInLeague, &UnlockByTurns},
                                            {"League-screen", &OpenScreen, &UnlockByTurns},
                                            {"LeagueActionsDialog",
                                             [] {
                                                 JoinSampleLeague(12);
                                                 return LeagueActionsDialog::Display();
                                             },
                                             &UnlockByTurns},
                                            {"LeagueBoosterDialog", &ShowBoosterList, &UnlockByTurns},
                                            {"LeagueDivisionsDialog",
                                             [] {
                                                 JoinSampleLeague(12);
                                                 return LeagueDivisionsDialog::Display();
                                             },
                                             &UnlockByTurns},
                                            {"LeagueTutorialDialog", &LeagueTutorialDialog::Display, &UnlockByTurns},
                                            {"SeasonEnd-1-up", [] { return EndSeason(2, 0); }, &UnlockByTurns},
                                            {"SeasonEnd-1-down", [] { return EndSeason(28, 0); }, &UnlockByTurns},
                                            {"SeasonEnd-2-standings", [] { return EndSeason(2, 1); }, &UnlockByTurns},
                                            {"SeasonEnd-2-podium",
                                             [] {
                                                 WrapErrors(Enqueue(game::CreateSetExperimentOverridesCommand(
                                                     {{"league_ui_changes", 1}})));
                                                 return EndSeason(2, 1);
                                             },
                                             &UnlockByTurns},
                                            {"SeasonEnd-3-chest", [] { return EndSeason(2, 2); }, &UnlockByTurns},
                                            {"SeasonEnd-4-rewards", [] { return EndSeason(2, 3); }, &UnlockByTurns},
                                            {"SeasonEnd-5-next", [] { return EndSeason(2, 4); }, &UnlockByTurns},
                                        });

} // namespace
} // namespace client

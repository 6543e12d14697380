#include "modes/leagues/LeagueRewardsDialog.h"

#include "analytics/Stats.h"
#include "app/HapticsManager.h"
#include "app/ServiceLocator.h"
#include "app/SoundManager.h"
#include "modes/leagues/GameLeagueManager.h"
#include "modes/leagues/LeagueHudButton.h"
#include "modes/leagues/SeasonPrizes.h"
#include "platform/core/ReentrancyGuard.h"
#include "services/reporting/AdjustManager.h"
#include "services/reporting/SeasonMilestones.h"
#include "services/social/SocialManager.h"
#include "state/experiments/ExperimentManager.h"
#include "ui/SafeSetExtensions.h"

namespace client {

using namespace std::chrono_literals;
using platform::Task;

namespace {

constexpr std::array slideNames{"intro", "standings", "chest", "rewards", "next"};

const char* OutcomeOf(const LeagueReward& season) {
    return season.DidPromote ? "promoted" : season.DidDemote ? "relegated" : "maintained";
}

void LogSeasonEnd(const LeagueReward& season) {
    const auto& board = season.FinalLeaderboard;
    Stats::Count(StatsAction::leagues_view_end_sequence);
    if (ServiceLocator::Adjust && ServiceLocator::Adjust->LogEventOnce("view_end_of_league_sequence"))
        Stats::Count(StatsAction::view_end_of_league_sequence, {{StatsProp::next_league, season.NewLeague}});
    Stats::Count(StatsAction::leagues_view_end_week_sequence,
                 {{StatsProp::season_id, season.Season},
                  {StatsProp::position, season.Position},
                  {StatsProp::points, board && board->Me ? board->Me->Score : 0},
                  {StatsProp::result, OutcomeOf(season)},
                  {StatsProp::next_league, season.NewLeague}});
    LogSeasonResult(season.NewLeague, season.Position);
}

} // namespace

Task<bool> LeagueRewardsDialog::Display(LeagueReward season, bool openLeagueDialogOnClose) {
    auto rewards = co_await ClaimSeason(season);
    LogSeasonEnd(season);
    const bool isVariant = GetExperimentVariant(ExperimentNames::LeagueUiChanges) > 0;
    const bool isSeen = co_await ShowForAnswer<bool>(isVariant ? "UI/Leagues/LeagueRewardsDialogVariant"
                                                               : "UI/Leagues/LeagueRewardsDialog",
                                                     EndedSeason{std::move(season), std::move(rewards)});
    if (openLeagueDialogOnClose) ShowLeague("end_week_sequence");
    co_return isSeen;
}

void LeagueRewardsDialog::Describe(platform::Description& d) {
    using Dialog = LeagueRewardsDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::Slides, &Dialog::Outcome, &Dialog::NewBadge, &Dialog::LeaderboardContents, &Dialog::PodiumContainer,
           &Dialog::Podium, &Dialog::PlaceLabel, &Dialog::StandingsTitle, &Dialog::NewLeagueLabel,
           &Dialog::RewardClosedChest, &Dialog::RewardOpenedChest, &Dialog::Rewards, &Dialog::TierItems,
           &Dialog::OnContinueClicked, &Dialog::OnTapRewardChest>();
    d.Optional<&Dialog::hasPodium>();
}

void LeagueRewardsDialog::Show() {
    FillIntro();
    FillLadder();
    Slides->SetState(slideNames[0]);
    PlayClip("DailyPuzzleCollect");
}

void LeagueRewardsDialog::Close() {
    answer = true;
    AnswerDialog::Close();
}

void LeagueRewardsDialog::FillIntro() {
    const auto& [season, rewards] = GetSubject<EndedSeason>();
    Outcome->SetState(OutcomeOf(season));
    NewBadge->Render(season.NewLeague);
    NewLeagueLabel->SetText(LeagueName(season.NewLeague));
    for (const auto& label : {PlaceLabel, StandingsTitle})
        label->SetText(Loc::alize("leagues_final_place", {{"place", std::to_string(std::max(season.Position, 1))}}));
    const std::string chest =
        "Art/Leagues/Chest" +
        (season.Reward && !season.Reward->IconPrefab.empty() ? season.Reward->IconPrefab : std::string("Bronze"));
    SafeSetSprite(RewardClosedChest, chest);
    SafeSetSprite(RewardOpenedChest, chest + "_Open");
    ChestOpenedRewardItem::PopulateItemsFromGrants(Rewards, rewards);
}

/// Shows the player's new league between the next higher and lower ones.
void LeagueRewardsDialog::FillLadder() {
    const auto* rules = GameLeagueManager::Service().Rules();
    const int lastTierIndex = rules ? int(rules->Tiers.size()) - 1 : -1;
    const int newTierIndex = rules ? rules->IndexOf(GetSubject<EndedSeason>().Reward.NewLeague) : 0;
    int tierIndex =
        std::min(lastTierIndex, std::max(newTierIndex + int(TierItems.size()) / 2, int(TierItems.size()) - 1));
    for (const auto& item : TierItems) {
        item->node->SetActive(tierIndex >= 0);
        if (tierIndex >= 0) item->Render(rules->Tiers[size_t(tierIndex)].Id, tierIndex, newTierIndex);
        --tierIndex;
    }
}

bool LeagueRewardsDialog::HasContent(Slide which) const {
    const auto& [season, rewards] = GetSubject<EndedSeason>();
    if (which == Slide::Standings) return season.FinalLeaderboard && !season.FinalLeaderboard->Members.empty();
    if (which == Slide::Chest || which == Slide::Rewards) return !rewards.empty();
    return true;
}

void LeagueRewardsDialog::OnContinueClicked() {
    Slide next = Slide(int(slide) + 1);
    while (!HasContent(next)) next = Slide(int(next) + 1);
    WrapErrors(ShowSlide(next));
}

Task<void> LeagueRewardsDialog::ShowSlide(Slide next) {
    const ReentrancyGuard guard(isChangingSlide);
    if (!guard) co_return;
    slide = next;
    if (next == Slide::End) co_return Close();
    if (next == Slide::Rewards) {
        PlayExpression(HapticsExpression::NotificationSuccess);
        PlayClip("CashRegister");
    }
    co_await Slides->SetStateFade(slideNames[size_t(next)], 300ms);
    if (next == Slide::Standings) FillStandings();
}

void LeagueRewardsDialog::FillStandings() {
    const auto& season = GetSubject<EndedSeason>().Reward;
    const auto* rules = GameLeagueManager::Service().Rules();
    const LeagueTier* found = rules ? rules->FindTier(season.CompletedLeague) : nullptr;
    const LeagueTier tier = found ? *found : LeagueTier();
    LeaderboardContents->Init();
    if (hasPodium) WrapErrors(FillPodium(*season.FinalLeaderboard, tier));
    LeaderboardContents->RenderLeaderboard(*season.FinalLeaderboard, tier, hasPodium ? int(Podium.size()) : 0);
    LeaderboardContents->ScrollToMyPosition(true);
}

/// Shows the first places, and refreshes them once the players' profiles are loaded.
Task<void> LeagueRewardsDialog::FillPodium(EventLeaderboard standings, LeagueTier tier) {
    PodiumContainer->SetActive(true);
    std::vector<std::int64_t> players;
    for (const auto& row : CreateLeagueRows(standings, tier)) {
        if (!row->Record || players.size() == Podium.size()) continue;
        Podium[players.size()]->SetData(row, *LeaderboardContents);
        players.push_back(row->Record->PlayerId);
    }
    for (size_t i = 0; i < Podium.size(); ++i) Podium[i]->node->SetActive(i < players.size());
    const size_t filled = players.size();
    co_await ServiceLocator::Social->LoadPlayerProfiles(std::move(players));
    for (size_t i = 0; i < filled; ++i) Podium[i]->Refresh();
}

} // namespace client

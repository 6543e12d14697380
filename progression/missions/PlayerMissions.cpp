#include "progression/missions/PlayerMissions.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/KnownETs.h"
#include "platform/core/ReentrancyGuard.h"
#include "platform/motion/Move.h"
#include "progression/achievements/AchievementsManager.h"
#include "progression/achievements/GoalDestinations.h"
#include "state/Feature.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "state/Rewards.h"
#include "state/Tuning.h"
#include "ui/Features.h"
#include "ui/Loc.h"
#include "ui/Payment.h"
#include "ui/places/HomeCards.h"

namespace client {

using game::KnownETs::FeaturePlayerMissions;

namespace {

/// `shownFlag` is set when the player has seen the missions, and `rewardedFlag` when the reward for completing all of
/// them is granted.
constexpr const char *shownFlag = "shown_pm_dialog", *rewardedFlag = "shown_pm_completed_dialog",
                     *rewardReason = "player_missions";

game::GoalTrack TrackOf(const game::EntityTemplate& mission) {
    return game::TrackOf(*GameState::Player, mission, GameTime::Now());
}

/// Marks the missions as seen, so that the game does not announce them again.
void MarkMissionsSeen() {
    if (game::CheckFlag(*GameState::Player, shownFlag)) return;
    WrapErrors(EnqueueTogether({game::CreateSetFlagCommand(shownFlag, 1),
                                game::CreateMarkGenericNewFeatureDialogSeenCommand(FeaturePlayerMissions)}));
}

platform::DetachedTask<void> ClaimMissionRewards() {
    static bool isClaiming = false;
    const ReentrancyGuard guard(isClaiming);
    const auto missions = guard ? GetPlayerMissions() : game::OpenGoals();
    std::vector<int> reached;
    for (const auto* mission : missions)
        if (TrackOf(*mission).HasReward()) reached.push_back(mission->entity_template_id());
    if (!reached.empty()) co_await ClaimReachedTiers(std::move(reached));
    if (missions.empty() ||
        !std::ranges::all_of(missions, [](auto* mission) { return TrackOf(*mission).IsComplete(); }))
        co_return;
    MarkMissionsSeen(); // the missions are complete, so they must not be announced any more
    co_await EnqueueTogether(
        {game::CreateAddPendingRewardCommand(game::Tuning(*GameState::Player).player_mission_rewards(), rewardReason,
                                             FeaturePlayerMissions),
         game::CreateSetFlagCommand(rewardedFlag, 1)});
    HomeEntries::Get().promptBecameDue();
}

std::vector<TurnProgress> ProgressOfMissions(const TurnSummary&) {
    std::vector<TurnProgress> progressBars;
    for (const auto* mission : GetPlayerMissions())
        if (auto progress = ProgressOfTurn(*mission)) {
            progress->Text = Loc::alize("missions_bar", {{"mission", DescribeGoal(*mission)}});
            // A tap on the progress bar opens the dialog, which also shows the rewards.
            progress->Open = [] { WrapErrors(PlayerMissionsDialog::Display()); };
            progressBars.push_back(std::move(*progress));
        }
    return progressBars;
}

platform::Task<void> ShowMissions(std::string source) {
    MarkMissionsSeen();
    if (co_await PlayerMissionsDialog::Display()) OpenGoalDestination("play_match", source);
}

/// Announces the missions to the player once.
platform::Task<bool> IntroduceMissions(HomeArrival) {
    const game::LivePlayer& player = *GameState::Player;
    if (GetPlayerMissions().empty() || game::CheckFlag(player, shownFlag) ||
        game::HasSeenNewFeatureDialog(player.record, FeaturePlayerMissions))
        co_return false;
    co_await ShowMissions("missions_intro");
    co_return true;
}

} // namespace

game::OpenGoals GetPlayerMissions() {
    const auto& manager = ServiceLocator::Achievements;
    if (!manager || !GameState::Player || game::CheckFlag(*GameState::Player, rewardedFlag)) return {};
    auto missions = manager->GetActiveMissionAchievements();
    std::ranges::stable_sort(missions, {}, [](const auto* mission) {
        return mission->components().achievement().presentation().display_order();
    });
    return missions;
}

bool IsMissionsRewardDue() {
    const auto& pending = GameState::Player->record.pending_rewards();
    return std::ranges::find(pending, rewardReason, &game::PendingReward::pending_reward_reason) != pending.end();
}

void PlayerMissionsUI::Describe(platform::Description& d) {
    d.Bind<&PlayerMissionsUI::achievementUIs>();
    d.Optional<&PlayerMissionsUI::OnClicked>();
}

void PlayerMissionsUI::OnCreated() { HomeEntries::Get().changed.Add(*this, &PlayerMissionsUI::Setup); }

void PlayerMissionsUI::Setup() {
    auto missions = GetPlayerMissions();
    // GetPlayerMissions() is empty once all missions are complete. The view then keeps showing the missions until it
    // closes.
    if (missions.empty()) return;
    if (achievementUIs.size() < missions.size()) // if there are not enough rows, the incomplete missions come first
        std::ranges::stable_partition(missions, [](const auto* mission) { return !TrackOf(*mission).IsComplete(); });
    for (std::size_t i = 0; i < achievementUIs.size(); ++i) {
        achievementUIs[i]->node->SetActive(i < missions.size());
        if (i < missions.size()) achievementUIs[i]->Setup(*missions[i]);
    }
}

void PlayerMissionsUI::OnClicked() { WrapErrors(ShowMissions("missions_card")); }

void PlayerMissionMatchListItem::Describe(platform::Description& d) {
    using Row = PlayerMissionMatchListItem;
    d.Bind<&Row::checkmarksIncomplete, &Row::checkmarksComplete, &Row::nextText, &Row::OnClicked>();
}

void PlayerMissionMatchListItem::OnCreated() {
    HomeEntries::Get().changed.Add(*this, &PlayerMissionMatchListItem::Refresh);
}

void PlayerMissionMatchListItem::Refresh() {
    const auto missions = GetPlayerMissions();
    // Does nothing while the row is hidden, so that the player sees the check marks change.
    if (missions.empty() || !node->IsActiveInTree()) return;
    const int completedCount =
        int(std::ranges::count_if(missions, [](const auto* mission) { return TrackOf(*mission).IsComplete(); }));
    for (int i = 0; i < int(checkmarksComplete.size()); ++i) {
        checkmarksComplete[std::size_t(i)]->node->SetActive(i < completedCount);
        checkmarksIncomplete[std::size_t(i)]->node->SetActive(i >= completedCount && i < int(missions.size()));
    }
    const auto next =
        std::ranges::find_if(missions, [](const auto* mission) { return !TrackOf(*mission).IsComplete(); });
    nextText->SetText(next == missions.end() ? "" : DescribeGoal(**next));
    const int previousCount = std::exchange(shownDoneCount, completedCount).value_or(completedCount);
    if (completedCount > previousCount && completedCount <= int(checkmarksComplete.size()))
        WrapErrors(AnimateLastCheckmark(checkmarksComplete[std::size_t(completedCount) - 1]));
}

platform::Task<void> PlayerMissionMatchListItem::AnimateLastCheckmark(platform::Ref<platform::Image> mark) {
    using platform::Ease, platform::Seconds;
    co_await ScaleTo(*mark->node, 1.4f, {Seconds(.25), Ease::OutCubic});
    co_await ScaleTo(*mark->node, 1, {Seconds(.75), Ease::InCubic});
}

void PlayerMissionMatchListItem::OnClicked() { WrapErrors(ShowMissions("missions_row")); }

platform::Task<bool> PlayerMissionsDialog::Display() {
    return ShowForAnswer<bool>("UI/PlayerMissions/PlayerMissionsDialog");
}

void PlayerMissionsDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&PlayerMissionsDialog::OnPlayNowClicked>();
}

void RegisterMissions(Features& features) {
    features.Widget<PlayerMissionsUI>();
    features.Layout<PlayerMissionsDialog>("UI/PlayerMissions/PlayerMissionsDialog");
    HomeEntries& home = HomeEntries::Get();
    home.AddEntry<PlayerMissionsUI>(HomeCard::Missions, "UI/PlayerMissions/PlayerMissionsCarouselItem",
                                    [] { return !GetPlayerMissions().empty(); });
    HomeCards::Get().SetRank(HomeCard::Missions, [] {
        double maxRank = HomeCards::DefaultRank;
        for (const auto* mission : GetPlayerMissions())
            if (const auto track = TrackOf(*mission); !track.IsComplete())
                maxRank = std::max(maxRank, HomeCards::RankByProgress(track.Points, track.CurrentTierPoints()));
        return maxRank;
    });
    home.AddEntry<PlayerMissionMatchListItem>(MatchListRow::Missions, "UI/PlayerMissions/PlayerMissionMatchListItem",
                                              [] { return !GetPlayerMissions().empty(); });
    home.AddDestination(FeaturePlayerMissions, [](const std::string& source) { WrapErrors(ShowMissions(source)); });
    home.AddPrompt(HomePrompt::Missions, &IntroduceMissions);
    home.changed.Add(home, [] { WrapErrors(ClaimMissionRewards()); });
    TurnProgressBars::AddSeveral(TurnProgressBars::Missions, &ProgressOfMissions);
}

} // namespace client

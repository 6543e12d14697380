#include "progression/achievements_page/AchievementNotices.h"

#include "app/ExperimentNames.h"
#include "app/GameState.h"
#include "app/SoundManager.h"
#include "app/TimeManager.h"
#include "match/rules/MatchHooks.h"
#include "platform/core/ReentrancyGuard.h"
#include "progression/achievements/AchievementsManager.h"
#include "progression/achievements/FlyUpAchievementRewards.h"
#include "progression/achievements/GoalStates.h"
#include "state/ET.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/dialogs/HowToPlayDialog.h"
#include "ui/Features.h"
#include "ui/places/HomeEntries.h"
#include "ui/places/Pace.h"
#include "ui/SafeSetExtensions.h"
#include "ui/UIManager.h"

namespace client {

using platform::Seconds;
using platform::Task;

namespace {

constexpr const char *tutorialSeenFlag = "has_seen_achievements_tutorial",
                     *featureSeenFlag = "has_seen_achievements_new_feature";

constexpr const char *plainNoticeLayout = "UI/Widgets/AchievementsNotification",
                     *newNoticeLayout = "UI/Widgets/AchievementsNotificationNew";

bool IsFlagSet(const char* flag) { return game::CheckFlag(*GameState::Player, flag); }

} // namespace

bool ShouldExplainAchievements() { return !IsFlagSet(tutorialSeenFlag); }

Task<void> ExplainAchievements() {
    if (!IsFlagSet(tutorialSeenFlag)) Stats::Count(StatsAction::achievements_complete_tutorial);
    WrapErrors(EnqueueTogether(
        {game::CreateSetFlagCommand(tutorialSeenFlag, 1), game::CreateSetFlagCommand(featureSeenFlag, 1)}));
    co_await HowToPlayDialog::Display("UI/Dialogs/Achievements/AchievementsTutorialDialog");
}

// --- Reached achievements

game::OpenGoals GetAchievementNotifications() {
    game::OpenGoals reached;
    const auto& manager = ServiceLocator::Achievements;
    if (!manager || !manager->IsReady()) return reached;
    std::ranges::copy_if(game::GetOpenGoals(*GameState::Player), std::back_inserter(reached), [](const auto* goal) {
        const auto* state = game::FindGoalState(*GameState::Player, goal->entity_template_id());
        return goal->components().achievement().show_notification() && state &&
               state->notif_tier_index() < state->next_claimable_tier_index() &&
               game::TrackOf(*GameState::Player, *goal, GameTime::Now()).HasReward();
    });
    return reached;
}

void AchievementsNotification::Describe(platform::Description& d) {
    using Notice = AchievementsNotification;
    d.Bind<&Notice::notifContainer, &Notice::notifNameText, &Notice::notifDescext, &Notice::notifOffsetY>();
    d.Optional<&Notice::notifIcon, &Notice::tierBanners, &Notice::notifStartY, &Notice::notifAnimDuration,
               &Notice::notifStayDuration>();
}

Task<bool> AchievementsNotification::Display(int maxNotices, std::set<int> excludedGoals) {
    const auto findReached = [&excludedGoals] {
        auto reached = GetAchievementNotifications();
        std::erase_if(reached, [&](const auto* goal) { return excludedGoals.contains(goal->entity_template_id()); });
        return reached;
    };
    static bool isShown = false;
    const ReentrancyGuard guard(isShown);
    if (!guard || !ServiceLocator::UI || !ServiceLocator::UI->IsReady()) co_return false;
    if (GetExperimentVariant(ExperimentNames::FtueDetails) == 1 && !IsFlagSet(tutorialSeenFlag)) co_return false;
    auto reached = findReached();
    if (reached.empty()) co_return false;
    const bool usesNewLayout = GetExperimentVariant(ExperimentNames::AchievementsUxChange) == 1;
    platform::Node* noticeNode =
        ServiceLocator::UI->AddRawToDialogCanvas(usesNewLayout ? newNoticeLayout : plainNoticeLayout);
    const platform::Ref<AchievementsNotification> notice =
        noticeNode ? noticeNode->Get<AchievementsNotification>() : nullptr;
    for (; notice && !reached.empty() && maxNotices-- > 0; reached = findReached())
        co_await notice->Show(reached.front()->entity_template_id());
    if (notice) Destroy(notice->node);
    co_return true;
}

Task<void> AchievementsNotification::Show(int etid) {
    const game::EntityTemplate& goal = *ET::Get(etid);
    const auto track = game::TrackOf(*GameState::Player, goal, GameTime::Now());
    co_await Enqueue(game::CreateAchievementNotificationSeenCommand(etid));
    Stats::Count(StatsAction::achievements_communication, {{StatsProp::entity_template_name, ET::GetName(goal)},
                                                           {StatsProp::achievement_milestone, track.ReachedTiers - 1},
                                                           {StatsProp::type, game::GoalCategory(goal)}});
    const auto& presentation = goal.components().achievement().presentation();
    notifNameText->SetText(Loc::alize(presentation.name()));
    notifDescext->SetText(DescribeGoal(goal, std::max(track.ReachedTiers - 1, 0)));
    SafeSetActive(notifIcon, presentation.has_icon());
    if (presentation.has_icon()) SetIcon(notifIcon, presentation.icon());
    SafeSetActive(tierBanners, false);
    if (!tierBanners.empty())
        SafeSetActive(tierBanners[std::min(std::size_t(track.ClaimedTiers), tierBanners.size() - 1)], true);
    PlayClip("AchievementNotification");

    const platform::Timing slideTiming{Seconds(notifAnimDuration), platform::Ease::OutCubic};
    platform::Node& banner = *notifContainer->node;
    notifContainer->opacity = 0;
    banner.SetAnchoredPosition({banner.AnchoredPosition().x, notifStartY});
    FadeTo(*notifContainer, 1, slideTiming);
    co_await MoveYTo(banner, notifStartY + notifOffsetY, slideTiming);
    co_await platform::Wait(std::chrono::milliseconds(int(notifStayDuration * 1000)));
    FadeTo(*notifContainer, 0, slideTiming);
    co_await MoveYTo(banner, notifStartY, slideTiming);
}

// --- Prompts on the home screen, once each

namespace {

/// Shows an announcement. Its button opens the achievements page.
Task<void> ShowAnnouncement(std::string layout) {
    if (co_await HowToPlayDialog::Display(std::move(layout))) HomeEntries::Get().tabRequested("ACHIEVEMENTS", "popup");
}

/// Sets `flag` to record that the player has seen an announcement. Returns false if the flag was already set, or if
/// achievements are not ready yet.
bool TryMarkShown(const char* flag) {
    const auto& manager = ServiceLocator::Achievements;
    if (!manager || !manager->IsReady() || IsFlagSet(flag)) return false;
    WrapErrors(Enqueue(game::CreateSetFlagCommand(flag, 1)));
    return true;
}

Task<bool> ShowNewMilestonesIfNeeded(HomeArrival) {
    constexpr int manyTiers = 5;
    if (!TryMarkShown("ach_milestone_prompt")) co_return false;
    const auto goals = ServiceLocator::Achievements->GetActiveNormalAchievements();
    const bool hasNewMilestones = std::ranges::any_of(goals, [](const auto* goal) {
        return game::TrackOf(*GameState::Player, *goal, GameTime::Now()).ClaimedTiers == manyTiers;
    });
    if (hasNewMilestones) co_await ShowAnnouncement("UI/Dialogs/NewMilestonesDialog");
    co_return hasNewMilestones;
}

/// Shows the rewards that were granted automatically. If there are none, notifies the player of reached achievements.
Task<bool> ShowNews(HomeArrival) {
    auto rewards =
        ServiceLocator::Achievements ? ServiceLocator::Achievements->TakeUnshownRewards() : std::vector<game::Grant>();
    if (rewards.empty()) co_return MayOpenPrompt(PromptKind::News) && co_await AchievementsNotification::Display();
    co_await FlyUpAchievementRewards::Play(std::move(rewards), false, Loc::alize("goal_paid_later"));
    co_return true;
}

/// Announces achievements to players who installed the game before it had achievements. Other prompts may delay this
/// one by more than a week. So players who have already reached a tier are not told, since they know achievements.
Task<bool> ShowNewAchievementsIfNeeded(HomeArrival) {
    if (!TryMarkShown("achievements_new_prompt")) co_return false;
    const auto goals = ServiceLocator::Achievements->GetActiveNormalAchievements();
    const bool hasReachedTier = std::ranges::any_of(goals, [](const auto* goal) {
        return game::TrackOf(*GameState::Player, *goal, GameTime::Now()).ReachedTiers > 0;
    });
    const bool isOldPlayer =
        GameTime::Now() - game::ToTime(GameState::Player->record.install_date()) >= std::chrono::days(7);
    if (hasReachedTier || !isOldPlayer) co_return false;
    co_await ShowAnnouncement("UI/Dialogs/NewAchievementsDialog");
    co_return true;
}

} // namespace

void RegisterAchievementNotices(Features& features) {
    for (const char* layout : {plainNoticeLayout, newNoticeLayout}) features.Layout<AchievementsNotification>(layout);
    for (const char* layout : {"UI/Dialogs/Achievements/AchievementsTutorialDialog", "UI/Dialogs/NewAchievementsDialog",
                               "UI/Dialogs/NewMilestonesDialog"})
        features.Layout<HowToPlayDialog>(layout);
    HomeEntries& home = HomeEntries::Get();
    home.AddPrompt(HomePrompt::Milestones, &ShowNewMilestonesIfNeeded);
    home.AddPrompt(HomePrompt::Achievements, &ShowNewAchievementsIfNeeded);
    home.AddPrompt(HomePrompt::AchievementNews, &ShowNews);
    // After a turn or a match, the player is notified only of achievements reached since the last visit to the home
    // screen. Earlier ones are shown on the home screen.
    const auto reachedBefore = std::make_shared<std::set<int>>();
    home.returnedHome.Add(home, [reachedBefore] {
        reachedBefore->clear();
        for (const auto* goal : GetAchievementNotifications()) reachedBefore->insert(goal->entity_template_id());
    });
    // Shows only one notification, since the next turn may begin immediately.
    MatchHooks::TurnShown.Add(
        home, [reachedBefore](auto&) { WrapErrors(AchievementsNotification::Display(1, *reachedBefore)); });
    MatchHooks::ResultShown.Add(
        home, [reachedBefore](auto&) { WrapErrors(AchievementsNotification::Display(2, *reachedBefore)); });
}

} // namespace client

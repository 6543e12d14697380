#include "progression/achievements/AchievementUI.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "progression/achievements/GoalDestinations.h"
#include "progression/achievements/Goals.h"
#include "progression/achievements/GoalStates.h"
#include "state/ET.h"
#include "ui/SafeSetExtensions.h"

namespace client {

void AchievementUI::Describe(platform::Description& d) {
    using Row = AchievementUI;
    d.Bind<&Row::rowState, &Row::nameText, &Row::descriptionText>();
    d.Optional<&Row::iconImage, &Row::goalBar, &Row::tierText, &Row::rewardItems, &Row::tierBanners, &Row::Claim,
               &Row::newBanner, &Row::actionButton, &Row::actionButtonText, &Row::OnActionButtonClicked, &Row::source,
               &Row::tierProgress, &Row::tierDots>();
}

void AchievementUI::Setup(const game::EntityTemplate& achievement) {
    etid = achievement.entity_template_id();
    const auto& presentation = achievement.components().achievement().presentation();
    SafeSetActive(iconImage, presentation.has_icon());
    if (presentation.has_icon()) SetIcon(iconImage, presentation.icon());
    nameText->SetText(Loc::alize(presentation.name()));
    Refresh();
}

void AchievementUI::Refresh() {
    const auto* achievement = etid ? ET::Get(etid) : nullptr;
    if (!achievement) return;
    const auto track = game::TrackOf(*GameState::Player, *achievement, GameTime::Now());
    descriptionText->SetText(DescribeGoal(*achievement));
    // An unclaimed reward is shown with the full points of its tier. The player's own points may be lower by now, since
    // a streak that ends resets them.
    ShowPoints(track.HasReward() ? track.CurrentTierPoints() : track.Points);
    ShowRewards(*achievement, track.CurrentTier());
    rowState->SetState(track.IsComplete() ? "complete" : track.HasReward() ? "claim" : "normal");
    SafeSetText(tierText,
                track.TierPoints.size() > 1 ? fmt::format("{}/{}", track.ReachedTiers, track.TierPoints.size()) : "");
    SafeSetActive(tierBanners, false);
    if (!tierBanners.empty())
        SafeSetActive(tierBanners[std::min(std::size_t(track.ClaimedTiers), tierBanners.size() - 1)], true);
    const auto& presentation = achievement->components().achievement().presentation();
    if (tierProgress) {
        tierProgress->SetActive(presentation.display_completed_tiers());
        SafeSetActive(goalBar, !presentation.display_completed_tiers());
    }
    for (std::size_t i = 0; i < tierDots.size(); ++i) {
        tierDots[i]->node->SetActive(i < track.TierPoints.size());
        tierDots[i]->Toggle(int(i) < track.ReachedTiers);
    }
    SafeSetActive(newBanner, game::IsNewGoal(*GameState::Player, *achievement, GameTime::Now()));

    if (Claim && track.HasReward() && !track.IsComplete())
        Claim->Offer(customClaim ? customClaim : [goal = etid] { return ClaimNextTier(goal); }, celebrate);
    else if (Claim)
        Claim->ClearOffer();
    const bool canOpenDestination =
        !track.IsComplete() && !track.HasReward() && IsGoalDestinationAvailable(presentation.click_action());
    SafeSetActive(actionButton, canOpenDestination);
    if (!canOpenDestination) return;
    // Also sets the default text, since a reused row still shows the text of another achievement.
    SafeSetText(actionButtonText, presentation.has_click_action_display()
                                      ? Loc::alize(presentation.click_action_display())
                                      : Loc::alize("goal_go"));
}

void AchievementUI::ShowPoints(int points) {
    const auto* achievement = etid ? ET::Get(etid) : nullptr;
    if (!goalBar || !achievement) return;
    const int goal = game::TrackOf(*GameState::Player, *achievement, GameTime::Now()).CurrentTierPoints();
    goalBar->Setup(std::min(points, goal), goal);
}

void AchievementUI::ShowRewards(const game::EntityTemplate& achievement, int tier) {
    const auto* goal = game::TierGoalOf(*GameState::Player, achievement, tier, GameTime::Now());
    ShopBundleSingleItem::PopulateShopBundleItemsFromGrants(
        rewardItems, goal ? goal->rewards() : google::protobuf::RepeatedPtrField<game::Grant>());
}

void AchievementUI::OnActionButtonClicked() {
    const auto* achievement = etid ? ET::Get(etid) : nullptr;
    if (!achievement) return;
    const std::string& destination = achievement->components().achievement().presentation().click_action();
    if (onDestinationOpened) onDestinationOpened(destination);
    OpenGoalDestination(destination, source);
}

} // namespace client

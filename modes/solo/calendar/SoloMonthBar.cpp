#include "modes/solo/calendar/SoloMonthBar.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/TimeManager.h"
#include "content/ContentDates.h"
#include "modes/solo/rules/SoloMonth.h"
#include "ui/SafeSetExtensions.h"

namespace client {

void SoloMonthBar::Describe(platform::Description& d) {
    d.Bind<&SoloMonthBar::rewardsMilestones, &SoloMonthBar::progressSlider, &SoloMonthBar::progressSliderFull,
           &SoloMonthBar::rewardsProgressLabel>();
}

void SoloMonthBar::Render() {
    if (!GameState::Player) return;
    const int stars = game::SoloStarsOfMonth(*GameState::Player, GameTime::Now());
    const auto chests =
        game::SoloChests(*GameState::Player, game::FromDateTime(GameTime::NowLocal(), game::DateType_Local));
    SafeSetText(rewardsProgressLabel, std::to_string(stars));

    // The chests have fixed positions on the bar. Between two chests, the bar's length is interpolated from the number
    // of stars.
    float position = 0, lastPosition = 0;
    int lastStars = 0;
    for (size_t i = 0; i < std::min(chests.size(), rewardsMilestones.size()); ++i) {
        const auto& chest = chests[i];
        const auto& milestone = rewardsMilestones[i];
        SafeSetText(milestone.tierLabel, std::to_string(chest.starsNeeded));
        milestone.milestoneState->SetState(!chest.IsReached(stars) ? "wait" : chest.isClaimed ? "done" : "claim");
        const float share = float(stars - lastStars) / float(std::max(1, chest.starsNeeded - lastStars));
        if (stars >= lastStars) position = lastPosition + (milestone.sliderValue - lastPosition) * std::min(share, 1.f);
        lastPosition = milestone.sliderValue;
        lastStars = chest.starsNeeded;
    }
    progressSlider->SetSize({progressSliderFull->Size().x * position, progressSlider->Size().y});
}

std::vector<int> SoloMonthBar::ClaimableChests() const {
    std::vector<int> chests;
    for (size_t i = 0; i < rewardsMilestones.size(); ++i)
        if (rewardsMilestones[i].milestoneState->State() == "claim") chests.push_back(int(i) + 1);
    return chests;
}

void SoloMonthBar::RefreshBouncers() {
    for (const auto& milestone : rewardsMilestones)
        if (milestone.bouncer) milestone.bouncer->Stop();
    for (const int chest : ClaimableChests()) {
        if (const auto& bouncer = rewardsMilestones[chest - 1].bouncer) bouncer->Play();
        Stats::Count(StatsAction::solo_meta_reward_bounce, {{StatsProp::reward_tier, chest}});
    }
}

} // namespace client

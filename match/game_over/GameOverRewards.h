#pragma once

#include "match/records/MatchResult.h"
#include "platform/draw/Text.h"
#include "platform/scene/Arrangers.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// Shows the coins, crowns, gems and league points that the player gets for a match.
class GameOverRewards : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Fills in the rewards. Returns whether there is anything to show: a reward, or the countdown after the daily coin
    /// limit.
    bool Show(const MatchResult& result);
    /// Animates the rewards one after the other, each with its sound.
    void AnimateRewards();
    /// Returns where the league points are shown, in world coordinates. The animation that moves them to the league's
    /// list starts there.
    platform::Vec3 LeaguesPosition() const { return leaguesReward->WorldPosition(); }
    /// Whether the match brought crowns, and the chest is full now.
    bool HasFullChest() const { return isChestFull; }
    platform::Task<void> OpenChest();

private:
    void ArrangeTiles(int count);
    void RenderChest();
    void RenderLeagueBooster();
    void OnLeagueBoosterUpsellClicked() { WrapErrors(HandleLeagueBoosterUpsell()); }
    /// Offers a league booster, which also raises the points of this match.
    platform::Task<void> HandleLeagueBoosterUpsell();

    int leaguePointsRewarded = 0, unboostedPoints = 0;
    bool isFirstView = false, isChestFull = false;
    platform::Ref<platform::Grid> rewardGrid;
    platform::Ref<platform::Node> leagueBoosterUpsell, leagueCaption; // only one of the two is shown
    platform::Ref<platform::Node> coinsReward, coinsActiveState, coinsCooldownState, crownsReward, gemsReward,
        leaguesReward, leagueBoosterIcon;
    platform::Ref<platform::Text> coinsRewardText, crownsRewardText, gemsRewardText, leaguesRewardText,
        leagueBoostPercentText, chestText;
    platform::Ref<TimeLeftLabel> coinsCooldownTimerText; // time until coins can be won again
    platform::Ref<platform::Node> coinsCooldownReadyText;
};

} // namespace client

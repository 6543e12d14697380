#pragma once

#include "match/records/MatchResult.h"
#include "platform/draw/Text.h"
#include "platform/scene/Arrangers.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// Coins, crowns, gems and points that a match brings.
class GameOverRewards : public platform::Component {
public:
    static void Describe(platform::Description& d);

    /// Whether there is anything to show.
    bool Show(const MatchResult& result);
    /// One after the other, each with its sound.
    void Present();
    /// Where the points for the league are.
    platform::Vec3 LeaguesPosition() const { return leaguesReward->WorldPosition(); }
    /// The match brought crowns, and there are enough for the chest now.
    bool HasFullChest() const { return isChestFull; }
    platform::Task<void> OpenChest();

private:
    void SpreadOut(int count);
    void RenderChest();
    void RenderLeagueBooster();
    void OnLeagueBoosterUpsellClicked() { WrapErrors(HandleLeagueBoosterUpsell()); }
    /// A booster bought now counts for this match as well.
    platform::Task<void> HandleLeagueBoosterUpsell();

    int leaguePointsRewarded = 0, unboostedPoints = 0;
    bool isFirstView = false, isChestFull = false;
    platform::Ref<platform::Grid> tiles;
    platform::Ref<platform::Node> leagueBoosterUpsell, leagueCaption; // one in the place of the other
    platform::Ref<platform::Node> coinsReward, coinsActiveState, coinsCooldownState, crownsReward, gemsReward,
        leaguesReward, leagueBoosterIcon;
    platform::Ref<platform::Text> coinsRewardText, crownsRewardText, gemsRewardText, leaguesRewardText,
        leagueBoostPercentText, chestText;
    platform::Ref<TimeLeftLabel> coinsCooldownTimerText; // to the day on which coins can be won again
    platform::Ref<platform::Node> coinsCooldownReadyText;
};

} // namespace client

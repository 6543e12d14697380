#pragma once

#include "platform/draw/Text.h"
#include "ui/widgets/RewardedVideoButtonToggle.h"

namespace client {

/// Offers coins for a video while the player waits for the opponent. For some players, the number of videos per turn
/// and per day is limited.
class EndTurnVideo : public platform::Component {
public:
    void ApplyEOTRVLimits();
    platform::Task<bool> AwaitCompleteIfShowing();

    static void Describe(platform::Description& d);

private:
    void OnW2EClicked();
    void OnW2ELimitClicked();
    platform::DetachedTask<void> BeginW2E();

    bool crownReward = false; // whether the reward for the video includes a crown
    platform::Ref<RewardedVideoButtonToggle> activeButton;
    platform::Ref<platform::Node> limitedButton;
    platform::Ref<platform::Text> CoinsRewardAmount;
    bool isShowing = false;
};

/// Returns the coins for a video: `coins` times a factor from 1 to 3. The factor grows with `boostLevel`, which is
/// higher if the loaded video earns more.
int BoostedVideoCoins(int coins, int boostLevel);
struct VideoLimits {
    bool HasPaid = false; // whether the player has ever spent money
    /// New players have limits until `TenureDays` days after the installation. Players who have ever spent money always
    /// have limits. If `FrequencyVariant` is above 0, all players have limits.
    int DaysSinceInstall = 0, TenureDays = 0;
    int WatchedThisTurn = 0, WatchedToday = 0, MaxPerTurn = 0, MaxPerDay = 0;
    int FrequencyVariant = 0; // variant of the experiment with other daily limits

    bool CanBeLimited() const;
    bool IsTurnLimited() const { return CanBeLimited() && WatchedThisTurn >= MaxPerTurn; }
    int MaxToday() const;
    bool IsDayLimited() const { return CanBeLimited() && WatchedToday >= MaxToday(); }
};

} // namespace client

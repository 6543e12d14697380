#pragma once

#include "platform/draw/Text.h"
#include "ui/widgets/RewardedVideoButtonToggle.h"

namespace client {

/// Coins for a video while the player waits: so many after each turn, and so many a day.
class EndTurnVideo : public platform::Component {
public:
    /// Whether it is offered at all now.
    void ApplyEOTRVLimits();
    platform::Task<bool> AwaitCompleteIfShowing();

    static void Describe(platform::Description& d);

private:
    void OnW2EClicked();
    void OnW2ELimitClicked();
    platform::Errand<void> BeginW2E();

    bool crownReward = false; // it brings a crown as well
    platform::Ref<RewardedVideoButtonToggle> activeButton;
    platform::Ref<platform::Node> limitedButton;
    platform::Ref<platform::Text> CoinsRewardAmount;
    bool isShowing = false;
};

/// Before and after the boost that better paid ads bring.
int BoostedVideoCoins(int coins, int boostLevel);
struct VideoLimits {
    bool HasPaid = false; // who has is always limited
    int DaysSinceInstall = 0, TenureDays = 0;
    int WatchedThisTurn = 0, WatchedToday = 0, MostATurn = 0, MostADay = 0;
    int FrequencyVariant = 0; // of an experiment with limits of its own

    bool CanBeLimited() const;
    bool IsTurnLimited() const { return CanBeLimited() && WatchedThisTurn >= MostATurn; }
    int MostToday() const;
    bool IsDayLimited() const { return CanBeLimited() && WatchedToday >= MostToday(); }
};

} // namespace client

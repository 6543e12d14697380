#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/Payment.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// A streak that the player loses unless the player pays for keeping it. Each feature has its own rules and prices.
struct StreakOffer {
    int streak = 0;
    std::string header, body;
    int coins = 0;
    bool allowsVideo = false;     // offers a rewarded video instead of the price in coins, if a video is available
    bool backKeyDeclines = false; // if true, the back key declines the offer; otherwise it only closes the dialog
    std::string reason;           // reported to analytics when a video is watched
    std::string rewardedCurrency = {};
    int rewardedAmount = -1;
    /// Returns the commands that keep the streak. `coins` is the price that the player has paid; 0 for a video. If this
    /// function is not set, the caller has to keep the streak.
    std::function<std::vector<game::PlayerCommand>(int coins)> createKeepCommands = {};
};

/// `Closed` means that the player closed the dialog without declining, so the offer may be shown again.
enum class StreakAnswer { Closed, Declined, PaidCoins, WatchedVideo };
inline bool IsStreakKept(StreakAnswer answer) { return answer >= StreakAnswer::PaidCoins; }

/// Offers to keep a streak, for coins or a video. Stays open while the player is in the shop, and after a failed video.
class KeepStreakDialog : public AnswerDialog<StreakAnswer> {
public:
    static platform::Task<StreakAnswer> Display(StreakOffer offer);
    static void Describe(platform::Description& d);
    void OnEscapePressed() override { GetSubject<StreakOffer>().backKeyDeclines ? OnReject() : Close(); }

private:
    void Show() override;
    void OnAcceptCoins() { WrapErrors(PayCoins()); }
    void OnAcceptW2E() { WrapErrors(WatchVideo()); }
    void OnReject();
    platform::Task<void> PayCoins();
    platform::Task<void> WatchVideo();

    platform::Ref<platform::Text> KeepStreakLabel, StreakAmountLabel, StreakNumber, CoinCosts;
    platform::Ref<StateSwitch> ButtonSwitch;
    bool isAccepting = false;
};

} // namespace client

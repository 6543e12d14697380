#pragma once

#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/Payment.h"
#include "ui/widgets/StateSwitch.h"

namespace client {

/// A streak that is lost unless the player pays. Each feature has its own rules and prices.
struct StreakOffer {
    int streak = 0;
    std::string header, body;
    int coins = 0;
    bool allowsVideo = false;   // takes the place of the coins while there is one to watch
    bool isBackRefusal = false; // else the back key puts it off, as the cross does
    std::string reason;         // of the video, for analytics
    std::string rewardedCurrency = {};
    int rewardedAmount = -1;
    /// What keeps the streak for that many coins, none after a video. Whoever leaves this out does it himself.
    std::function<std::vector<game::PlayerCommand>(int coins)> keep = {};
};

/// Left: the player closed the dialog without saying no. The offer may come again.
enum class StreakAnswer { Left, Declined, PaidCoins, WatchedVideo };
inline bool IsKept(StreakAnswer answer) { return answer >= StreakAnswer::PaidCoins; }

/// Offers to keep a streak, for coins or a video. Stays open while the player is at the shop, or a video failed.
class KeepStreakDialog : public AnswerDialog<StreakAnswer> {
public:
    static platform::Task<StreakAnswer> Display(StreakOffer offer);
    static void Describe(platform::Description& d);
    void OnEscapePressed() override { About<StreakOffer>().isBackRefusal ? OnReject() : Close(); }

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

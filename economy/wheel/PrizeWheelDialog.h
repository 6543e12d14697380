#pragma once

#include "economy/store/PriceLabel.h"
#include "economy/wheel/PrizeWheel.h"
#include "economy/wheel/WheelSpins.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/CurrencyButton.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// One spin, for a video.
struct VideoWheel {
    std::vector<game::PlayerCommand> Marks = {}; // what the spin changes besides
};
/// One spin a day.
struct DailyWheel {};
/// Spins that the player has; with a product also such that he can buy.
struct OwnedWheel {
    int ProductEtid = 0;
};
/// The first spin of a visit is free. Its prize waits, also when he leaves, until he pays for it or spins again.
struct InfiniteWheel {
    bool HasJackpot = false; // newcomers win the best prizes first
    /// For a wheel with free spins of its own, such as an event's: how many are left, and what uses one.
    std::function<int()> FreeSpins = {};
    std::function<std::vector<game::PlayerCommand>()> UseFreeSpin = {};
    /// What its next spin wins for certain, if the wheel has that. Otherwise each tenth of a visit wins 50 gems.
    std::function<game::WheelPrize(bool isFree)> CertainPrize = {};
    game::GrantContextType Reason = game::GrantContextType::Roulette;
    std::string Source = "prize_wheel";
};
using WheelOffer = std::variant<VideoWheel, DailyWheel, OwnedWheel, InfiniteWheel>;

/// A wheel, and what one can do at it. Whatever a spin wins is the player's before the wheel turns; only the prize of
/// an infinite wheel waits for its price.
class PrizeWheelDialog : public AnswerDialog<bool> {
public:
    /// Ends when it is closed: whether he has paid for a spin or a prize. With a warning it asks before it is left.
    static platform::Task<bool> Display(int wheelEtid, WheelOffer offer, bool shouldShowAbandonWarning = false);
    /// Opens the wheel in one of its looks.
    static platform::Task<bool> DisplayAs(std::string layout, int wheelEtid, WheelOffer offer,
                                          bool shouldShowAbandonWarning = false);
    /// The spins that he has and has not used, wheel after wheel. Whether there was one.
    static platform::Task<bool> DisplayOwned();
    /// The wheel that fits him, his experiments and the videos that there are.
    static platform::Task<bool> DisplayForHighCpm();
    /// Whether today's free spin is still there.
    static bool IsDailySpinReady();
    /// In its season a wheel looks different.
    static std::string GetAssetName(platform::Time now);

    static void Describe(platform::Description& d);
    void Close() override;
    void OnEscapePressed() override;

private:
    void Show() override;
    void Setup();
    void ShowWaiting(const game::Grant& prize);
    /// For a moment, so that no tap too many leaves behind what was won.
    void HoldCloseButton();
    std::string StateNow() const;
    /// What an infinite wheel has won.
    std::optional<game::Grant> Waiting() const;
    /// Of an infinite wheel.
    bool HasFreeSpin() const;
    bool CanSpin(WheelPayment payment) const;
    void OnSpinClicked() { WrapErrors(BeginSpin(WheelPayment::Free)); }
    void OnRvSpinClicked() { WrapErrors(BeginSpin(WheelPayment::Video)); }
    void OnCoinSpinClicked() { WrapErrors(BeginSpin(WheelPayment::Coins)); }
    void OnRvClaimClicked() { WrapErrors(BeginClaim(WheelPayment::Video)); }
    void OnCoinClaimClicked() { WrapErrors(BeginClaim(WheelPayment::Coins)); }
    void OnBuyClicked() { WrapErrors(BeginPurchase()); }
    platform::Task<void> BeginSpin(WheelPayment payment);
    platform::Task<void> BeginClaim(WheelPayment payment);
    platform::Task<void> BeginPurchase();
    platform::Task<void> AutoSpin();
    /// Draws, pays and gives. None when nothing was paid.
    platform::Errand<std::optional<WheelSpin>> Spin(WheelPayment payment);
    /// The same for the infinite wheel, but for the prize: that waits until he takes it.
    platform::Errand<std::optional<WheelSpin>> SpinInfinite(WheelPayment payment);
    platform::Task<void> ShowPrize(game::Grant prize);
    platform::Task<void> AskAndClose();
    void End();
    /// What newcomers win at the infinite wheel; nothing for others.
    std::optional<game::WheelPrize> NextJackpot() const;

    int WheelEtid() const;
    template <class Kind> const Kind* As() const;

    platform::Ref<PrizeWheel> prizeWheel;
    platform::Ref<StateSwitch> spinStateSwitch;
    platform::Ref<PriceLabel> iapPriceLabel;
    platform::Ref<TimeLeftLabel> timerLabel;
    platform::Ref<platform::Text> spinsLeftLabel, collectingLabel, prizeLabel;
    platform::Ref<platform::Node> prizeIcon, closeButton;
    std::vector<platform::Ref<platform::Node>> rvButtons, coinButtons;
    platform::Ref<platform::Node> againFree, againPaid;
    std::vector<platform::Ref<CurrencyButton>> prices;
    int spins = 0;
    platform::Tween untilClose;
    bool isBusy = false, sawReminder = false;
};

} // namespace client

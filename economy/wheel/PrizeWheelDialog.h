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
    std::vector<game::PlayerCommand> ExtraCommands = {}; // commands to run together with the spin
};
/// One spin a day.
struct DailyWheel {};
/// Spins that the player owns. With a product the player can also buy some.
struct OwnedWheel {
    int ProductEtid = 0;
};
/// The first spin of a visit is free. The prize is kept, even after closing, until the player pays for it or spins
/// again.
struct InfiniteWheel {
    bool HasJackpot = false; // newcomers win the best prizes first
    /// For a wheel with its own free spins, such as an event's: returns how many are left. `UseFreeSpin` spends one.
    std::function<int()> FreeSpins = {};
    std::function<std::vector<game::PlayerCommand>()> UseFreeSpin = {};
    /// Returns the fixed prize of the next spin. Without this function, every tenth spin of a visit wins 50 gems.
    std::function<game::WheelPrize(bool isFree)> ForcedPrize = {};
    game::GrantContextType Reason = game::GrantContextType::Roulette;
    std::string Source = "prize_wheel";
};
using WheelOffer = std::variant<VideoWheel, DailyWheel, OwnedWheel, InfiniteWheel>;

/// A prize wheel with the buttons of its offer. Prizes are granted before the wheel turns; only those of an infinite
/// wheel are paid for afterwards.
class PrizeWheelDialog : public AnswerDialog<bool> {
public:
    /// Returns whether the player has paid for a spin or a prize, once the dialog is closed. With
    /// `shouldShowAbandonWarning`, a player who closes it without paying has to confirm that.
    static platform::Task<bool> Display(int wheelEtid, WheelOffer offer, bool shouldShowAbandonWarning = false);
    /// Opens the wheel with a given layout.
    static platform::Task<bool> DisplayAs(std::string layout, int wheelEtid, WheelOffer offer,
                                          bool shouldShowAbandonWarning = false);
    /// Opens each wheel with unused spins, one after the other. Returns whether there was one.
    static platform::Task<bool> DisplayOwned();
    /// Opens the wheel that suits the player, the experiments and the available videos.
    static platform::Task<bool> DisplayForHighCpm();
    /// Whether today's free spin is available.
    static bool IsDailySpinReady();
    /// Returns the wheel's layout, which depends on the season.
    static std::string GetAssetName(platform::Time now);

    static void Describe(platform::Description& d);
    void Close() override;
    void OnEscapePressed() override;

private:
    void Show() override;
    void Setup();
    void ShowStoredPrize(const game::Grant& prize);
    /// Hides the close button for 3 s, so that an accidental tap does not abandon a prize.
    void HideCloseButtonBriefly();
    std::string CurrentState() const;
    /// Returns the unpaid prize of an infinite wheel.
    std::optional<game::Grant> StoredPrize() const;
    /// Whether the next spin of an infinite wheel is free.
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
    /// Draws the prize, takes the payment and grants the prize. None if the player did not pay.
    platform::DetachedTask<std::optional<WheelSpin>> Spin(WheelPayment payment);
    /// Like Spin for the infinite wheel, but stores the prize instead of granting it.
    platform::DetachedTask<std::optional<WheelSpin>> SpinInfinite(WheelPayment payment);
    platform::Task<void> ShowPrize(game::Grant prize);
    platform::Task<void> AskAndClose();
    void CloseAndReport();
    /// Returns the next prize of a newcomer at the infinite wheel; none for others.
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
    platform::Tween closeButtonTimer;
    bool isBusy = false, sawReminder = false;
};

} // namespace client

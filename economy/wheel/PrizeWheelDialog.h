#pragma once

#include "economy/store/PriceLabel.h"
#include "economy/wheel/PrizeWheel.h"
#include "economy/wheel/WheelSpins.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/CurrencyButton.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// A wheel with a single spin, for which the player watches a video.
struct VideoWheel {
    std::vector<game::PlayerCommand> ExtraCommands = {}; // commands to enqueue together with the spin
};
/// A wheel with one free spin a day.
struct DailyWheel {};
/// A wheel for spins that the player owns. If `ProductEtid` is set, the player can also buy spins.
struct OwnedWheel {
    int ProductEtid = 0;
};
/// A wheel with unlimited spins. The first spin of a visit is free, unless `FreeSpins` returns 0. The player then pays
/// to collect the prize or to spin again. The prize stays available after the dialog is closed.
struct InfiniteWheel {
    bool FavoursNewPlayers = false; // true: a new player's first spins win the largest coin prizes
    /// Returns the number of free spins left. Only set for a wheel with free spins of its own, such as the wheel of an
    /// event. `UseFreeSpin` returns the commands that spend a free spin.
    std::function<int()> FreeSpins = {};
    std::function<std::vector<game::PlayerCommand>()> UseFreeSpin = {};
    /// Returns the prize that the next spin must win; an empty prize if it is drawn at random. If this function is not
    /// set, every tenth spin since the dialog was opened wins 50 gems.
    std::function<game::WheelPrize(bool isFree)> ForcedPrize = {};
    game::GrantContextType Reason = game::GrantContextType::Roulette;
    std::string Source = "prize_wheel";
};
using WheelOffer = std::variant<VideoWheel, DailyWheel, OwnedWheel, InfiniteWheel>;

/// Shows a prize wheel. The WheelOffer decides which buttons it has. The player receives the prize as soon as the spin
/// begins; on an InfiniteWheel, only after paying for the prize.
class PrizeWheelDialog : public AnswerDialog<bool> {
public:
    /// Opens the wheel, and completes when the dialog is closed. Returns whether the player has paid for a spin or a
    /// prize. With `shouldShowAbandonWarning`, a player who has not paid is asked for confirmation before the dialog
    /// closes.
    static platform::Task<bool> Display(int wheelEtid, WheelOffer offer, bool shouldShowAbandonWarning = false);
    /// Opens the wheel with a given layout.
    static platform::Task<bool> DisplayAs(std::string layout, int wheelEtid, WheelOffer offer,
                                          bool shouldShowAbandonWarning = false);
    /// Opens each wheel for which the player owns unused spins, one after the other. Stops when the player closes a
    /// wheel that has spins left. Returns whether a wheel was shown.
    static platform::Task<bool> DisplayOwned();
    /// Opens one or two prize wheels. The player's experiments and the available videos decide which wheels open, and
    /// how the player pays for a spin.
    static platform::Task<bool> DisplayForHighCpm();
    /// Whether today's free spin of the DailyWheel is available.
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
    /// Returns the prize that the player has won on an InfiniteWheel but not paid for yet; none if there is no such
    /// prize.
    std::optional<game::Grant> StoredPrize() const;
    /// Whether the next spin of an InfiniteWheel is free.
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
    /// Selects a prize at random, takes the payment for the spin and grants the prize. An InfiniteWheel only stores the
    /// prize; the player claims it later. Returns none if the player did not pay.
    platform::DetachedTask<std::optional<WheelSpin>> Spin(WheelPayment payment);
    /// Spins an InfiniteWheel and stores the prize. The player pays separately to receive the stored prize.
    platform::DetachedTask<std::optional<WheelSpin>> SpinInfinite(WheelPayment payment);
    platform::Task<void> ShowPrize(game::Grant prize);
    platform::Task<void> ConfirmAndClose();
    void CloseAndReport();
    /// Returns the large coin prize that a new player is certain to win with the next spin. Returns none if the prize
    /// is random.
    std::optional<game::WheelPrize> NextJackpot() const;

    int WheelEtid() const;
    template <class Kind> const Kind* OfferAs() const;

    platform::Ref<PrizeWheel> prizeWheel;
    platform::Ref<StateSwitch> spinStateSwitch;
    platform::Ref<PriceLabel> iapPriceLabel;
    platform::Ref<TimeLeftLabel> timerLabel;
    platform::Ref<platform::Text> spinsLeftLabel, collectingLabel, prizeLabel;
    platform::Ref<platform::Node> prizeIcon, closeButton;
    std::vector<platform::Ref<platform::Node>> rvButtons, coinButtons;
    platform::Ref<platform::Node> againFree, againPaid;
    std::vector<platform::Ref<CurrencyButton>> prices;
    int spinsThisVisit = 0;
    platform::Tween closeButtonTimer;
    bool isBusy = false, sawReminder = false;
};

} // namespace client

#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/Payment.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// How the player has paid for the offered help; Declined if the player did not accept it.
enum class HelpPayment { Declined, Free, PowerUp, Coins, Video };

/// An offer of help in the middle of a turn, such as more time. Each way to pay has a button of its own.
struct HelpOffer {
    std::string Header, Body;
    std::string Description = {}; // in small type below the body
    std::string Picture = {};     // picture above the text; by default the icon of the power-up
    std::string AcceptText = {};  // label of the buttons that accept, e.g. "Try again"; if empty, a general text
    std::string DeclineText = {}; // label of the button that declines; if empty, a cross closes the dialog instead
    bool IsFree = false;          // if true, the help costs nothing, and the buttons for paying are hidden
    /// The id of a power-up that the player can use up instead of coins; 0 for none.
    int PowerUpEtid = 0;
    std::string Source; // names the payment for analytics
    std::optional<PaidOffer> Coins;
    /// The id of the power-up that is sold for coins; 0 if something else is sold. The dialog shows the power-up's icon
    /// and discount.
    int SoldEtid = 0;
    std::optional<game::RewardedVideoOffer> Video;
    bool VideoReplacesCoins = false; // hides the coin button if a video is available
    bool IsOpponentWaiting = false;  // an opponent is waiting, so the dialog closes after a timeout
    /// Called before the video starts, to postpone the match's deadline.
    std::function<void()> BeforeVideo = {};
};

/// Offers help during a turn. Covers the board, so that the player cannot search for words while the clock is paused.
class HelpOfferDialog : public AnswerDialog<HelpPayment> {
public:
    static platform::Task<HelpPayment> Display(HelpOffer offer);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnFrame() override;
    void ShowPrices();
    /// If the price is reduced, shows the original price and how long the discount lasts.
    void ShowDiscount(int price);
    void OnFreeClicked() { CloseWith(HelpPayment::Free); }
    void OnPowerUpClicked() { WrapErrors(PayWith(HelpPayment::PowerUp)); }
    void OnCoinClicked() { WrapErrors(PayWith(HelpPayment::Coins)); }
    void OnW2EClicked() { WrapErrors(Watch()); }
    platform::Task<void> PayWith(HelpPayment payment);
    platform::Task<void> Watch();

    platform::Ref<platform::Text> HeaderText, BodyText, DescriptionLabel, CoinHUDLabel, CostLabel, PowerUpAmtText,
        DiscountedBeforeCostLabel, FreeLabel, PayLabel, OtherwiseLabel;
    platform::Ref<platform::Image> Picture;
    platform::Ref<platform::Node> CloseButton, OtherwiseButton, FreeButton, PowerUpButton, CoinButton, VideoButton,
        PowerUpIcon,
        CoinPurse; // the player's coins, if the offer costs coins
    platform::Ref<TimeLeftLabel> PowerUpTimeText, DiscountedTimerLabel;
    std::optional<platform::Time> priceChangesAt;
    platform::Seconds openedAt{0};
    bool isBusy = false;
};

} // namespace client

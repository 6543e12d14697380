#pragma once

#include "platform/draw/Image.h"
#include "platform/draw/Text.h"
#include "ui/BaseDialog.h"
#include "ui/Payment.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// How the player has paid for what was offered.
enum class HelpPayment { Declined, Free, PowerUp, Coins, Video };

/// Help in the middle of a turn. Each way to pay has a button of its own.
struct HelpOffer {
    std::string Header, Body;
    std::string Description = {}; // in small type below them
    std::string Picture = {};     // above them; else what is used or sold shows itself
    std::string Deed = {};        // what the player does with it, such as "Try again"; else he gets it
    std::string Otherwise = {};   // what happens without it, on a button in the place of the cross
    bool IsFree = false;          // then there is no other way
    /// One that the player holds, instead of coins; none: 0.
    int PowerUpEtid = 0;
    std::string Source; // names the payment for analytics
    std::optional<PaidOffer> Coins;
    /// What is bought with them, where discounts may lower the price; else 0.
    int SoldEtid = 0;
    std::optional<game::RewardedVideoOffer> Video;
    bool VideoReplacesCoins = false; // while there is one to watch
    bool IsHeWaitedFor = false;      // by somebody who plays now: then it does not stay open for long
    /// Before the video starts: the match has to wait for it.
    std::function<void()> OnVideoBegan = {};
};

/// Asks, and takes what it costs. It stays open while the player is at the shop, or when a video failed. What lies
/// behind it cannot be read: the turn's time stands still.
class HelpOfferDialog : public AnswerDialog<HelpPayment> {
public:
    static platform::Task<HelpPayment> Display(HelpOffer offer);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnFrame() override;
    void ShowPrices();
    /// What it costs usually, and how long it costs less.
    void ShowDiscount(int price);
    void OnFreeClicked() { CloseWith(HelpPayment::Free); }
    void OnPowerUpClicked() { WrapErrors(PayWith(HelpPayment::PowerUp)); }
    void OnCoinClicked() { WrapErrors(PayWith(HelpPayment::Coins)); }
    void OnW2EClicked() { WrapErrors(Watch()); }
    platform::Task<void> PayWith(HelpPayment way);
    platform::Task<void> Watch();

    platform::Ref<platform::Text> HeaderText, BodyText, DescriptionLabel, CoinHUDLabel, CostLabel, PowerUpAmtText,
        DiscountedBeforeCostLabel, FreeLabel, PayLabel, OtherwiseLabel;
    platform::Ref<platform::Image> Picture;
    platform::Ref<platform::Node> CloseButton, OtherwiseButton, FreeButton, PowerUpButton, CoinButton, VideoButton,
        PowerUpIcon,
        CoinPurse; // what he has, where it costs coins
    platform::Ref<TimeLeftLabel> PowerUpTimeText, DiscountedTimerLabel;
    std::optional<platform::Time> priceChangesAt;
    platform::Seconds openedAt{0};
    bool isBusy = false;
};

} // namespace client

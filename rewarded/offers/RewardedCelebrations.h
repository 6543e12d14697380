#pragma once

#include "platform/draw/Image.h"
#include "platform/scene/Canvas.h"
#include "rewarded/offers/RewardedOfferCell.h"
#include "rewarded/offers/RewardedWallet.h"
#include "ui/BaseDialog.h"

namespace client {

/// Opens when the player has completed an offer. Shows the payment and the next offers.
class RewardedAppOfferCelebrateDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(RewardedOffer offer);
    static void Describe(platform::Description& d);

private:
    void Show() override;

    platform::Ref<platform::Text> OfferTitle, OfferValueUsd;
    std::vector<platform::Ref<RewardedOfferCell>> NextOffers;
    platform::Ref<platform::Node> OtherOfferObjects; // hidden if there are no more offers
};

/// Explains how players earn money in the game, and how much they can earn. ShouldDisplay returns false once the player
/// has seen it.
class RewardedAppTutorialDialog : public AnswerDialog<bool> {
public:
    static bool ShouldDisplay();
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    platform::Ref<platform::Text> UsdValue;
};

/// Shows the player's progress in the bar that pays money when it is full. Closes automatically.
class RewardedProgressiveLtvNotificationDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(game::RewardedProgressiveLtvIncrementedModelEvent progress);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    platform::Task<void> DisplayNotif();

    platform::Ref<platform::OpacityGroup> notifContainer;
    platform::Ref<platform::Text> finalRewardText;
    platform::Ref<platform::Image> progressFill;
    float notifOffsetY = 0; // distance by which the notification slides in
    platform::Seconds notifAnimDuration{.3}, notifStayDuration{1.5};
};

/// Opens when the progress bar that pays money is full. Shows what the player has earned, then what the next full bar
/// will pay.
class RewardedProgressiveLtvRewardDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(int pennies, int nextPennies);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnClaimClicked();

    platform::Ref<RewardedAppWalletWidget> WalletWidget;
    platform::Ref<platform::Text> CurrentRewardText, NextRewardText;
    platform::Ref<StateSwitch> RewardState; // states: "current", "next"
};

} // namespace client

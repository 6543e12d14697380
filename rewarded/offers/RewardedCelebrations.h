#pragma once

#include "platform/draw/Image.h"
#include "platform/scene/Canvas.h"
#include "rewarded/offers/RewardedOfferCell.h"
#include "rewarded/offers/RewardedWallet.h"
#include "ui/BaseDialog.h"

namespace client {

/// An offer is done: what it pays, and what comes next.
class RewardedAppOfferCelebrateDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(RewardedOffer offer);
    static void Describe(platform::Description& d);

private:
    void Show() override;

    platform::Ref<platform::Text> OfferTitle, OfferValueUsd;
    std::vector<platform::Ref<RewardedOfferCell>> NextOffers;
    platform::Ref<platform::Node> OtherOfferObjects; // shown where something comes next
};

/// What all of it is about, and how much there is to earn. Once.
class RewardedAppTutorialDialog : public AnswerDialog<bool> {
public:
    static bool ShouldDisplay();
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

private:
    void Show() override;
    platform::Ref<platform::Text> UsdValue;
};

/// The bar that a player is paid for has moved. It goes by itself.
class RewardedProgressiveLtvNotificationDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(game::RewardedProgressiveLtvIncrementedModelEvent moved);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    platform::Task<void> DisplayNotif();

    platform::Ref<platform::OpacityGroup> notifContainer;
    platform::Ref<platform::Text> finalRewardText;
    platform::Ref<platform::Image> progressFill;
    float notifOffsetY = 0; // how far it slides in
    platform::Seconds notifAnimDuration{.3}, notifStayDuration{1.5};
};

/// The bar is full: what it pays, then what the next one will.
class RewardedProgressiveLtvRewardDialog : public AnswerDialog<bool> {
public:
    static platform::Task<bool> Display(int pennies, int nextPennies);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnClaimClicked();

    platform::Ref<RewardedAppWalletWidget> WalletWidget;
    platform::Ref<platform::Text> CurrentRewardText, NextRewardText;
    platform::Ref<StateSwitch> RewardState; // current, next
};

} // namespace client

#include "economy/wheel/ShopPrizeWheelDialog.h"

#include "analytics/Stats.h"
#include "app/GameState.h"
#include "app/ServiceLocator.h"
#include "app/TimeManager.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/FeatureHooks.h"
#include "state/Flags.h"
#include "state/ISimulationManager.h"
#include "ui/dialogs/SingleRewardCelebrationDialog.h"
#include "ui/ObservedRun.h"
#include "ui/Payment.h"
#include "ui/RewardLook.h"
#include "ui/SafeSetExtensions.h"

namespace client {

namespace {

using Wheel = ShopPrizeWheelManager;

struct ShopWheelParams : AnswerDialogParams<bool> {
    std::string Source;
};

/// Returns "default" if there is a free spin, "claim" if there is a prize to collect, and "cooldown" otherwise.
const char* WheelState() { return Wheel::IsFreeSpinReady() ? "default" : Wheel::StoredPrize() ? "claim" : "cooldown"; }

void ShowCountdown(TimeLeftLabel& label, std::function<void()> onEnd) {
    const auto next = game::NextFreeWheelSpin(GameState::Player->record, GameTime::Now());
    label.Show({.End = next,
                .TextKey = "shop_prize_wheel_next_in",
                .Format = &TimeLeftLabel::TwoParts,
                .OnEnd = std::move(onEnd)});
}

} // namespace

void ShopPrizeWheelDialog::Describe(platform::Description& d) {
    using Dialog = ShopPrizeWheelDialog;
    AnswerDialog::Describe(d);
    d.Bind<&Dialog::prizeWheel, &Dialog::stateSwitch, &Dialog::timeRemainingLabel, &Dialog::prizeLabel,
           &Dialog::prizeIcon, &Dialog::rvButtons, &Dialog::coinButtons, &Dialog::prices, &Dialog::OnFreeSpinClicked,
           &Dialog::OnRvSpinClicked, &Dialog::OnCoinSpinClicked, &Dialog::OnRvClaimClicked>();
}

platform::Task<bool> ShopPrizeWheelDialog::DisplayShopPrizeWheel(std::string source) {
    auto parameters = std::make_shared<ShopWheelParams>();
    parameters->AssetName = "UI/Dialogs/ShopPrizeWheelDialog";
    parameters->IsSystemDialog = true;
    parameters->Source = std::move(source);
    return ShowForAnswer(std::move(parameters));
}

void ShopPrizeWheelDialog::Show() {
    Stats::Count(StatsAction::infinite_roulette_view_ui,
                 {{StatsProp::trigger, ParametersAs<ShopWheelParams>().Source}});
    WrapErrors(Enqueue(game::CreateSetTimerCommand("infinite_roulette", GameTime::Now())));
    for (const auto& price : prices) price->SetCurrency(game::KnownETs::Coins, WheelPrice);
    if (prizeWheel->Setup(game::KnownETs::FeatureShopPrizeWheel))
        Setup();
    else
        Close();
}

void ShopPrizeWheelDialog::Setup() {
    ObserveVideos(*this, [this] { Setup(); }, [this] { return !isBusy; });
    const bool hasVideo = HasAdForWheel();
    SafeSetActive(rvButtons, hasVideo);
    SafeSetActive(coinButtons, !hasVideo);
    const std::string state = WheelState();
    stateSwitch->SetState(state);
    prizeWheel->SetArrowOnGrant(state == "claim" ? Wheel::StoredPrize() : std::nullopt);
    if (state == "claim") {
        const game::Grant prize = *Wheel::StoredPrize();
        const auto look = LookOf(prize);
        prizeLabel->SetText(look ? look->Text : "");
        if (look) look->ShowIcon(prizeIcon);
    } else if (state == "cooldown") {
        ShowCountdown(*timeRemainingLabel, [this] { Setup(); });
    }
}

platform::Task<void> ShopPrizeWheelDialog::BeginSpinWheel(WheelPayment payment) {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    if (payment == WheelPayment::Free)
        Stats::Count(StatsAction::infinite_roulette_spin);
    else
        Stats::Count(StatsAction::infinite_roulette_respin,
                     {{StatsProp::reward, prizeWheel->GetItemIdWithGrant(Wheel::StoredPrize())}});
    const auto spin = co_await ServiceLocator::ShopPrizeWheel->Spin(payment);
    if (spin) {
        answer = true;
        stateSwitch->SetState("spinning");
        co_await prizeWheel->SpinToPrize(*spin);
    }
    Setup();
}

/// Spins the wheel for coins. If the player has too few coins, closes the wheel and opens the shop.
void ShopPrizeWheelDialog::OnCoinSpinClicked() {
    if (isBusy || CanPay({WheelPrice})) return WrapErrors(BeginSpinWheel(WheelPayment::Coins));
    Close();
    WrapErrors(game::FeatureHooks::OpenShop(game::ShoppingContext::Coins));
}

platform::Task<void> ShopPrizeWheelDialog::BeginClaim(WheelPayment payment) {
    const ReentrancyGuard guard(isBusy);
    if (!guard) co_return;
    const auto prize = co_await ServiceLocator::ShopPrizeWheel->Claim(payment);
    if (prize) {
        Stats::Count(StatsAction::infinite_roulette_collect,
                     {{StatsProp::reward, prizeWheel->GetItemIdWithGrant(prize)}});
        co_await SingleRewardCelebrationDialog::Display(*prize, {}, true);
    }
    Setup();
}

void ShopPrizeWheelDialog::Close() {
    if (prizeWheel->IsSpinning()) return;
    const auto storedPrize = Wheel::StoredPrize();
    StatsProps properties{{StatsProp::status, Wheel::IsFreeSpinReady() ? "never_spinned"
                                              : storedPrize            ? "reward_available"
                                                                       : "cooldown"}};
    if (storedPrize && !Wheel::IsFreeSpinReady())
        properties[StatsProp::reward] = prizeWheel->GetItemIdWithGrant(storedPrize);
    Stats::Count(StatsAction::infinite_roulette_close, std::move(properties));
    AnswerDialog::Close();
}

void ShopPrizeWheelUI::Describe(platform::Description& d) {
    ShopItemView::Describe(d);
    d.Bind<&ShopPrizeWheelUI::stateSwitch, &ShopPrizeWheelUI::timeRemainingLabel, &ShopPrizeWheelUI::OnClicked>();
}

void ShopPrizeWheelUI::Render(std::shared_ptr<const game::ShopItem> item) {
    ShopItemView::Render(item);
    const std::string state = WheelState();
    stateSwitch->SetState(state);
    if (state != "default") ShowCountdown(*timeRemainingLabel, [this, item] { Render(item); });
}

platform::Task<void> ShopPrizeWheelUI::Open() {
    co_await ShopPrizeWheelDialog::DisplayShopPrizeWheel("shop");
    Render(Item());
}

} // namespace client

#pragma once

#include "economy/shop/ShopItemView.h"
#include "economy/wheel/PrizeWheel.h"
#include "economy/wheel/ShopPrizeWheel.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/StateSwitch.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

class ShopPrizeWheelDialog : public AnswerDialog<bool> {
public:
    /// Opens the shop's prize wheel. Completes when the dialog is closed, and returns whether the player has spun the
    /// wheel. `source` is for analytics.
    static platform::Task<bool> DisplayShopPrizeWheel(std::string source);
    static void Describe(platform::Description& d);

    void Close() override;

private:
    void Show() override;
    void Setup();
    void OnFreeSpinClicked() { WrapErrors(BeginSpinWheel(WheelPayment::Free)); }
    void OnRvSpinClicked() { WrapErrors(BeginSpinWheel(WheelPayment::Video)); }
    void OnCoinSpinClicked();
    void OnRvClaimClicked() { WrapErrors(BeginClaim(WheelPayment::Video)); }
    platform::Task<void> BeginSpinWheel(WheelPayment payment);
    platform::Task<void> BeginClaim(WheelPayment payment);

    platform::Ref<PrizeWheel> prizeWheel;
    platform::Ref<StateSwitch> stateSwitch;
    platform::Ref<TimeLeftLabel> timeRemainingLabel;
    platform::Ref<platform::Node> prizeIcon;
    platform::Ref<platform::Text> prizeLabel;
    std::vector<platform::Ref<platform::Node>> rvButtons, coinButtons;
    std::vector<platform::Ref<CurrencyButton>> prices;
    bool isBusy = false;
};

/// The wheel's card in the shop.
class ShopPrizeWheelUI : public ShopItemView {
public:
    static void Describe(platform::Description& d);
    void Render(std::shared_ptr<const game::ShopItem> item) override;

private:
    void OnClicked() { WrapErrors(Open()); }
    platform::Task<void> Open();

    platform::Ref<StateSwitch> stateSwitch;
    platform::Ref<TimeLeftLabel> timeRemainingLabel;
};

} // namespace client

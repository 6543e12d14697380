#pragma once

#include "economy/store/PriceLabel.h"
#include "platform/widgets/Slider.h"
#include "ui/BaseDialog.h"

namespace client {

/// Lets the player put a bundle together: an amount of coins, and of days without ads. Combinations without a product
/// in the store cannot be bought.
class BuildYourBundleDialog : public AnswerDialog<bool> {
public:
    /// Returns whether the player bought it.
    static platform::Task<bool> Display();
    static void Describe(platform::Description& d);

    void Close() override;

private:
    void Show() override;
    void Update();
    void OnAdsPlusMinusClicked(int amount) { adSlider->SetValue(adSlider->Value() + float(amount)); }
    void OnCoinsPlusMinusClicked(int amount) { coinsSlider->SetValue(coinsSlider->Value() + float(amount)); }
    void OnOkClicked() { WrapErrors(Buy()); }
    platform::DetachedTask<void> Buy();

    platform::Ref<platform::Slider> adSlider, coinsSlider;
    platform::Ref<platform::Text> adSliderAmount, coinsSliderAmount;
    platform::Ref<platform::Node> buy, unavailable;
    platform::Ref<PriceLabel> price;
    int productEtid = 0;
    bool isBusy = false;
};

} // namespace client

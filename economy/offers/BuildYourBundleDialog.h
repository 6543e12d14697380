#pragma once

#include "economy/store/PriceLabel.h"
#include "platform/widgets/Slider.h"
#include "ui/BaseDialog.h"

namespace client {

/// Lets the player combine an amount of coins with a number of days without ads.
class BuildYourBundleDialog : public AnswerDialog<bool> {
public:
    /// Returns whether the player bought a bundle.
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

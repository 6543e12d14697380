#pragma once

#include "state/ResourceConversion.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/CurrencyButton.h"
#include "ui/widgets/ResourceWidget.h"

namespace client {

namespace OutOfPremiumDialog {
/// Tells the player that there are not enough gems. Opens the shop and returns true if the player chooses to buy some.
platform::Task<bool> Display();
} // namespace OutOfPremiumDialog

enum class OutOfResourcesDialogResult { Closed, Accepted, Shop };

class OutOfResourcesDialog : public AnswerDialog<OutOfResourcesDialogResult> {
public:
    static platform::Task<OutOfResourcesDialogResult> Display(game::ResourceConversionOffer offer, std::string title,
                                                              std::string body);
    static void Describe(platform::Description& d);

private:
    void Show() override;
    void OnPurchaseClicked() { WrapErrors(Purchase()); }
    void OnShopClicked();
    platform::DetachedTask<void> Purchase();

    platform::Ref<platform::Node> icon;
    platform::Ref<ResourceWidget> balance;
    platform::Ref<CurrencyButton> cost;
    platform::Ref<platform::Text> TitleText, BodyText;
};

} // namespace client

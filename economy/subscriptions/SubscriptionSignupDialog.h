#pragma once

#include "economy/store/PriceLabel.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

/// One length of a subscription, to be chosen with a tap.
class SubscriptionOption : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Render(int productEtid);
    void SetSelected(bool isSelected) { selected->SetActive(isSelected); }

private:
    void OnClicked();

    platform::Ref<platform::Node> selected;
    platform::Ref<platform::Text> duration;
    platform::Ref<PriceLabel> price;
    int productEtid = 0;
};

/// What subscribers get, what it costs, and the store's terms.
class SubscriptionSignupDialog : public AnswerDialog<bool> {
public:
    /// Whether the player has subscribed. With one product, only that is offered.
    static platform::Task<bool> Display(std::vector<int> productEtids);
    static void Describe(platform::Description& d);

    void Select(int productEtid);
    void Close() override;

private:
    void Show() override;
    void OnSubscribeClicked() { WrapErrors(Subscribe()); }
    platform::Errand<void> Subscribe();

    std::vector<platform::Ref<SubscriptionOption>> options;
    std::vector<platform::Ref<ShopBundleSingleItem>> BundleItems;
    platform::Ref<platform::Text> DisclaimerText;
    int selectedEtid = 0;
    bool isBusy = false;
};

} // namespace client

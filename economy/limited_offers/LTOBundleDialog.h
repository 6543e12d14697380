#pragma once

#include "economy/limited_offers/ShopItemLTOView.h"
#include "economy/store/PriceLabel.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// One of several products, with its price and what it costs otherwise.
class LTOBundleItem : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Render(const game::LTOItem& item, bool isEnabled, std::function<void()> onClick);

private:
    void OnClicked() { onClick(); }

    platform::Ref<PriceLabel> Price, NormalPrice;
    platform::Ref<platform::Text> PriceSubText, DiscountText;
    platform::Ref<platform::Node> NormalPriceContainer;
    std::vector<platform::Ref<platform::Node>> EnabledViews, DisabledViews;
    std::vector<platform::Ref<ShopBundleSingleItem>> Items;
    std::function<void()> onClick;
};

/// An offer of several products. It sells one of them each time it is opened.
class LTOBundleDialog : public AnswerDialog<bool> {
public:
    static constexpr const char* OneAfterTheOther = "UI/Dialogs/MultiOfferLTODialog";
    /// Whichever he takes, it is the last.
    static constexpr const char* OnlyOne = "UI/Dialogs/BuyAllLTODialog";

    /// Whether the offer is shown here, and not as one product.
    static bool IsFor(const game::LimitedTimeOfferComponent& offer);
    /// The running offer of which the product would be the only one that he gets: he should see the others first. 0 for
    /// none.
    static int FindChoiceOf(int productEtid);
    /// Whether something was bought.
    static platform::Task<bool> Display(int ltoEtid);
    static void Describe(platform::Description& d);
    void Close() override;

private:
    void Show() override;
    platform::Errand<void> Buy(int productEtid);

    platform::Ref<platform::Text> HeaderText, DescriptionText;
    platform::Ref<TimeLeftLabel> TimeRemainingLabel;
    platform::Ref<LTOPresentationComponents> presentation;
    std::vector<platform::Ref<LTOBundleItem>> BundleItems;
    bool isBusy = false;
};

/// What one saves, in steps of five percent; half where a price is not known.
int GetPercentOff(int productEtid, int normalEtid);

} // namespace client

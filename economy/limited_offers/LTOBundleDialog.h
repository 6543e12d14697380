#pragma once

#include "economy/limited_offers/ShopItemLTOView.h"
#include "economy/store/PriceLabel.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// One of the products that LTOBundleDialog sells, with its price and its regular price.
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

/// Shows a limited-time offer with several products. Closes after a purchase.
class LTOBundleDialog : public AnswerDialog<bool> {
public:
    static constexpr const char* SeveralPurchasesLayout = "UI/Dialogs/MultiOfferLTODialog";
    /// Layout of an offer in which the player can buy only one of the products: the first purchase ends the offer.
    static constexpr const char* SinglePurchaseLayout = "UI/Dialogs/BuyAllLTODialog";

    /// Whether the offer is sold in this dialog.
    static bool CanShow(const game::LimitedTimeOfferComponent& offer);
    /// Finds a running offer that contains `productEtid` and other products, but ends with the first purchase. Returns
    /// its id, or 0 if there is none. The player should see the other products before buying this one.
    static int FindOfferWithAlternatives(int productEtid);
    /// Shows the offer. Returns whether the player bought something.
    static platform::Task<bool> Display(int ltoEtid);
    static void Describe(platform::Description& d);
    void Close() override;

private:
    void Show() override;
    platform::DetachedTask<void> Buy(int productEtid);

    platform::Ref<platform::Text> HeaderText, DescriptionText;
    platform::Ref<TimeLeftLabel> TimeRemainingLabel;
    platform::Ref<LTOPresentationComponents> presentation;
    std::vector<platform::Ref<LTOBundleItem>> BundleItems;
    bool isBusy = false;
};

/// Returns how much cheaper the product is than the product `normalEtid`, in percent, rounded to a multiple of 5.
/// Returns 50 if a product or the normal price is unknown.
int GetPercentOff(int productEtid, int normalEtid);

} // namespace client

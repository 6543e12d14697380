#pragma once

#include "economy/store/PriceLabel.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

/// How one kind of offer is shown and counted.
struct OfferLook {
    const char* Layout;
    const char* Source; // for analytics
    bool IncludeX = true;
    bool IsSystemDialog = true;
};
inline constexpr OfferLook PackageOffer{"UI/Dialogs/GenericPackageDialog", "generic_package_dialog", false, false};
inline constexpr OfferLook BundleOffer{"UI/Dialogs/IAPBundles/IAPBundleDialogBase", "bundle"};

/// One product for money: what is in it, its price, what it costs otherwise. A new kind of offer is one more look.
class OfferDialog : public AnswerDialog<bool> {
public:
    /// Whether it was bought. The context says where the offer was made.
    static platform::Task<bool> Display(int productEtid, OfferLook look, std::string context = {});
    static void Describe(platform::Description& d);

    void Close() override;

private:
    void Show() override;
    void ShowDiscount(int percent);
    platform::Errand<void> Buy();
    void OnPurchaseClicked() { WrapErrors(Buy()); }

    platform::Ref<platform::Text> HeaderText, DescriptionText, DiscountText, NormalPriceLabel;
    platform::Ref<platform::Node> DiscountObject;
    platform::Ref<PriceLabel> IAPPurchaseLabel;
    std::vector<platform::Ref<ShopBundleSingleItem>> Items;
    bool isBusy = false;
};

/// The store's price text with the price before a discount in it: "4,99 €" at 50 % gives "9,99 €". None where there is
/// no discount or no number.
std::optional<std::string> RegularPriceText(const std::string& priceText, double price, int percentOff);

} // namespace client

#pragma once

#include "economy/limited_offers/ShopItemLTOView.h"
#include "economy/store/PriceLabel.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// How one kind of offer is shown and counted.
struct OfferLook {
    const char* Layout;
    const char* Source; // for analytics
    bool IsSystemDialog = true;
};
namespace Offers {
inline constexpr OfferLook Package{"UI/Dialogs/GenericPackageDialog", "generic_package_dialog", false};
inline constexpr OfferLook Bundle{"UI/Dialogs/IAPBundles/IAPBundleDialogBase", "bundle"};
inline constexpr OfferLook WelcomeBundle{"UI/Dialogs/IAPBundles/IAPBundleDialogWelcomeBundle", "bundle"};
inline constexpr OfferLook BasicBundle{"UI/Dialogs/IAPBundles/IAPBundleDialogBasicBundle", "bundle"};
inline constexpr OfferLook ProfilePicture{"UI/Dialogs/IAPBundles/ProfilePictureBundleDialog", "profile_picture"};
inline constexpr OfferLook AdFreeTimeUp{"UI/Dialogs/AdFreeTimeUpDialog", "ad_free_time_up"};
inline constexpr OfferLook Starter{"UI/Dialogs/WelcomeBundle/StarterBundlePromptDialog", "starter_bundle"};
inline constexpr OfferLook Starter05{"UI/Dialogs/WelcomeBundle/StarterBundle05Dialog", "starter_bundle"};
inline constexpr OfferLook LimitedTime{"UI/Dialogs/LTOPromptDialog", "lto"};
inline constexpr OfferLook Winter{"UI/Dialogs/HolidayLTODialog", "lto"};
inline constexpr OfferLook LowCoins{"UI/Dialogs/LowCoinsPackageDialog", "low_coins_dialog", false};
inline constexpr OfferLook PerfectDeal{"UI/Dialogs/PerfectDealDialog", "low_coins_dialog", false};
inline constexpr OfferLook AdFree{"UI/Dialogs/AdFreeBundleDialog", "ad_free_bundle"};
inline constexpr const OfferLook* All[] = {&Package,      &Bundle,      &WelcomeBundle, &BasicBundle, &ProfilePicture,
                                           &AdFreeTimeUp, &Starter,     &Starter05,     &LimitedTime, &Winter,
                                           &LowCoins,     &PerfectDeal, &AdFree};
} // namespace Offers

/// One product for money: what is in it, its price, what it costs otherwise. A new kind of offer is one more look.
class OfferDialog : public AnswerDialog<bool> {
public:
    /// Whether it was bought. The context says where the offer was made; the discount is the product's own, or the
    /// offer's.
    static platform::Task<bool> Display(int productEtid, OfferLook look, std::string context = {}, int percentOff = 0);
    /// An offer that runs for a while; it closes with its end.
    static platform::Task<bool> DisplayLto(int ltoEtid);
    static void Describe(platform::Description& d);

    void Close() override;

private:
    void Show() override;
    void Render();
    void ShowLimitedTime(int ltoEtid);
    void ShowDiscount(int percent);
    platform::Errand<void> Buy();
    void OnPurchaseClicked() { WrapErrors(Buy()); }

    platform::Ref<platform::Text> HeaderText, DescriptionText, DiscountText, NormalPriceLabel;
    platform::Ref<platform::Node> DiscountObject;
    platform::Ref<PriceLabel> IAPPurchaseLabel;
    platform::Ref<TimeLeftLabel> TimeRemainingLabel;
    platform::Ref<LTOPresentationComponents> presentation;
    std::vector<platform::Ref<ShopBundleSingleItem>> Items;
    bool isBusy = false;
};

/// What only a first purchase brings.
bool IsFirstTimeBonus(const game::Grant& grant);

/// What lets a player show a picture of his own. Whether it was bought.
platform::Task<bool> DisplayProfilePictureBundle(std::string context);
/// The cheap bundle for new players, whichever one he has. Whether it was bought.
platform::Task<bool> DisplayStarterBundle();

/// The store's price text with the price before a discount in it: "4,99 €" at 50 % gives "9,99 €". None where there is
/// no discount or no number.
std::optional<std::string> RegularPriceText(const std::string& priceText, double price, int percentOff);
/// What it would cost without a discount that is a share of the price, in full units: "$4.99" at .5 gives "$10". Empty
/// without a discount.
std::string PriceWithoutDiscount(const std::string& priceText, double price, float discount);

} // namespace client

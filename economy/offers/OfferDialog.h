#pragma once

#include "economy/limited_offers/ShopItemLTOView.h"
#include "economy/store/PriceLabel.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

/// The layout and analytics source of one kind of offer.
struct OfferLook {
    const char* Layout;
    const char* Source;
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

/// Offers one product for real money, with its contents, price and regular price. The `OfferLook` selects the layout.
class OfferDialog : public AnswerDialog<bool> {
public:
    /// Opens the dialog for a product. If the starter bundle or a limited-time offer gives at least as much for the
    /// same price or less, offers that instead.
    static platform::Task<bool> Display(int productEtid, OfferLook look, std::string context = {}, int percentOff = 0);
    /// Opens a limited-time offer. The dialog closes by itself when the offer ends.
    static platform::Task<bool> DisplayLto(int ltoEtid);
    static void Describe(platform::Description& d);

    void Close() override;

private:
    void Show() override;
    void Render();
    void ShowLimitedTime(int ltoEtid);
    void ShowDiscount(int percent);
    platform::DetachedTask<void> Buy();
    void OnPurchaseClicked() { WrapErrors(Buy()); }

    platform::Ref<platform::Text> HeaderText, DescriptionText, DiscountText, NormalPriceLabel;
    platform::Ref<platform::Node> DiscountObject;
    platform::Ref<PriceLabel> IAPPurchaseLabel;
    platform::Ref<TimeLeftLabel> TimeRemainingLabel;
    platform::Ref<LTOPresentationComponents> presentation;
    std::vector<platform::Ref<ShopBundleSingleItem>> Items;
    bool isBusy = false;
};

/// Whether the grant is a bonus for the player's first purchase.
bool IsFirstTimeBonus(const game::Grant& grant);

/// Offers the bundle that unlocks custom profile pictures. Returns whether the player bought it.
platform::Task<bool> DisplayProfilePictureBundle(std::string context);
/// Offers the starter bundle that fits the player's experiments and unlocked features. Returns whether the player
/// bought it.
platform::Task<bool> DisplayStarterBundle();

/// Returns the price before the discount: "4,99 €" at 50 % gives "9,99 €". Returns none if there is no discount, or if
/// the price contains no number.
std::optional<std::string> RegularPriceText(const std::string& priceText, double price, int percentOff);
/// Returns the price before the discount, rounded up to a whole number: "$4.99" with a `discount` of .5 gives "$10".
std::string PriceWithoutDiscount(const std::string& priceText, double price, float discount);

} // namespace client

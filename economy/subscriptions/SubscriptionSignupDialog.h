#pragma once

#include "economy/store/PriceLabel.h"
#include "platform/scene/Canvas.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ShopBundleSingleItem.h"

namespace client {

/// One of the subscription periods to choose from, such as a month. A tap selects it.
class SubscriptionOption : public platform::Component {
public:
    static void Describe(platform::Description& d);
    void Render(int productEtid);
    void SetSelected(bool isSelected) { selected->SetActive(isSelected); }
    /// Plays a short animation after a tap.
    void Punch();

private:
    void OnClicked();

    platform::Ref<platform::Node> selected;
    platform::Ref<PriceLabel> price;
    int productEtid = 0;
};

/// The layout of one kind of subscription offer, and the name of that offer in analytics.
struct SubscriptionLook {
    const char *Layout, *Name;
    bool IsSystemDialog;
};
namespace SubscriptionLooks {
inline constexpr SubscriptionLook Multi{"UI/Dialogs/SubscriptionSignupMultiDialog", "Multi", true};
inline constexpr SubscriptionLook MultiWithFrames{"UI/Dialogs/SubscriptionSignupMultiDialog_PremiumFrames", "Multi",
                                                  true};
inline constexpr SubscriptionLook Slim{"UI/Dialogs/SubscriptionSignupSlimDialog", "Single", false};
inline constexpr SubscriptionLook Renewal{"UI/Dialogs/RenewSubscriptionDialog", "Renewal", true};
inline constexpr const SubscriptionLook* All[] = {&Multi, &MultiWithFrames, &Slim, &Renewal};
} // namespace SubscriptionLooks

/// Offers a subscription: its rewards, its price and the store's terms.
class SubscriptionSignupDialog : public AnswerDialog<bool> {
public:
    /// Returns whether the player has subscribed. The first product in the list is preselected.
    static platform::Task<bool> Display(SubscriptionLook look, std::vector<int> productEtids,
                                        std::string bannerText = {});
    static void Describe(platform::Description& d);

    void OnOptionClicked(SubscriptionOption& option, int productEtid);
    void Close() override;

private:
    void Show() override;
    void Select(int productEtid);
    void OnSubscribeClicked() { WrapErrors(Subscribe()); }
    platform::DetachedTask<void> Subscribe();
    std::string GetTraceName() const;

    std::vector<platform::Ref<SubscriptionOption>> options;
    std::vector<platform::Ref<ShopBundleSingleItem>> BundleItems;
    platform::Ref<platform::OpacityGroup> DisclaimerSection;
    platform::Ref<platform::Node> banner;
    platform::Ref<platform::Text> DisclaimerText, BannerTextLabel, RewardsNameText, RewardsTimingText,
        PromotionDurationTextLabel;
    int selectedEtid = 0;
    bool isBusy = false;
};

namespace SubscriptionDialogUtils {
/// Returns the subscription's period in the player's language, such as "week". Empty if it is not a week, a month or a
/// year.
std::string GetDurationLabel(int productEtid);
/// Returns the price with its period, such as "$2.99/week".
std::string GetPromoText(int productEtid);
/// Returns the terms of the subscription, such as its price and renewal. The store requires that they are shown at
/// sign-up.
std::string GetDisclaimerText(int productEtid);
} // namespace SubscriptionDialogUtils

} // namespace client

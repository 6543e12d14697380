#pragma once

#include "economy/store/PriceLabel.h"
#include "state/Commands.h"
#include "state/FeatureHooks.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

class ResourceWidget;

/// A shop that sells an event's currency for real money, and offers some of it for a rewarded video.
struct CurrencyShop {
    std::string Layout, Source; // Source: name of the shop for analytics, e.g. "collection_event_shop"
    std::string PurposeText;    // a text that explains what the player can buy with the currency
    int CurrencyEtid = 0;
    int VideoAmount = 0;
    std::string VideoText;
    std::string
        Character; // name of a sprite that replaces the character in the layout; empty keeps the layout's character
    google::protobuf::RepeatedPtrField<game::CollectionEventShopItem> Offers;
    /// Returns the command that counts a watched video and grants its reward.
    std::function<game::PlayerCommand()> VideoCommand;
    /// Shows a prize wheel, which replaces the video; empty for a shop without a wheel.
    std::function<platform::Task<bool>()> Wheel;
    /// Returns when the next video becomes available; nullopt if the player need not wait.
    std::function<std::optional<platform::Time>()> NextVideoAt;
    /// Called after each video or spin.
    std::function<void()> OnCurrencyEarned = [] {};
    /// Whether the shop is open. A shop closes, for example, when its event ends.
    std::function<bool()> IsOpen = [] { return true; };
};

/// Shows a screen's button for rewarded videos. Once the video limit is reached, shows the time until the next video
/// instead.
struct VideoOfferView {
    platform::Ref<platform::Node> Button, Cooldown;
    platform::Ref<TimeLeftLabel> Timer;
    std::string TextKey = {};                        // key of the text that shows the remaining time, e.g. "video_next"
    platform::Ref<platform::Text> RewardAmount = {}; // what a video gives, e.g. "x5"; with a prize wheel, its title
    platform::Ref<platform::Image> Currency = {};

    void Show(const CurrencyShop& shop, std::function<void()> onChanged) const;
};

/// Plays the rewarded video or shows the prize wheel without opening the shop, then shows the reward. Returns whether
/// the player received a reward.
platform::DetachedTask<bool> EarnFreeCurrency(CurrencyShop shop);

class CurrencyShopDialog : public AnswerDialog<game::ShopPurchaseResult> {
public:
    static platform::Task<game::ShopPurchaseResult> Display(CurrencyShop shop);
    static void Describe(platform::Description& d);

private:
    struct Offer {
        std::vector<platform::Ref<ShopBundleSingleItem>> ShopItems;
        platform::Ref<platform::Node> Row, DiscountContainer;
        platform::Ref<platform::Image> IconImage;
        platform::Ref<platform::Text> DiscountPercent;
        platform::Ref<PriceLabel> Price;
        static void Describe(platform::Description& d);
        void Show(const game::CollectionEventShopItem& item, int currencyEtid) const;
    };
    void Show() override;
    void RenderVideoButton();
    void OnRvClicked() { WrapErrors(WatchVideo()); }
    platform::DetachedTask<void> WatchVideo();
    void OnPurchaseClicked(int slot) { WrapErrors(Buy(slot)); }
    platform::DetachedTask<void> Buy(int slot);

    std::vector<Offer> Offers;
    std::vector<platform::Ref<platform::Image>> CurrencyIcons;
    platform::Ref<platform::Image> CharacterImage;
    platform::Ref<platform::Text> UseText, RvCurrencyAmount, RvText, RvLabel;
    platform::Ref<platform::Node> RvTimerContainer, RvButtonContainer;
    platform::Ref<TimeLeftLabel> RvTimerText;
    platform::Ref<ResourceWidget> CurrencyWidget;
    bool isBusy = false;
};

} // namespace client

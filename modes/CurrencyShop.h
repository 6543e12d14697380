#pragma once

#include "economy/store/PriceLabel.h"
#include "state/Commands.h"
#include "state/FeatureHooks.h"
#include "ui/BaseDialog.h"
#include "ui/widgets/ShopBundleSingleItem.h"
#include "ui/widgets/TimeLeftLabel.h"

namespace client {

class ResourceWidget;

/// Where an event sells its own currency: for a video, and for money.
struct CurrencyShop {
    std::string Layout, Source; // "collection_event_shop": for analytics
    std::string Use;            // what it leads to
    int CurrencyEtid = 0;
    int VideoAmount = 0;
    std::string VideoText;
    std::string Character; // a picture instead of the layout's
    google::protobuf::RepeatedPtrField<game::CollectionEventShopItem> Offers;
    /// What a watched video gives and notes.
    std::function<game::PlayerCommand()> VideoCommand;
    /// Comes instead of the video: whether he has spun it.
    std::function<platform::Task<bool>()> Wheel;
    /// When there is another one; none while one can be watched.
    std::function<std::optional<platform::Time>()> VideosRestUntil;
    /// Told after each.
    std::function<void()> OnVideoWatched = [] {};
    /// The event may end while the shop is open.
    std::function<bool()> IsOpen = [] { return true; };
};

/// For screens that lead to the video as well: the way there, or how long it is until there is another one. Without
/// videos there is no word of them.
struct VideoWay {
    platform::Ref<platform::Node> Button, Rest;
    platform::Ref<TimeLeftLabel> Timer;
    std::string TextKey = {};                // what stands around the time
    platform::Ref<platform::Text> Gain = {}; // "+5", beside a picture of the currency
    platform::Ref<platform::Image> Currency = {};

    void Show(const CurrencyShop& shop, std::function<void()> onChanged) const;
};

/// The video alone, for screens that offer it as well. Whether it brought anything; what it did is shown.
platform::Errand<bool> WatchForCurrency(CurrencyShop shop);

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
    void RenderVideo();
    void OnRvClicked() { WrapErrors(WatchVideo()); }
    platform::Errand<void> WatchVideo();
    void OnPurchaseClicked(int slot) { WrapErrors(Buy(slot)); }
    platform::Errand<void> Buy(int slot);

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

#include "economy/shop/SmallShopDialog.h"

#include "app/GameState.h"
#include "app/TimeManager.h"
#include "economy/shop/ShopContents.h"
#include "platform/core/ReentrancyGuard.h"
#include "state/AdOffers.h"
#include "state/ET.h"
#include "state/experiments/ExperimentManager.h"
#include "state/Feature.h"
#include "state/Purchases.h"
#include "ui/ObservedRun.h"
#include "ui/SafeSetExtensions.h"
#include "ui/widgets/FlyUpText.h"
#include "ui/widgets/ResourceWidget.h"

namespace client {

using game::FeatureHooks;
using game::ShoppingContext;

namespace {

constexpr int videoCoins = 5;

struct SmallShopParams : AnswerDialogParams<game::ShopPurchaseResult> {
    game::ShopItems Items;
};

FeatureHooks::Shopping Display(const char* layout, game::ShopItems items) {
    auto parameters = std::make_shared<SmallShopParams>();
    parameters->AssetName = layout;
    parameters->Items = std::move(items);
    return ShowForAnswer(std::move(parameters));
}

} // namespace

void SmallShopDialog::Describe(platform::Description& d) {
    AnswerDialog::Describe(d);
    d.Bind<&SmallShopDialog::items>();
    d.Optional<&SmallShopDialog::Coins, &SmallShopDialog::watchRvItem, &SmallShopDialog::closesWhenBought,
               &SmallShopDialog::OnWatchClicked, &SmallShopDialog::OpenMainShop>();
}

FeatureHooks::Shopping SmallShopDialog::DisplayMini(ShoppingContext fallbackContext) {
    const auto* catalog = ET::Find<game::ShopCatalog>(game::KnownETs::FeatureMiniShop);
    if (!catalog || !Feature::IsUnlocked(game::KnownETs::FeatureMiniShop))
        return FeatureHooks::OpenShop(fallbackContext);
    game::ShopItems offered;
    for (const auto& item : catalog->contents())
        if (game::CheckVisibility(game::RequirementsOf(item), *GameState::Player, GameTime::Now()))
            offered.push_back(std::make_shared<game::ShopItem>(item));
    return Display("UI/Dialogs/MiniShopDialog", std::move(offered));
}

FeatureHooks::Shopping SmallShopDialog::DisplaySolo(ShoppingContext fallbackContext) {
    if (game::GetExperimentVariant(ExperimentNames::SoloShop) < 1) return FeatureHooks::OpenShop(fallbackContext);
    const char* payer = game::IsPayer(GameState::Player->record) ? "payer" : "nonpayer";
    game::ShopItems offered;
    for (const auto& [size, picture] : {std::pair("low", "Few"), {"mid", "Some"}, {"high", "Many"}}) {
        const std::string name = fmt::format("e_iap_solo_bundle_{}_{}", size, payer);
        const auto* record = GameState::Player->Templates().GetEntityTemplateByNameThisIsExpensive(name);
        if (!record) continue;
        auto item = std::make_shared<game::ShopItem>();
        item->set_item_id(name);
        item->set_iap_entity_template_id(record->entity_template_id());
        item->mutable_presentation()->mutable_icon()->set_path(fmt::format("Art/Icons/Coins{}", picture));
        offered.push_back(std::move(item));
    }
    return Display("UI/Dialogs/SoloShop/SoloShopDialog", std::move(offered));
}

void SmallShopDialog::Show() {
    if (Coins) Coins->Init(game::KnownETs::Coins);
    Rebuild();
    ObserveVideos(*this, [this] { Show(); });
    SafeSetActive(watchRvItem, !game::IsPayer(GameState::Player->record) &&
                                   game::CanWatchCoinVideo(*GameState::Player) &&
                                   FeatureHooks::IsRewardedVideoAvailable());
}

void SmallShopDialog::Rebuild() {
    if (closesWhenBought && answer.DidPurchase) return Close();
    const auto offered =
        game::ApplyCurrentOffers(ParametersAs<SmallShopParams>().Items, *GameState::Player, GameTime::Now());
    for (std::size_t i = 0; i < items.size(); ++i) {
        items[i]->node->SetActive(i < offered.size());
        if (i < offered.size()) items[i]->Render(offered[i]);
    }
}

void SmallShopDialog::OpenMainShop() { WrapErrors(FeatureHooks::OpenShop(ShoppingContext::Default)); }

platform::DetachedTask<void> SmallShopDialog::WatchVideo() {
    const ReentrancyGuard guard(isWatching);
    if (!guard) co_return;
    const auto watched = co_await FeatureHooks::WatchRewardedVideo(
        {"mini_shop", "mini_shop", "coins", videoCoins,
         game::CreateCoinVideoReward(*GameState::Player, videoCoins, "mini_shop_rv")});
    if (watched) co_await FlyUpText::Play(game::KnownETs::Coins, videoCoins, std::chrono::milliseconds(250));
    if (node) Show();
}

} // namespace client

#include "economy/shop/ShopContents.h"

#include "content/KnownETs.h"
#include "economy/free_coins/DailyDeal.h"
#include "economy/limited_offers/LimitedOffers.h"
#include "platform/core/Log.h"
#include "state/Grants.h"
#include "state/Purchases.h"
#include "state/ResourceConversion.h"

namespace game {

namespace {

const platform::Log shopLog("game.Shop");

void AddItem(ShopShelfContents& contents, std::shared_ptr<const ShopItem> added) {
    const auto existing =
        std::ranges::find(contents.Items, added->item_id(), [](const auto& i) { return i->item_id(); });
    if (existing == contents.Items.end())
        contents.Items.push_back(std::move(added));
    else if ((*existing)->priority() <= added->priority())
        *existing = std::move(added);
}

/// Adds the player's limited-time offers to a shelf of the shop. If `maxOffers` is above 0, it is the maximum number of
/// offers.
void AddLimitedOffers(ShopShelfContents& contents, const LivePlayer& player, int maxOffers) {
    auto offers = GetActiveLtos(player);
    if (maxOffers > 0 && std::size_t(maxOffers) < offers.size()) offers.resize(std::size_t(maxOffers));
    for (const auto* record : offers) {
        const auto& offer = record->components().lto();
        const auto& look = offer.presentation();
        if (look.shop_item_path().empty() || look.shop_item_height() <= 0) continue;
        const int etid = record->entity_template_id();
        auto item = std::make_shared<ShopItem>();
        item->set_item_id(player.Templates().GetEntityTemplateName(etid));
        item->set_lto_entity_template_id(etid);
        item->set_iap_entity_template_id(GetLtoProduct(offer, player.record.lto_state().at(etid)));
        item->set_item_height(look.shop_item_height());
        item->mutable_item_layout()->set_path(look.shop_item_path());
        AddItem(contents, std::move(item));
    }
}

ShopShelfContents FetchShelf(const LivePlayer& player, const std::string& name, const ShopShelf& shelf, Time now) {
    ShopShelfContents contents{.Name = name, .Shelf = &shelf};
    for (const ShopDataSource& source : shelf.data_sources()) {
        if (!CheckVisibleAndUnlocked(RequirementsOf(source), player, now)) continue;
        if (source.has_lto()) AddLimitedOffers(contents, player, source.lto().max_ltos());
        if (!source.has_static_()) continue;
        const int etid = source.static_().entity_template_id();
        const auto* catalog = FindComponent<ShopCatalog>(player, etid);
        if (!catalog) {
            shopLog.Error("Shop data source wasn't a catalog {}", etid);
            continue;
        }
        // These pointers do not own the items, which belong to the content.
        for (const ShopItem& item : catalog->contents())
            AddItem(contents, std::shared_ptr<const ShopItem>(std::shared_ptr<void>(), &item));
    }
    return contents;
}

/// Adds a banner for each subscription. Does nothing if the player already subscribes, or has not unlocked these
/// banners.
void AddSubscriptions(ShopShelfContents& contents, const LivePlayer& player, Time now) {
    if (IsSubscriber(player.record) || !CheckFeature(player, KnownETs::ExtendedSubscriptionListing, now)) return;
    std::vector<std::shared_ptr<const ShopItem>> banners;
    for (const auto* record : player.Templates().GetEntityTemplatesByTag(IAP, false)) {
        if (record->components().iap().ios_subscription_group_id().empty()) continue;
        auto banner = std::make_shared<ShopItem>();
        banner->set_item_id(player.Templates().GetEntityTemplateName(record->entity_template_id()));
        banner->set_iap_entity_template_id(record->entity_template_id());
        banner->set_item_height(270);
        banner->mutable_item_layout()->set_path("UI/Shop/ShopItems/ShopSubscriptionBannerFull");
        banners.push_back(std::move(banner));
    }
    contents.Items.insert(contents.Items.begin(), banners.begin(), banners.end());
}

} // namespace

std::vector<ShopShelfContents> FetchShop(const LivePlayer& player, int shopEtid, Time now) {
    const auto* shop = FindComponent<ShopComponent>(player, shopEtid);
    if (!shop) {
        shopLog.Error("Shop was null for etid {}", shopEtid);
        return {};
    }
    std::vector<ShopShelfContents> shelves;
    for (const auto& [name, shelf] : shop->shelves()) shelves.push_back(FetchShelf(player, name, shelf, now));
    std::ranges::sort(shelves, {}, [](const auto& shelf) { return std::pair(shelf.Shelf->priority(), shelf.Name); });
    return shelves;
}

ShopItems ApplyCurrentOffers(const ShopItems& items, const LivePlayer& player, Time now) {
    ShopItems soldItems;
    bool hasDeal = false;
    for (const auto& item : items) {
        const int regularProduct = item->iap_entity_template_id();
        const int product = !regularProduct || item->lto_entity_template_id()
                                ? regularProduct
                                : FindBestDeal(player, regularProduct, now);
        hasDeal |= product != regularProduct;
        if (product == regularProduct) {
            soldItems.push_back(item);
        } else if (std::ranges::none_of(
                       soldItems, [&](const auto& other) { return other->iap_entity_template_id() == product; })) {
            auto cheaper = std::make_shared<ShopItem>(*item);
            cheaper->set_iap_entity_template_id(product);
            cheaper->clear_is_most_popular();
            soldItems.push_back(std::move(cheaper));
        }
    }
    for (auto& item : soldItems) {
        if (!hasDeal || !item->is_best_value()) continue;
        auto updated = std::make_shared<ShopItem>(*item);
        // An item from a running offer may be better value than the marked one, so no item keeps the mark.
        updated->clear_is_best_value();
        item = std::move(updated);
    }
    return soldItems;
}

std::vector<ShopShelfContents> GetShopView(const LivePlayer& player, int shopEtid, Time now) {
    auto shelves = FetchShop(player, shopEtid, now);
    std::erase_if(shelves,
                  [&](const auto& shelf) { return !CheckVisibility(RequirementsOf(*shelf.Shelf), player, now); });
    for (auto& shelf : shelves) {
        std::erase_if(shelf.Items, [&](const auto& item) {
            return !CheckVisibility(RequirementsOf(*item), player, now) || client::IsSoldOut(*item, player, now);
        });
        shelf.Items = ApplyCurrentOffers(shelf.Items, player, now);
        if (shelf.Name == "special" && !shelf.Items.empty()) AddSubscriptions(shelf, player, now);
    }
    return shelves;
}

std::shared_ptr<const ShopItem> FindShopItem(const LivePlayer& player, int shopEtid, const std::string& itemId,
                                             Time now) {
    std::shared_ptr<const ShopItem> found;
    for (const auto& shelf : FetchShop(player, shopEtid, now))
        for (const auto& item : shelf.Items)
            if (item->item_id() == itemId) found = item;
    return found;
}

RequirementList GetCost(const ShopItem& item, const LivePlayer& player, Time now) {
    if (item.has_requirements()) return item.requirements().cost();
    const auto resource = std::ranges::find(item.contents(), ResourceGrant, &Grant::grant_type);
    const auto offer =
        resource == item.contents().end()
            ? std::nullopt
            : GetResourceOffer(player, resource->grant_subject_id(), resource->grant_amount(), now, KnownETs::Coins);
    RequirementList costs;
    if (!offer) {
        shopLog.Error("Failed to find a price for {}", item.item_id());
        return costs;
    }
    Requirement& cost = *costs.Add();
    cost.set_requirement_type(ResourceRequirement);
    cost.set_check_type(GreaterThanOrEqualTo);
    cost.set_check_subject_id(offer->CurrencyToPayEtid);
    cost.set_check_amount(offer->CurrencyToPayAmount);
    return costs;
}

std::string GetItemLayoutPath(const ShopItem& item, const LivePlayer& player, Time now) {
    for (const auto& other : item.item_layout().overrides())
        if (CheckRequirements(other.requirements(), player, now))
            return other.path().empty() ? item.item_layout().path() : other.path();
    return item.item_layout().path();
}

PlayerCommand CreatePurchaseShopItemCommand(const std::string& itemId, int shopEtid) {
    PurchaseShopItemCommand payload;
    payload.set_shop_item_id(itemId);
    payload.set_shop_id(shopEtid);
    return Command(std::move(payload));
}

PlayerCommandResult ExecuteCommand(const PurchaseShopItemCommand& command, CommandScope& scope) {
    const std::string& id = command.shop_item_id();
    shopLog.Info("Player purchasing shop item {}", id);
    const auto item = FindShopItem(scope.player, command.shop_id(), id, scope.now);
    if (!item) return ErrorResult("Couldn't find an item by id " + id);
    if (item->iap_entity_template_id()) return ErrorResult("Incorrect command to redeem an IAP item");
    const RequirementList costs = GetCost(*item, scope.player, scope.now);
    if (costs.empty()) return ErrorResult("Couldn't charge costs correctly for item " + id);
    if (!AssessCosts(scope.player, costs, scope.now,
                     {{client::StatsProp::additional_source, std::string("PurchaseShopItem")}}))
        return ErrorResult("Couldn't afford shop item for item id " + id);
    const auto grantResult =
        ProcessGrants(scope.player, item->contents(), scope.now, scope.CreateContext(GrantContextType::Shop));
    return OkResult(grantResult.ToCommandResult());
}

void AddShopCommands(CommandTable& commands) { commands.Add<PurchaseShopItemCommand>(); }

} // namespace game

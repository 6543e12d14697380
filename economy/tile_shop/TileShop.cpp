#include "economy/tile_shop/TileShop.h"

#include "content/ContentDates.h"
#include "content/KnownETs.h"
#include "cosmetics/CosmeticUnlock.h"
#include "cosmetics/TileEvents.h"
#include "platform/core/Dates.h"
#include "state/Grants.h"
#include "state/PlayerActions.h"
#include "state/Purchases.h"
#include "state/Requirements.h"
#include "state/Resources.h"

namespace game {

namespace {

using Tiles = google::protobuf::RepeatedField<std::int32_t>;
using Prices = google::protobuf::RepeatedPtrField<ShopTilePriceBand>;

struct TileChoice {
    int etid = 0, index = 0;
};

/// Searches `pool` for a tile style that the player does not own, beginning at `index`. Returns the style `current`
/// only if there is no other.
TileChoice ChooseTile(const LivePlayer& player, const Tiles& pool, int current, int index, Time now) {
    TileChoice fallback;
    for (int i = 0; i < pool.size(); ++i) {
        const TileChoice candidate{pool[(std::max(index, 0) + i) % pool.size()],
                                   (std::max(index, 0) + i) % pool.size()};
        if (!FindComponent<CosmeticComponent>(player, candidate.etid) ||
            IsTileToBeCollected(player, candidate.etid, now))
            continue;
        if (OwnsCosmetic(player, CosmeticType_Tile, candidate.etid)) continue;
        if (candidate.etid != current) return candidate;
        fallback = candidate;
    }
    return fallback;
}

const ShopTilePriceBand* FindBand(const Prices& prices, double value) {
    const auto found = std::ranges::find_if(prices, [&](const ShopTilePriceBand& band) {
        return value >= band.range().min() && (band.range().max() < 0 || value <= band.range().max());
    });
    return found == prices.end() ? nullptr : &*found;
}

/// Whether the period that ends at `reset` is over. Also returns true if `reset` is more than a day later than
/// expected, since it was then saved while the device's clock was wrong.
bool HasPeriodEnded(const google::protobuf::Timestamp& reset, const Date& start, int periodSeconds, Time now) {
    const auto next = NextPeriodStart(start, periodSeconds, now);
    return ToTime(reset) <= now || !next || ToTime(reset) > *next + std::chrono::days(1);
}

} // namespace

const ShopTileComponent* FindTileShop(const LivePlayer& player, Time now) {
    if (!CheckFeature(player, KnownETs::FeatureCosmetics, now) || !CheckFeature(player, KnownETs::FeatureShopTile, now))
        return nullptr;
    return FindComponent<ShopTileComponent>(player, KnownETs::FeatureShopTile);
}

std::optional<Time> NextPeriodStart(const Date& start, int periodSeconds, Time after) {
    if (periodSeconds < 1) return {};
    const std::chrono::seconds period(periodSeconds);
    const bool isLocal = start.type() == DateType_Local;
    const Time first = ToDateTime(start), localTime = isLocal ? ToLocalTime(after) : after;
    const Time next = first + (localTime < first ? 1 : (localTime - first) / period + 1) * period;
    return isLocal ? FromLocalTime(next) : next;
}

std::optional<Time> NextPremiumTile(const LivePlayer& player, Time now) {
    const auto* shop = FindTileShop(player, now);
    const auto& state = player.record.shop_tile_state();
    if (!shop || !state.has_premium_tile_reset()) return {};
    const Time reset = ToTime(state.premium_tile_reset());
    const auto next =
        reset > now ? reset
                    : NextPeriodStart(shop->premium_tile_period_start(), shop->premium_tile_period_seconds(), now);
    return next && ChooseTile(player, shop->premium_tile_etids(), 0, 0, *next).etid ? next : std::nullopt;
}

bool IsFreeGemDue(const LivePlayer& player, Time now) {
    const auto& state = player.record.shop_tile_state();
    const auto* shop = FindTileShop(player, now);
    return shop && (!state.free_gem_claimed() || HasPeriodEnded(state.free_gem_reset(), shop->free_gem_period_start(),
                                                                shop->free_gem_period_seconds(), now));
}

std::optional<PlayerCommand> CreateShopTileSelectCommand(const LivePlayer& player, Time now) {
    const auto* shop = FindTileShop(player, now);
    if (!shop) return {};
    const auto& state = player.record.shop_tile_state();
    ShopTileSelectCommand select;
    select.set_set_basic_tile(shop->basic_tile_period_seconds() > 0 &&
                              (HasPeriodEnded(state.basic_tile_reset(), shop->basic_tile_period_start(),
                                              shop->basic_tile_period_seconds(), now) ||
                               IsTileToBeCollected(player, state.basic_tile_etid(), now)));
    select.set_set_premium_tile(shop->premium_tile_period_seconds() > 0 &&
                                (HasPeriodEnded(state.premium_tile_reset(), shop->premium_tile_period_start(),
                                                shop->premium_tile_period_seconds(), now) ||
                                 IsTileToBeCollected(player, state.premium_tile_etid(), now)));
    if (!select.set_basic_tile() && !select.set_premium_tile()) return {};

    const TileChoice basic =
        ChooseTile(player, shop->basic_tile_etids(), state.basic_tile_etid(), state.basic_tile_index(), now);
    if (basic.etid) {
        const bool costsGems = !shop->basic_tile_gem_requirements().empty() &&
                               CheckRequirements(shop->basic_tile_gem_requirements(), player, now);
        const int currency = costsGems ? KnownETs::ResourceGems : KnownETs::Coins;
        const auto* band = FindBand(costsGems ? shop->basic_tile_gem_prices() : shop->basic_tile_coin_prices(),
                                    GetResourceValue(player, currency, now));
        select.set_basic_tile_etid(basic.etid);
        select.set_basic_tile_index(basic.index);
        select.set_basic_tile_cost_etid(currency);
        select.set_basic_tile_price(band ? band->price() : 0);
    }
    const TileChoice premium =
        ChooseTile(player, shop->premium_tile_etids(), state.premium_tile_etid(), state.premium_tile_index(), now);
    if (premium.etid) {
        const auto* band = FindBand(shop->premium_tile_prices(), GetTotalLifetimeSpendDollars(player));
        select.set_premium_tile_etid(premium.etid);
        select.set_premium_tile_index(premium.index);
        select.set_premium_tile_iap_etid(premium.etid == state.premium_tile_etid() ? state.premium_tile_iap_etid()
                                         : band                                    ? band->iap_etid()
                                                                                   : 0);
    }
    return Command(std::move(select));
}

PlayerCommandResult ExecuteCommand(const ShopTileSelectCommand& command, CommandScope& scope) {
    const auto* shop = FindComponent<ShopTileComponent>(scope.player, KnownETs::FeatureShopTile);
    if (!shop) return ErrorResult("failed to get shop tile tuning");
    ShopTileState& state = *scope.player.record.mutable_shop_tile_state();
    if (command.set_premium_tile()) {
        state.set_premium_tile_etid(command.premium_tile_etid());
        state.set_premium_tile_index(command.premium_tile_index());
        state.set_premium_tile_iap_etid(command.premium_tile_iap_etid());
        if (const auto end =
                NextPeriodStart(shop->premium_tile_period_start(), shop->premium_tile_period_seconds(), scope.now))
            *state.mutable_premium_tile_reset() = ToTimestamp(*end);
    }
    if (command.set_basic_tile()) {
        state.set_basic_tile_etid(command.basic_tile_etid());
        state.set_basic_tile_index(command.basic_tile_index());
        state.set_basic_tile_cost_etid(command.basic_tile_cost_etid());
        state.set_basic_tile_cost(command.basic_tile_price());
        if (const auto end =
                NextPeriodStart(shop->basic_tile_period_start(), shop->basic_tile_period_seconds(), scope.now))
            *state.mutable_basic_tile_reset() = ToTimestamp(*end);
    }
    return OkResult();
}

PlayerCommand CreateShopTileRedeemCommand(ShopTileRedeemType type) {
    ShopTileRedeemCommand payload;
    payload.set_type(type);
    return Command(std::move(payload));
}

namespace {

PlayerCommandResult ClaimFreeGems(const ShopTileComponent& shop, CommandScope& scope) {
    if (!IsFreeGemDue(scope.player, scope.now)) return ErrorResult("free gem claim already in period");
    ShopTileState& state = *scope.player.record.mutable_shop_tile_state();
    const auto end = NextPeriodStart(shop.free_gem_period_start(), shop.free_gem_period_seconds(), scope.now);
    if (!end) return OkResult(); // the content sets no period, so there is nothing to claim
    state.set_free_gem_claimed(true);
    *state.mutable_free_gem_reset() = ToTimestamp(*end);
    GrantResource(scope.player, KnownETs::ResourceGems, shop.free_gem_amount(), scope.now,
                  GrantContextType::ShopTileFreeGem);
    return OkResult();
}

PlayerCommandResult BuyBasicTile(CommandScope& scope) {
    const ShopTileState state = scope.player.record.shop_tile_state();
    if (state.basic_tile_etid() < 1) return ErrorResult("no basic tile set");
    if (state.basic_tile_cost_etid() < 1) return ErrorResult("no basic tile cost etid set");
    if (state.basic_tile_cost() < 1) return ErrorResult("no basic tile cost set");
    if (GetResourceValue(scope.player, state.basic_tile_cost_etid(), scope.now) < state.basic_tile_cost())
        return ErrorResult("not enough resources");
    // Unlocks the tile style before taking the payment. If the player owns it already, unlocking fails and costs
    // nothing.
    const auto unlocked = UnlockCosmetic(scope.player, CosmeticType_Tile, state.basic_tile_etid(), scope.now);
    if (unlocked.successful())
        GrantResource(scope.player, state.basic_tile_cost_etid(), -state.basic_tile_cost(), scope.now,
                      GrantContextType::ShopTilePurchase);
    return unlocked;
}

} // namespace

PlayerCommandResult ExecuteCommand(const ShopTileRedeemCommand& command, CommandScope& scope) {
    const auto* shop = FindComponent<ShopTileComponent>(scope.player, KnownETs::FeatureShopTile);
    if (!shop) return ErrorResult("failed to get shop tile tuning");
    switch (command.type()) {
    case ShopTileRedeemType_FreeGem: return ClaimFreeGems(*shop, scope);
    case ShopTileRedeemType_BuyBasicTIle: return BuyBasicTile(scope);
    default: return OkResult();
    }
}

void AddTileShopCommands(CommandTable& commands) {
    commands.Add<ShopTileSelectCommand>();
    MarkAutomatic<ShopTileSelectCommand>();
    commands.Add<ShopTileRedeemCommand>();
}

} // namespace game

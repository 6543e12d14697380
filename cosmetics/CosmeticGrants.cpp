#include "cosmetics/CosmeticGrants.h"

#include "app/util/Lists.h"
#include "content/KnownETs.h"
#include "cosmetics/CosmeticUnlock.h"
#include "platform/core/Dates.h"
#include "state/Grants.h"
#include "state/Requirements.h"

namespace game {

namespace {

CosmeticKind KindOf(const Grant& grant) {
    return grant.grant_type() == CollectionTileGrant ? CosmeticType_Tile : CosmeticType_Avatar;
}

bool CanBeGranted(const CosmeticComponent& cosmetic, CosmeticKind kind) {
    return cosmetic.type() == kind &&
           (kind == CosmeticType_Tile || (cosmetic.can_purchase_in_inventory() && !cosmetic.is_lto()));
}

int DayOfYear(Time now) {
    const std::chrono::sys_days today{std::chrono::days(platform::DayIndex(now))};
    const std::chrono::year_month_day date(today);
    return int((today - std::chrono::sys_days(date.year() / 1 / 1)).count()) + 1;
}

void GrantCosmetic(LivePlayer& player, const Grant& grant, Time now, const GrantContext&, GrantResult& result) {
    if (UnlockCosmetic(player, KindOf(grant), grant.grant_subject_id(), now).successful()) result.Add(grant);
}

void GrantCosmeticParts(LivePlayer& player, const Grant& grant, Time now, const GrantContext&, GrantResult&) {
    const int etid = grant.grant_subject_id();
    const auto* cosmetic = FindComponent<CosmeticComponent>(player, etid);
    if (!cosmetic || cosmetic->num_parts_required() <= 0) return;
    int& parts = (*player.record.mutable_cosmetic_state()->mutable_parts_inventory())[etid];
    parts += grant.grant_amount();
    if (parts >= cosmetic->num_parts_required()) UnlockCosmetic(player, cosmetic->type(), etid, now);
}

std::vector<Grant> MakeTileGrants(int etid) {
    return etid > 0 ? std::vector{MakeGrant(CollectionTileGrant, etid, 1)} : std::vector<Grant>();
}

std::vector<Grant> ResolveAnyCosmeticGrant(const LivePlayer& player, const Grant& grant, Time now) {
    return {AssignCosmetic(player, grant, now)};
}

std::vector<Grant> ResolveShopTileGrant(const LivePlayer& player, const Grant&, Time) {
    return MakeTileGrants(player.record.shop_tile_state().premium_tile_etid());
}

std::vector<Grant> ResolveFixedShopTileGrant(const LivePlayer& player, const Grant& grant, Time) {
    const auto* shop = FindComponent<ShopTileComponent>(player, KnownETs::FeatureShopTile);
    if (!shop) return {};
    const std::array tiles{shop->iap_review_premium_etid_01(), shop->iap_review_premium_etid_02(),
                           shop->iap_review_premium_etid_03(), shop->iap_review_premium_etid_04()};
    const int number = grant.grant_amount();
    return number >= 1 && number <= int(tiles.size()) ? MakeTileGrants(tiles[number - 1]) : std::vector<Grant>();
}

} // namespace

Grant AssignCosmetic(const LivePlayer& player, Grant grant, Time now) {
    const bool isTile = grant.grant_type() == CollectionTileGrant;
    if ((!isTile && grant.grant_type() != CollectionAvatarGrant) || grant.grant_subject_id() != 0) return grant;

    std::vector<int> candidates;
    for (const EntityTemplate* record : player.Templates().GetEntityTemplatesByTag(Cosmetic)) {
        const auto* cosmetic = FindComponent<CosmeticComponent>(record);
        if (cosmetic && CanBeGranted(*cosmetic, KindOf(grant)) &&
            !OwnsCosmetic(player, KindOf(grant), record->entity_template_id()) &&
            CheckRequirements(cosmetic->requirements(), player, now))
            candidates.push_back(record->entity_template_id());
    }
    if (candidates.empty())
        return MakeGrant(ExpiringResourceGrant, isTile ? KnownETs::PowerUpSwap : KnownETs::PowerUpTimeExtend, 5,
                         3 * 60 * 60);
    client::Random random(DayOfYear(now));
    grant.set_grant_subject_id(client::PickRandom(candidates, random));
    return grant;
}

void RegisterCosmeticGrants() {
    RegisterGrant(CollectionTileGrant, GrantCosmetic);
    RegisterGrant(CollectionAvatarGrant, GrantCosmetic);
    RegisterGrant(CosmeticPartGrant, GrantCosmeticParts);
    RegisterGrantResolver(CollectionTileGrant, ResolveAnyCosmeticGrant);
    RegisterGrantResolver(CollectionAvatarGrant, ResolveAnyCosmeticGrant);
    RegisterGrantResolver(ShopTilePremiumGrant, ResolveShopTileGrant);
    RegisterGrantResolver(ShopTilePremiumGrantIapReview, ResolveFixedShopTileGrant);
}

} // namespace game

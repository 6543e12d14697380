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

bool MayBeGiven(const CosmeticComponent& cosmetic, CosmeticKind kind) {
    return cosmetic.type() == kind &&
           (kind == CosmeticType_Tile || (cosmetic.can_purchase_in_inventory() && !cosmetic.is_lto()));
}

int DayOfYear(Time now) {
    const std::chrono::sys_days today{std::chrono::days(platform::DayIndex(now))};
    const std::chrono::year_month_day date(today);
    return int((today - std::chrono::sys_days(date.year() / 1 / 1)).count()) + 1;
}

/// Adds a tile to what the player has got, whether he had it already or not.
void GiveTile(LivePlayer& player, int tileEtid, Time now, GrantResult& result) {
    UnlockCosmetic(player, CosmeticType_Tile, tileEtid, now);
    result.Add(MakeGrant(CollectionTileGrant, tileEtid, 1));
}

void GiveCosmetic(LivePlayer& player, const Grant& grant, Time now, const GrantContext& why, GrantResult& result) {
    const Grant assigned = AssignCosmetic(player, grant, now);
    if (assigned.grant_type() != grant.grant_type())
        ProcessGrant(player, assigned, now, why, result);
    else if (UnlockCosmetic(player, KindOf(grant), assigned.grant_subject_id(), now).successful())
        result.Add(assigned);
}

void GiveParts(LivePlayer& player, const Grant& grant, Time now, const GrantContext&, GrantResult&) {
    const int etid = grant.grant_subject_id();
    const auto* cosmetic = FindComponent<CosmeticComponent>(player, etid);
    if (!cosmetic || cosmetic->num_parts_required() <= 0) return;
    int& parts = (*player.record.mutable_cosmetic_state()->mutable_parts_inventory())[etid];
    parts += grant.grant_amount();
    if (parts >= cosmetic->num_parts_required()) UnlockCosmetic(player, cosmetic->type(), etid, now);
}

void GiveShopTile(LivePlayer& player, const Grant&, Time now, const GrantContext&, GrantResult& result) {
    if (const int tile = player.record.shop_tile_state().premium_tile_etid(); tile > 0)
        GiveTile(player, tile, now, result);
}

void GiveFixedShopTile(LivePlayer& player, const Grant& grant, Time now, const GrantContext&, GrantResult& result) {
    const auto* shop = FindComponent<ShopTileComponent>(player, KnownETs::FeatureShopTile);
    if (!shop) return;
    const std::array tiles{shop->iap_review_premium_etid_01(), shop->iap_review_premium_etid_02(),
                           shop->iap_review_premium_etid_03(), shop->iap_review_premium_etid_04()};
    const int number = grant.grant_amount();
    if (number >= 1 && number <= int(tiles.size())) GiveTile(player, tiles[number - 1], now, result);
}

} // namespace

Grant AssignCosmetic(const LivePlayer& player, Grant grant, Time now) {
    const bool isTile = grant.grant_type() == CollectionTileGrant;
    if ((!isTile && grant.grant_type() != CollectionAvatarGrant) || grant.grant_subject_id() != 0) return grant;

    std::vector<int> candidates;
    for (const EntityTemplate* record : player.Templates().GetEntityTemplatesByTag(Cosmetic)) {
        const auto* cosmetic = FindComponent<CosmeticComponent>(record);
        if (cosmetic && MayBeGiven(*cosmetic, KindOf(grant)) &&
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

void GiveCosmeticGrants() {
    GiveGrant(CollectionTileGrant, GiveCosmetic);
    GiveGrant(CollectionAvatarGrant, GiveCosmetic);
    GiveGrant(CosmeticPartGrant, GiveParts);
    GiveGrant(ShopTilePremiumGrant, GiveShopTile);
    GiveGrant(ShopTilePremiumGrantIapReview, GiveFixedShopTile);
}

} // namespace game

#include "ui/RewardLook.h"

#include "app/GameState.h"
#include "app/util/Culture.h"
#include "platform/core/Log.h"
#include "state/ET.h"
#include "state/FeatureHooks.h"
#include "state/LivePlayer.h"
#include "state/Purchases.h"
#include "ui/Loc.h"
#include "ui/widgets/AvatarFrameWidget.h"

namespace client {

namespace {

game::AssetRef MakeAssetRef(const char* path) {
    game::AssetRef picture;
    picture.set_path(path);
    return picture;
}

std::optional<RewardLook> CosmeticLook(int etid, const game::AssetRef& (game::CosmeticComponent::*icon)() const,
                                       const char* defaultNameKey) {
    const auto* cosmetic = ET::Find<game::CosmeticComponent>(etid);
    if (!cosmetic || (cosmetic->*icon)().path().empty()) {
        logger.Error("The cosmetic {} {}", etid, cosmetic ? "has no icon" : "does not exist");
        return {};
    }
    return RewardLook{.Icon = (cosmetic->*icon)(),
                      .Etid = etid,
                      .Text = cosmetic->has_display_name() ? Loc::alize(cosmetic->display_name())
                                                           : Loc::alize(game::General, defaultNameKey)};
}

std::optional<RewardLook> TileLook(int etid) {
    auto look = CosmeticLook(etid, &game::CosmeticComponent::tile_icon, "cosmetic_inventory_tile");
    if (look) look->IsTile = true;
    return look;
}

/// Returns the id of one of the four tile styles that the app store's reviewers can buy. `number` counts from 1.
/// Returns 0 for other numbers.
int ReviewTile(int number) {
    const auto* shop = ET::Find<game::ShopTileComponent>(game::KnownETs::FeatureShopTile);
    if (!shop) return 0;
    switch (number) {
    case 1: return shop->iap_review_premium_etid_01();
    case 2: return shop->iap_review_premium_etid_02();
    case 3: return shop->iap_review_premium_etid_03();
    case 4: return shop->iap_review_premium_etid_04();
    default: return 0;
    }
}

std::optional<RewardLook> IfPositive(int amount, RewardLook look) {
    return amount > 0 ? std::optional(std::move(look)) : std::nullopt;
}

} // namespace

void RewardLook::ShowIcon(const IconSlot& slot, bool preferHeroIcon) const {
    if (IsAvatar) {
        platform::Node* framed = SetIcon(slot, MakeAssetRef("UI/Cosmetics/Avatars/_Frame"));
        if (auto* frame = framed ? framed->Get<AvatarFrameWidget>() : nullptr) frame->Set(Icon);
    } else if (IsTile)
        SetTileIcon(slot, Icon);
    else if (!Icon.path().empty())
        SetIcon(slot, Icon);
    else if (preferHeroIcon)
        SetHeroIcon(slot, Etid);
    else
        SetIcon(slot, Etid);
}

std::string AdFreeText(int minutes) {
    const int days = minutes / (24 * 60), hours = minutes / 60;
    const auto text = [](const char* key, int amount) {
        return Loc::alize(game::Shop, key, {{"amount", FormatNumber(amount)}});
    };
    if (days > 0) return text(days > 1 ? "add_free_duration_days" : "add_free_duration_day", days);
    if (hours > 0) return text(hours > 1 ? "add_free_duration_hours" : "add_free_duration_hour", hours);
    return text("add_free_duration_minutes", minutes);
}

std::string AmountText(std::int64_t amount) { return "x" + FormatNumber(amount); }

std::optional<RewardLook> LookOf(const game::Grant& grant) {
    const int subject = grant.grant_subject_id(), amount = grant.grant_amount();
    switch (grant.grant_type()) {
    case game::ResourceGrant:
        return RewardLook{.Icon = grant.override_icon(), .Etid = subject, .Text = AmountText(amount)};
    case game::RandomResourceGrant:
        return RewardLook{.Etid = subject, .Text = fmt::format("{}-{}", grant.min_amount(), grant.max_amount())};
    case game::ExpiringResourceGrant:
        return RewardLook{.Etid = subject, .Text = AmountText(amount), .Seconds = grant.expiring_seconds()};
    case game::DiscountedResourceGrant:
        return RewardLook{.Etid = subject,
                          .Text = Loc::alize(game::General, "percentage_off", {{"num", FormatNumber(amount)}}),
                          .Discount = amount,
                          .Seconds = grant.expiring_seconds()};
    case game::ExtendAdFreeGrant:
        return RewardLook{.Icon = MakeAssetRef("UI/Icons/Resource/AdFreeIcon"),
                          .Text = GameState::Player && game::IsSubscriber(*GameState::Player)
                                      ? Loc::alize(game::Shop, "ad_free_for_later", {{"time", AdFreeText(amount)}})
                                      : AdFreeText(amount)};
    case game::LeagueBoosterGrant:
        return RewardLook{.Icon = MakeAssetRef("UI/Icons/Resource/LeagueBoosterIcon"),
                          .Etid = game::KnownETs::ResourceLeagueCups,
                          .Text = Loc::alize(game::General, "booster"),
                          .Seconds = grant.expiring_seconds()};
    case game::LeagueScoreGrant: {
        const int points = grant.grant_subject().empty()
                               ? amount
                               : game::FeatureHooks::GetLeaguePointsForAction(grant.grant_subject(), 1);
        return IfPositive(points, {.Etid = game::KnownETs::ResourceLeagueCups, .Text = AmountText(points)});
    }
    case game::CollectionCurrencyGrant: {
        const int etid = game::FeatureHooks::GetCollectionCurrencyEtid();
        return IfPositive(etid, {.Etid = etid, .Text = AmountText(amount)});
    }
    case game::CollectionTileGrant: return TileLook(subject);
    case game::CollectionAvatarGrant: {
        auto look = CosmeticLook(subject, &game::CosmeticComponent::avatar_icon, "cosmetic_inventory_avatar");
        if (look) look->IsAvatar = true;
        return look;
    }
    case game::ShopTilePremiumGrant: {
        const int etid = GameState::Player ? GameState::Player->record.shop_tile_state().premium_tile_etid() : 0;
        return etid > 0 ? TileLook(etid) : std::nullopt;
    }
    case game::ShopTilePremiumGrantIapReview: {
        const int etid = ReviewTile(amount);
        return etid > 0 ? TileLook(etid) : std::nullopt;
    }
    case game::ProfilePictureUnlockGrant:
        return RewardLook{.Icon = MakeAssetRef("UI/Icons/FtueUnlockingFeatures/CustomProfilePicture"),
                          .Text = Loc::alize(game::Embedded, "custom_avatar")};
    case game::PrizeWheelSpinGrant:
        return RewardLook{.Icon = MakeAssetRef("UI/Icons/FtueUnlockingFeatures/PrizeWheel"),
                          .Text = Loc::alize(game::Embedded, "free_spin")};
    case game::RewardPassGrant:
        return RewardLook{.Etid = game::KnownETs::RewardPassResource, .Text = Loc::alize("reward_pass_premium")};
    default: return {};
    }
}

std::string NameOf(const game::Grant& grant) {
    const auto look = LookOf(grant);
    const bool hasName = look && look->Etid && ET::Find<game::ResourceComponent>(look->Etid);
    return hasName ? Loc::GetFriendlyName(*ET::Get(look->Etid), grant.grant_amount()) : "";
}

std::string RewardTimeText(int seconds) { return fmt::format("{}:00", seconds / 60); }

} // namespace client

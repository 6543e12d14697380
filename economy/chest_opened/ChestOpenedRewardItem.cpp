#include "economy/chest_opened/ChestOpenedRewardItem.h"

#include "app/util/Culture.h"
#include "content/ET.h"
#include "state/FeatureHooks.h"
#include "ui/SafeSetExtensions.h"

namespace client {

namespace {

/// What there is to see of a reward.
struct Look {
    int resource = 0; // gives the picture and the name
    std::string amount = {};
    std::string time = {}; // how long it lasts, if it ends
    std::string discount = {};
    bool isBoost = false;
};

std::string Minutes(int seconds) { return fmt::format("{}:00", seconds / 60); }

std::string BoosterTime(int seconds) {
    if (seconds <= 3600) return Minutes(seconds);
    return Loc::alize(game::General, "reward_booster_hours", {{"hours", std::to_string(seconds / 3600)}});
}

std::optional<Look> LookOf(const game::Grant& grant, bool includeAmtX) {
    const int subject = grant.grant_subject_id(), lasts = grant.expiring_seconds();
    const auto amount = [&](int number) { return (includeAmtX ? "x" : "") + FormatNumber(number); };
    switch (grant.grant_type()) {
    case game::ResourceGrant: return Look{subject, amount(grant.grant_amount())};
    case game::RandomResourceGrant: return Look{subject, fmt::format("{}-{}", grant.min_amount(), grant.max_amount())};
    case game::ExpiringResourceGrant: return Look{subject, amount(grant.grant_amount()), Minutes(lasts)};
    case game::DiscountedResourceGrant:
        return Look{.resource = subject, .time = Minutes(lasts), .discount = FormatNumber(grant.grant_amount()) + "%"};
    case game::LeagueBoosterGrant:
        return Look{.resource = game::KnownETs::ResourceLeagueCups, .time = BoosterTime(lasts), .isBoost = true};
    case game::CollectionCurrencyGrant: {
        const int etid = game::FeatureHooks::GetCollectionCurrencyEtid();
        return etid > 0 ? std::optional(Look{etid, amount(grant.grant_amount())}) : std::nullopt;
    }
    case game::LeagueScoreGrant: {
        const int points = game::FeatureHooks::GetLeaguePointsForAction(grant.grant_subject());
        return points > 0 ? std::optional(Look{game::KnownETs::ResourceLeagueCups, amount(points)}) : std::nullopt;
    }
    default: return {};
    }
}

} // namespace

void ChestOpenedRewardItem::Describe(platform::Description& d) {
    using Item = ChestOpenedRewardItem;
    d.Bind<&Item::amountText, &Item::iconImage>();
    d.Optional<&Item::headerText, &Item::amountText2, &Item::discountText, &Item::timerText, &Item::iconImage2,
               &Item::discountContainer, &Item::normalBackground, &Item::timeLimitedBackground, &Item::timerContainer,
               &Item::boostIcon>();
}

bool ChestOpenedRewardItem::CanShow(const game::Grant& grant) { return LookOf(grant, false).has_value(); }

bool ChestOpenedRewardItem::Render(const game::Grant& grant, bool includeAmtX) {
    const auto look = LookOf(grant, includeAmtX);
    const bool ends = look && !look->time.empty();
    SafeSetActive(normalBackground, look && !ends);
    SafeSetActive(std::array{timeLimitedBackground, timerContainer}, ends);
    SafeSetActive(discountContainer, look && !look->discount.empty());
    SafeSetActive(std::array{amountText, amountText2}, look && !look->amount.empty());
    SafeSetActive(boostIcon, look && look->isBoost);
    if (!look) return false;

    SafeSetText(std::array{amountText, amountText2}, look->amount);
    SafeSetText(timerText, look->time);
    SafeSetText(discountText, look->discount);
    SafeSetText(headerText, game::Resources, game::ET::GetName(look->resource) + "_plural");
    for (const auto& icon : {iconImage, iconImage2}) SetIcon(icon, look->resource);
    return true;
}

void ChestOpenedRewardItem::PopulateItemsFromGrants(std::span<const platform::Ref<ChestOpenedRewardItem>> items,
                                                    std::span<const game::Grant> grants, bool includeAmtX) {
    auto grant = grants.begin();
    for (const auto& item : items) {
        grant = std::find_if(grant, grants.end(), CanShow);
        SafeSetActive(item, grant != grants.end());
        if (grant != grants.end() && item) item->Render(*grant++, includeAmtX);
    }
}

void ChestOpenedRewardListItem::Describe(platform::Description& d) {
    ListCellItem::Describe(d);
    d.Bind<&ChestOpenedRewardListItem::RewardItem>();
}

void ChestOpenedRewardListItem::OnNewDataReceived() {
    RewardItem->node->SetActive(RewardItem->Render(DataAs<ChestOpenedRewardListItemData>().Grant, true));
}

} // namespace client

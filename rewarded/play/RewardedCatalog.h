#pragma once

#include "app/util/Json.h"
#include "state/Requirements.h"

namespace client {

/// Something that a partner pays for, such as reaching a level of his game.
struct RewardedOffer {
    std::int64_t AppId = 0, Id = 0;
    std::string Description;
    int Coins = 0;           ///< that the service pays for it
    int DurationSeconds = 0; ///< that there are for it, from when the player first saw it
    bool IsHidden = false;
    game::RequirementSet Requirements;
};

/// A partner's game, or this one.
struct RewardedApp {
    std::int64_t Id = 0;
    std::int64_t TarnwickAppId = -1; ///< whose offers these are, for the maker's own games
    std::string Name, AndroidClickUrl;
    game::RequirementSet Requirements;
    std::vector<RewardedOffer> Offers;
};

using RewardedCatalog = std::vector<RewardedApp>;
/// Apps and offers that cannot be read are logged and left out.
RewardedCatalog ParseRewardedCatalog(const json::array& apps, const game::LivePlayer* player);

/// A gift card.
struct GiftCard {
    std::string ProductId, Name, LogoUrl; ///< without a picture the address is empty
    int MinPennies = 0, MaxPennies = 0;
};

/// A way to have money paid out in which the player chooses later what he gets, or gives it away.
struct PayoutCampaign {
    std::string Id;
    int MinPennies = 0;
};

/// How coins become money, and how that is paid out.
struct RewardedPlayConfig {
    int CoinsPerPenny = 0;
    bool UseCustomProductIcons = false;
    PayoutCampaign AnyCard, Donation;
    std::vector<GiftCard> Cards;

    /// What so many coins are worth; nothing as long as there is no rate.
    int PenniesFor(std::int64_t coins) const;
    /// None when any part is missing: half a price list is none.
    static std::optional<RewardedPlayConfig> Parse(const json::object& members);
};

} // namespace client

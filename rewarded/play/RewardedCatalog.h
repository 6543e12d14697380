#pragma once

#include "app/util/Json.h"
#include "state/Requirements.h"

namespace client {

/// A task that a partner pays for, such as reaching a level in the partner's game.
struct RewardedOffer {
    std::int64_t AppId = 0, Id = 0;
    std::string Description;
    int Coins = 0;           ///< in the service's currency, see PenniesFor
    int DurationSeconds = 0; ///< time limit, from when the player first saw the offer
    bool IsHidden = false;
    game::RequirementSet Requirements;
};

/// A partner's game, or this one.
struct RewardedApp {
    std::int64_t Id = 0;
    std::int64_t TarnwickAppId = -1; ///< app id of the maker's own games; -1 for others
    std::string Name, AndroidClickUrl;
    game::RequirementSet Requirements;
    std::vector<RewardedOffer> Offers;
};

using RewardedCatalog = std::vector<RewardedApp>;
/// Logs and skips apps and offers that are invalid.
RewardedCatalog ParseRewardedCatalog(const json::array& apps, const game::LivePlayer* player);

struct GiftCard {
    std::string ProductId, Name, LogoUrl; ///< `LogoUrl` is empty if there is no picture
    int MinPennies = 0, MaxPennies = 0;
};

/// A payout for which the player chooses a card later, or a donation.
struct PayoutCampaign {
    std::string Id;
    int MinPennies = 0;
};

/// The exchange rate of coins, and the payout options.
struct RewardedPlayConfig {
    int CoinsPerPenny = 0;
    bool UseCustomProductIcons = false;
    PayoutCampaign AnyCard, Donation;
    std::vector<GiftCard> Cards;

    /// Returns the value of the coins in cents; 0 while there is no exchange rate.
    int PenniesFor(std::int64_t coins) const;
    /// Returns none if any part is missing or invalid.
    static std::optional<RewardedPlayConfig> Parse(const json::object& members);
};

} // namespace client

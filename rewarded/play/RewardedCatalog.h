#pragma once

#include "app/util/Json.h"
#include "state/Requirements.h"

namespace client {

/// A task for which the player is paid, such as reaching a level in a partner's game.
struct RewardedOffer {
    std::int64_t AppId = 0, Id = 0;
    std::string Description;
    int Coins = 0;           ///< payment in the service's own currency; PenniesFor converts it to cents
    int DurationSeconds = 0; ///< time limit in seconds, from when the player first saw the offer
    bool IsHidden = false;
    game::RequirementSet Requirements;
};

/// A game that has offers: this game, or one of a partner.
struct RewardedApp {
    std::int64_t Id = 0;
    std::int64_t TarnwickAppId = -1; ///< app id of a game by Tarnwick, the maker of this game; -1 for games of partners
    std::string Name, AndroidClickUrl;
    game::RequirementSet Requirements;
    std::vector<RewardedOffer> Offers;
};

using RewardedCatalog = std::vector<RewardedApp>;
/// Parses the games and their offers. Logs and skips those that are invalid.
RewardedCatalog ParseRewardedCatalog(const json::array& apps, const game::LivePlayer* player);

struct GiftCard {
    std::string ProductId, Name, LogoUrl; ///< `LogoUrl` is empty if there is no picture
    int MinPennies = 0, MaxPennies = 0;
};

/// A payout without a particular gift card: the player chooses any card, or donates the money.
struct PayoutCampaign {
    std::string Id;
    int MinPennies = 0;
};

/// The exchange rate of the service's coins, and the payout options.
struct RewardedPlayConfig {
    int CoinsPerPenny = 0;
    bool UseCustomProductIcons = false;
    PayoutCampaign AnyCard, Donation;
    std::vector<GiftCard> Cards;

    /// Returns the value of the coins in cents. Returns 0 if the exchange rate is unknown.
    int PenniesFor(std::int64_t coins) const;
    /// Parses the configuration. Returns none if a part of it is missing or invalid.
    static std::optional<RewardedPlayConfig> Parse(const json::object& members);
};

} // namespace client

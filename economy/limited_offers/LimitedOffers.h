#pragma once

#include "state/Commands.h"

namespace game {

// Limited-time offers (LTO). The content defines when an offer may run. The player's record stores the last run of each
// offer.

/// Whether the offer may start now. Checks its requirements, its dates, whether it may run again, the cooldown since
/// its last run, and whether it or another offer of its group is running.
bool CanStartLto(const LivePlayer& player, int ltoEtid, Time now);
/// Whether an offer may start now without an action of the player.
bool CanAutoStartLto(const LivePlayer& player, int ltoEtid, Time now);
/// Returns when the offer would end if it started now. None for an offer without an end, which cannot start.
std::optional<Time> EndOfLtoRun(const LimitedTimeOfferComponent& offer, Time now);

/// Whether the offer has started and is not marked as finished. Also true if its time is over but the mark is not set
/// yet.
bool IsLtoActive(const Player& player, int ltoEtid);
/// Whether the offer's time is over, or it has never run. Does not depend on whether it is marked as finished.
bool HasLtoExpired(const LivePlayer& player, int ltoEtid, Time now);
/// Returns all offers, sorted by display priority. If several offers of one group may start, the first in this order
/// does.
std::vector<const EntityTemplate*> GetAllLtos(const LivePlayer& player);
/// Returns the offers that have started and are not marked as finished, sorted by display priority.
std::vector<const EntityTemplate*> GetActiveLtos(const LivePlayer& player);
/// Returns the product that the offer sells now; 0 if the player has bought all of the offer's products.
int GetLtoProduct(const LimitedTimeOfferComponent& offer, const LTOState& state);
/// Returns the first offer of GetActiveLtos that sells the product now, or will sell it after its other products; 0 for
/// none.
int FindLtoSelling(const LivePlayer& player, int productEtid);
/// Returns the product that should be sold instead of this one, so that the same contents never have two prices.
/// Considers the products of running offers and the bundle for new players. Chooses the cheapest one that gives at
/// least as much for the same price or less. Returns `productEtid` if there is none.
int FindBestDeal(const LivePlayer& player, int productEtid, Time now);
/// Whether `productEtid` gives at least everything that `otherEtid` gives, apart from one-time bonuses.
bool GivesAsMuch(const LivePlayer& player, int productEtid, int otherEtid);

PlayerCommand CreateStartLTOCommand(int ltoEtid);
/// Records that an offer was bought or that its time is over. Marks it as finished, unless it was bought and can be
/// bought several times.
PlayerCommand CreateMarkLTOCompleteCommand(int ltoEtid, bool didPurchase);
/// Records which product the player has bought, for an offer with several products.
PlayerCommand CreateMarkLTOEtidPurchasedCommand(int ltoEtid, int productEtid);
void AddLimitedOfferCommands(CommandTable& commands);

} // namespace game

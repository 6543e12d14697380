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

/// Whether the player's record lists the offer as running. An offer whose time is over stays listed until
/// CreateMarkLTOCompleteCommand marks it as finished.
bool IsLtoActive(const Player& player, int ltoEtid);
/// Whether the offer's time is over, or it has never run. Does not depend on whether it is marked as finished.
bool HasLtoExpired(const LivePlayer& player, int ltoEtid, Time now);
/// Returns all offers, sorted by display priority. Only one offer of a group can run at a time. If several of them may
/// start, the first one in this order starts.
std::vector<const EntityTemplate*> GetAllLtos(const LivePlayer& player);
/// Returns the offers that have started and are not marked as finished, sorted by display priority.
std::vector<const EntityTemplate*> GetActiveLtos(const LivePlayer& player);
/// Returns the product that the offer sells now; 0 if the player has bought all of the offer's products.
int GetLtoProduct(const LimitedTimeOfferComponent& offer, const LTOState& state);
/// Returns the id of the first active offer from which the player can still buy the product; 0 if there is none. An
/// offer with several products sells them one after the other, so this product may not be on sale yet.
int FindLtoSelling(const LivePlayer& player, int productEtid);
/// Returns the product that the game should sell instead of `productEtid`, so that the same contents never have two
/// prices. A running offer, or the bundle for new players, may give at least as much for the same price or less.
/// Returns the cheapest such product; `productEtid` if there is none.
int FindBestDeal(const LivePlayer& player, int productEtid, Time now);
/// Whether `productEtid` gives at least everything that `otherEtid` gives, apart from one-time bonuses.
bool GivesAsMuch(const LivePlayer& player, int productEtid, int otherEtid);

PlayerCommand CreateStartLTOCommand(int ltoEtid);
/// Run this command when the player has bought the offer, or when its time is over. It marks the offer as finished.
/// Only an offer that can be bought several times goes on after a purchase.
PlayerCommand CreateMarkLTOCompleteCommand(int ltoEtid, bool didPurchase);
/// Records which product the player has bought, for an offer with several products.
PlayerCommand CreateMarkLTOEtidPurchasedCommand(int ltoEtid, int productEtid);
void AddLimitedOfferCommands(CommandTable& commands);

} // namespace game

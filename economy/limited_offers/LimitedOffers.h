#pragma once

#include "state/Commands.h"

namespace game {

// Limited-time offers (LTO). The content defines when an offer may run. The player's record stores the last run of each
// offer.

bool CanStartLto(const LivePlayer& player, int ltoEtid, Time now);
/// Whether an offer may start now without an action of the player.
bool CanAutoStartLto(const LivePlayer& player, int ltoEtid, Time now);
/// Returns when the offer would end if it started now. None for an offer without an end, which cannot start.
std::optional<Time> EndOfLtoRun(const LimitedTimeOfferComponent& offer, Time now);

/// Whether the offer has started and is not marked as finished. This does not depend on whether the offer's time is
/// over.
bool IsLtoActive(const Player& player, int ltoEtid);
/// Whether the offer's time is over, or it has never run. Does not depend on whether it is marked as finished.
bool HasLtoExpired(const LivePlayer& player, int ltoEtid, Time now);
/// Returns all offers, sorted by display priority.
std::vector<const EntityTemplate*> GetAllLtos(const LivePlayer& player);
/// Returns the offers that have started and are not marked as finished, sorted by display priority.
std::vector<const EntityTemplate*> GetActiveLtos(const LivePlayer& player);
/// Returns the product that the offer sells now; 0 if the player has bought all of the offer's products.
int GetLtoProduct(const LimitedTimeOfferComponent& offer, const LTOState& state);
/// Returns the id of the first active offer from which the player can still buy the product; 0 if there is none.
int FindLtoSelling(const LivePlayer& player, int productEtid);
/// Returns the cheapest special offer that gives at least as much as `productEtid` and does not cost more. If there is
/// none, returns `productEtid`.
int FindBestDeal(const LivePlayer& player, int productEtid, Time now);
/// Whether `productEtid` gives at least everything that `otherEtid` gives. Grants with requirements, such as one-time
/// bonuses, are not compared.
bool GivesAsMuch(const LivePlayer& player, int productEtid, int otherEtid);

PlayerCommand CreateStartLTOCommand(int ltoEtid);
/// Records that the player has bought the offer, or that its time is over.
PlayerCommand CreateMarkLTOCompleteCommand(int ltoEtid, bool didPurchase);
/// Records which product the player has bought, for an offer with several products.
PlayerCommand CreateMarkLTOEtidPurchasedCommand(int ltoEtid, int productEtid);
void AddLimitedOfferCommands(CommandTable& commands);

} // namespace game

#pragma once

#include "state/Commands.h"

namespace game {

// Limited-time offers (LTO). The content defines when an offer may run; the player's record keeps the last run of each.

/// Whether a run may begin now: checks the requirements, the group, the dates and the cooldown since the last run.
bool CanStartLto(const LivePlayer& player, int ltoEtid, Time now);
/// Whether an offer that begins automatically may do so now.
bool CanAutoStartLto(const LivePlayer& player, int ltoEtid, Time now);
/// Returns when a run that begins now would end; none for an offer without an end, which cannot begin.
std::optional<Time> EndOfLtoRun(const LimitedTimeOfferComponent& offer, Time now);

/// Whether the run is not marked as finished yet, even if its time is over.
bool IsLtoActive(const Player& player, int ltoEtid);
/// Whether the run's time is over, even if it is not marked as finished yet.
bool HasLtoRunOut(const LivePlayer& player, int ltoEtid, Time now);
/// Returns all offers by display priority. Of each group, the first that may begin does so.
std::vector<const EntityTemplate*> AllLtos(const LivePlayer& player);
/// Returns the running offers by display priority.
std::vector<const EntityTemplate*> GetActiveLtos(const LivePlayer& player);
/// Returns the product that the offer sells now; 0 if the player has bought all of them.
int GetLtoProduct(const LimitedTimeOfferComponent& offer, const LTOState& state);
/// Returns the first running offer that sells the product; 0 for none.
int FindLtoSelling(const LivePlayer& player, int productEtid);
/// Returns the product to sell instead of this one, so that nothing has two prices at once: the cheapest one of a
/// running offer, or the bundle for new players, that gives at least as much for the same price or less. The product
/// itself if there is none.
int FindBestDeal(const LivePlayer& player, int productEtid, Time now);
/// Whether the first product gives everything that the other gives, apart from one-time bonuses.
bool GivesAsMuch(const LivePlayer& player, int productEtid, int otherEtid);

PlayerCommand CreateStartLTOCommand(int ltoEtid);
/// Ends a run, after a purchase or when its time is over.
PlayerCommand CreateMarkLTOCompleteCommand(int ltoEtid, bool didPurchase);
/// Records the purchase of one product of an offer with several.
PlayerCommand CreateMarkLTOEtidPurchasedCommand(int ltoEtid, int productEtid);
void AddLimitedOfferCommands(CommandTable& commands);

} // namespace game

#pragma once

#include "state/Commands.h"

namespace game {

// Offers that run for a while. What may run when stands in their records; the player's record keeps the last run of
// each.

/// Whether a run may begin now: its requirements, its group, its days of the year, and the pause after the last one.
bool CanStartLto(const LivePlayer& player, int ltoEtid, Time now);
/// Whether a run may begin now of an offer that begins by itself.
bool CanAutoStartLto(const LivePlayer& player, int ltoEtid, Time now);
/// When a run that begins now would end; none for an offer that says nothing about that, which cannot begin.
std::optional<Time> EndOfLtoRun(const LimitedTimeOfferComponent& offer, Time now);

/// Not over yet; it may have run out a moment ago.
bool IsLtoActive(const Player& player, int ltoEtid);
/// Its time is over, though its run may not have ended yet.
bool HasLtoRunOut(const LivePlayer& player, int ltoEtid, Time now);
/// All that there are, in the order in which they are shown: of a group the first begins.
std::vector<const EntityTemplate*> AllLtos(const LivePlayer& player);
/// The offers that run, in the order in which they are shown.
std::vector<const EntityTemplate*> GetActiveLtos(const LivePlayer& player);
/// What the player would buy there now; 0 once he has bought all of it.
int GetLtoProduct(const LimitedTimeOfferComponent& offer, const LTOState& state);
/// The first offer that sells this product now; 0 for none.
int FindLtoSelling(const LivePlayer& player, int productEtid);
/// What to sell in place of a product: one of a running offer, or the bundle for new players, that gives as much for
/// less money or more for the same. Else the product itself. So nothing has two prices at once.
int FindBestDeal(const LivePlayer& player, int productEtid, Time now);
/// Whether who buys the first product gets all that the other gives, what comes once only aside.
bool GivesAsMuch(const LivePlayer& player, int productEtid, int otherEtid);

PlayerCommand CreateStartLTOCommand(int ltoEtid);
/// Ends a run: bought, or just over.
PlayerCommand CreateMarkLTOCompleteCommand(int ltoEtid, bool didPurchase);
/// One product of an offer of several was bought.
PlayerCommand CreateMarkLTOEtidPurchasedCommand(int ltoEtid, int productEtid);
void AddLimitedOfferCommands(CommandTable& commands);

} // namespace game

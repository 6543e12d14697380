#pragma once

#include "state/Commands.h"

namespace game {

/// The prizes that a wheel shows to the player, in display order.
struct PrizeWheelItems {
    std::vector<PrizeWheelItem> Items;
    int FirstSpinPrizeIndex = -1; // index of the prize that the first spin wins; -1 if it is random
};
/// Returns the prizes that a wheel shows to this player. Multiplies their amounts by `multiplier` if it is above 0.
PrizeWheelItems GetPrizeWheelItems(const PrizeWheelComponent& wheel, const LivePlayer& player, Time now,
                                   float multiplier = -1);
/// Returns the factor by which the amounts of the prizes are multiplied; -1 if they do not change. The factor is higher
/// if the last loaded rewarded video brings more revenue.
float GetPrizeWheelMultiplier(const LivePlayer& player);

/// Returns the probability of each item. Items with a chance of 0 share the remaining probability equally.
std::vector<double> GetProbabilities(std::span<const float> chances);
/// Draws a random index of `chances`, with the probabilities that GetProbabilities returns for them.
int ChooseByChance(LivePlayer& player, std::span<const float> chances);
/// Draws the index of the winning item. `items` must not be empty.
int ChooseWinningPrize(LivePlayer& player, std::span<const PrizeWheelItem> items);

/// A prize on a wheel; an `Etid` of 0 means no prize.
struct WheelPrize {
    int Etid = 0, Amount = 0;
    bool Is(const Grant& grant) const { return grant.grant_subject_id() == Etid && grant.grant_amount() == Amount; }
};
/// Creates a command that draws the prize of a spin, and raises a PrizeWheelRewardGrantedModelEvent with it. The
/// command does not grant the prize: the caller takes the payment and grants the prize, both in one batch.
PlayerCommand CreateSpinPrizeWheelCommand(int wheelEtid, WheelPrize forced = {}, WheelPrize avoided = {},
                                          float multiplier = -1);
void AddPrizeWheelCommands(CommandTable& commands);

} // namespace game

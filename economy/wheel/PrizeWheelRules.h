#pragma once

#include "state/Commands.h"

namespace game {

/// The prizes that a wheel shows to the player, in order. They stay the same as long as the player meets the same
/// requirements.
struct PrizeWheelItems {
    std::vector<PrizeWheelItem> Items;
    int FirstReward = -1; // index of the first spin's prize; -1 if it is random
};
/// Returns the items that the wheel shows to the player. Multiplies their amounts, unless `multiplier` is 0 or less.
PrizeWheelItems GetPrizeWheelItems(const PrizeWheelComponent& wheel, const LivePlayer& player, Time now,
                                   float multiplier = -1);
/// Returns the multiplier of the amounts, which depends on the CPM of the next video; -1 for none.
float GetPrizeWheelMultiplier(const LivePlayer& player);

/// Returns the probability of each item. Items with a chance of 0 share the remaining probability equally.
std::vector<double> GetProbabilities(std::span<const float> chances);
/// Draws an index, using the player's random numbers.
int ChooseByChance(LivePlayer& player, std::span<const float> chances);
/// Draws the index of the winning item. `items` must not be empty.
int ChooseWinningPrize(LivePlayer& player, std::span<const PrizeWheelItem> items);

/// Identifies a prize on a wheel; an `Etid` of 0 stands for none.
struct WheelPrize {
    int Etid = 0, Amount = 0;
    bool Is(const Grant& grant) const { return grant.grant_subject_id() == Etid && grant.grant_amount() == Amount; }
};
/// Draws the prize of a spin, and reports it with a PrizeWheelRewardGrantedModelEvent. The caller then takes the
/// payment and grants the prize in one batch.
PlayerCommand CreateSpinPrizeWheelCommand(int wheelEtid, WheelPrize forced = {}, WheelPrize avoided = {},
                                          float multiplier = -1);
void AddPrizeWheelCommands(CommandTable& commands);

} // namespace game

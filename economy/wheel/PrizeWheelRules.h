#pragma once

#include "state/Commands.h"

namespace game {

/// What a wheel shows to this player now, in its order: the same for as long as his requirements answer the same.
struct PrizeWheelItems {
    std::vector<PrizeWheelItem> Items;
    int FirstReward = -1; // what a first spin wins; -1: whatever chance says
};
/// Amounts grow with the multiplier; 0 and less leave them alone.
PrizeWheelItems GetPrizeWheelItems(const PrizeWheelComponent& wheel, const LivePlayer& player, Time now,
                                   float multiplier = -1);
/// The multiplier that watching many videos has earned the player; -1 for none.
float GetPrizeWheelMultiplier(const LivePlayer& player);

/// How often each wins, of 1: as its chance says. Those with 0 share what the others leave.
std::vector<double> SharesOf(std::span<const float> chances);
/// Rolls the player's dice for one of them.
int ChooseByChance(LivePlayer& player, std::span<const float> chances);
/// The list has at least one item.
int ChooseWinningPrize(LivePlayer& player, std::span<const PrizeWheelItem> items);

/// One prize among those of a wheel; a subject of 0 stands for none.
struct WheelPrize {
    int Etid = 0, Amount = 0;
    bool Is(const Grant& grant) const { return grant.grant_subject_id() == Etid && grant.grant_amount() == Amount; }
};
/// Decides what a spin wins and tells it with a PrizeWheelRewardGrantedModelEvent. Whoever offers the spin then takes
/// the payment and gives the prize, together.
PlayerCommand CreateSpinPrizeWheelCommand(int wheelEtid, WheelPrize forced = {}, WheelPrize avoided = {},
                                          float multiplier = -1);
void AddPrizeWheelCommands(CommandTable& commands);

} // namespace game

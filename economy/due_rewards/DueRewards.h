#pragma once

#include "ui/Features.h"
#include "ui/places/HomeEntries.h"

namespace client {

/// Something that the player has earned and that waits until he is at home: his place in a league, a day of a calendar.
struct DueReward {
    std::string icon;  // "Art/Icons/Trophy"
    std::string title; // what it is for, in his language
    /// Gives it, once, and says what it was. Nothing when it cannot be had now: then it goes on waiting.
    std::function<platform::Errand<std::vector<game::Grant>>()> claim;
    /// A dialog of its own, which claims it: opened when there is nothing else. Says whether there was anything to see.
    std::function<platform::Task<bool>()> openAlone = {};
};

/// A feature names what it has for the player, at its place among the prompts. Whatever is due when he arrives at home
/// opens in one dialog, a line each:
///
///     AddDueRewards(HomePrompt::PointsChest, [] {
///         std::vector<DueReward> due;
///         if (IsChestFull()) due.push_back({"Art/Icons/Chest", Loc::alize("points_chest"), &OpenChest});
///         return due;
///     });
///
/// Asked often, so it sends no request. `HomeEntries::promptIsDue` tells of one that comes up while he is there.
void AddDueRewards(HomePrompt place, std::function<std::vector<DueReward>()> find);
/// What only asks him something waits until he has them.
bool AreRewardsDue();

void RegisterDueRewards(Features& features);

} // namespace client

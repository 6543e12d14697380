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
    /// For something that ended, such as a tourney: how, which is known once it was claimed. It stands as the title
    /// then, and who has won nothing is told in the dialog of its own. Empty when it could not be claimed, or is
    /// no news to him.
    std::function<std::string()> outcome = {};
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
/// Several features may share a place. Asked often, so it sends no request. What comes up while he is there opens soon.
/// The place may have something else to tell when there are none.
void AddDueRewards(HomePrompt place, std::function<std::vector<DueReward>()> find, HomePrompter otherwise = {});
/// What only asks him something waits until he has them.
bool AreRewardsDue();
/// Where something has ended since this was asked last: he may be at home meanwhile.
std::optional<HomePrompt> FindNewEnding();

void RegisterDueRewards(Features& features);

} // namespace client

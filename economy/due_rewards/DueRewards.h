#pragma once

#include "ui/Features.h"
#include "ui/places/HomeEntries.h"

namespace client {

/// A reward that the player receives on returning to the home screen, for example for a place in a league.
struct DueReward {
    std::string icon;  // name of a sprite, such as "Art/Icons/Trophy"
    std::string title; // what the reward is for, localised
    /// Grants the reward once and returns the grants. Returns none if the claim fails; the reward then stays due.
    std::function<platform::DetachedTask<std::vector<game::Grant>>()> claim;
    /// Opens a dialog made for this reward, which also claims it. Used instead of the list of rewards if there is
    /// nothing else to show. Returns whether a dialog was shown.
    std::function<platform::Task<bool>()> openOwnDialog = {};
    /// Only for events that have ended: returns a text with the player's result, which is shown instead of `title`.
    /// Call it after `claim`. The result is shown even if the player won nothing. The text is empty if the claim
    /// failed, or if the player did not take part.
    std::function<std::string()> outcome = {};
};

/// Registers a function that finds the due rewards of a feature. When the player arrives on the home screen, the
/// rewards of all features open in one dialog, one line each:
///
///     AddDueRewards(HomePrompt::PointsChest, [] {
///         std::vector<DueReward> due;
///         if (IsChestFull()) due.push_back({"Art/Icons/Chest", Loc::alize("points_chest"), &OpenChest});
///         return due;
///     });
///
/// `prompt` is the position among the prompts of the home screen; several features may share it. `find` is called
/// often, so it must not send requests. Rewards that become due while the player is on the home screen open soon after.
/// If no reward is due, `fallback` may open something else at this position.
void AddDueRewards(HomePrompt prompt, std::function<std::vector<DueReward>()> find, HomePrompter fallback = {});
/// Whether any reward is due. Less important home screen prompts wait until all rewards are claimed.
bool AreRewardsDue();
/// If an event has ended since the last call, returns the home screen prompt that shows its result; otherwise none. The
/// home screen uses this to show the result to players who were already there when the event ended.
std::optional<HomePrompt> TakeNewlyEndedEvent();

void RegisterDueRewards(Features& features);

} // namespace client

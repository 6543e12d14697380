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
    /// Opens a dialog that also claims this reward. Returns whether a dialog was shown.
    std::function<platform::Task<bool>()> openOwnDialog = {};
    /// Only for events that have ended: returns the player's result. Call it after `claim`.
    std::function<std::string()> outcome = {};
};

/// Registers a home screen prompt that grants due rewards. `find` returns the rewards. It is called often, so it must
/// not send requests. `fallback` is another prompt, shown if no rewards are due.
void AddDueRewards(HomePrompt prompt, std::function<std::vector<DueReward>()> find, HomePrompter fallback = {});
/// Whether any reward is due.
bool AreRewardsDue();
/// Returns the home screen prompt for an event that has ended since the last call, if any.
std::optional<HomePrompt> TakeEndedEventPrompt();

void RegisterDueRewards(Features& features);

} // namespace client

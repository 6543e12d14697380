#pragma once

#include "ui/Icons.h"

namespace client {

/// How a reward is displayed: icon and text. Used by all rows, wheels and chests that show rewards.
struct RewardLook {
    game::AssetRef Icon; // if empty, the icon of the content record is shown
    int Etid = 0;
    std::string Text; // for example "x1,500", "10-20", "2 hours without ads" or "Booster"
    int Discount = 0; // discount in percent
    int Seconds = 0;  // how long the reward lasts; 0 if it does not expire
    bool IsAvatar = false, IsTile = false;

    /// Shows the icon in the slot. With `preferHeroIcon`, shows the large picture of the content record instead, unless
    /// the reward has an icon of its own.
    void ShowIcon(const IconSlot& slot, bool preferHeroIcon = false) const;
};

/// Formats an amount, the same on every screen: "x1,500".
std::string AmountText(std::int64_t amount);

/// Returns how to display a granted reward. Returns none for grants that players do not see, such as counters.
std::optional<RewardLook> LookOf(const game::Grant& grant);

/// Returns the name of the resource that belongs to the grant, such as "Hints"; empty if there is none.
std::string NameOf(const game::Grant& grant);

/// Formats a time without ads in its largest unit, such as "2 days without ads". Drops the rest.
std::string AdFreeText(int minutes);

/// Formats a duration in whole minutes, followed by ":00": "5:00", "90:00". Drops the remaining seconds.
std::string RewardTimeText(int seconds);

} // namespace client

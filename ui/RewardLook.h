#pragma once

#include "ui/Icons.h"

namespace client {

/// What there is to see of a reward, for every row, wheel or chest that shows one.
struct RewardLook {
    game::AssetRef Icon; // empty: that of the record
    int Etid = 0;
    std::string Text; // "x1,500", "10-20", "2 hours without ads", "Booster"
    int Discount = 0; // percent
    int Seconds = 0;  // after which it is over; 0: never
    bool IsAvatar = false, IsTile = false;

    /// Fills the slot with its picture, the large one where there is one and it is wanted.
    void ShowIcon(const IconSlot& slot, bool preferHeroIcon = false) const;
};

/// How many there are of something, on every screen alike: "x1,500".
std::string AmountText(std::int64_t amount);

/// None for what has no look of its own, such as counters.
std::optional<RewardLook> LookOf(const game::Grant& grant);

/// What there is of it, such as "Hints"; empty where its text says so itself.
std::string NameOf(const game::Grant& grant);

/// "2 days without ads", as long as it is at least a minute.
std::string AdFreeText(int minutes);

/// How long a reward lasts, in whole minutes: "5:00", "90:00".
std::string RewardTimeText(int seconds);

} // namespace client

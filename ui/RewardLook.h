#pragma once

#include "ui/Icons.h"

namespace client {

/// The look of a reward, for all rows, wheels and chests that show one.
struct RewardLook {
    game::AssetRef Icon; // empty for the record's icon
    int Etid = 0;
    std::string Text; // "x1,500", "10-20", "2 hours without ads", "Booster"
    int Discount = 0; // percent
    int Seconds = 0;  // until it expires; 0 for never
    bool IsAvatar = false, IsTile = false;

    /// Shows the icon in the slot; the large picture if there is one and `preferHeroIcon` is set.
    void ShowIcon(const IconSlot& slot, bool preferHeroIcon = false) const;
};

/// Formats an amount, the same on every screen: "x1,500".
std::string AmountText(std::int64_t amount);

/// Returns none for grants that are not shown, such as counters.
std::optional<RewardLook> LookOf(const game::Grant& grant);

/// Returns the name of the granted resource, such as "Hints"; empty for all other grants.
std::string NameOf(const game::Grant& grant);

/// "2 days without ads". There has to be at least one minute.
std::string AdFreeText(int minutes);

/// Formats a reward's duration in whole minutes: "5:00", "90:00".
std::string RewardTimeText(int seconds);

} // namespace client

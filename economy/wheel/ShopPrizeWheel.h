#pragma once

#include "economy/wheel/WheelSpins.h"
#include "ui/Reminders.h"

namespace game {

/// Creates a command that counts a spin. `firstSpin` is true for the free spin: the count then starts again, and so
/// does the waiting time for the next free spin.
PlayerCommand CreateMarkShopPrizeWheelSpinCommand(bool firstSpin);
/// Stores the prize that the player may collect, in place of the previous one.
PlayerCommand CreateSetShopPrizeWheelGrantCommand(const Grant& grant);
PlayerCommand CreateMarkShopPrizeWheelClaimedCommand();
void AddShopPrizeWheelCommands(CommandTable& commands);

/// Returns the time of the next free spin. If a free spin is available now, this time is not later than `now`.
Time NextFreeWheelSpin(const Player& player, Time now);

} // namespace game

namespace client {

struct Features;

/// The shop's wheel, with a free spin every twelve hours. The prize is kept until the player collects it or spins
/// again.
class ShopPrizeWheelManager : public platform::Object {
public:
    static bool IsUnlocked();
    static bool IsFreeSpinReady();
    static std::optional<game::Grant> StoredPrize();

    /// Spins the wheel and stores the prize, which the player can then collect with Claim. While a free spin is
    /// available, `payment` must be Free; at other times it must not be Free.
    platform::DetachedTask<std::optional<WheelSpin>> Spin(WheelPayment payment);
    /// Grants the stored prize in return for the payment. `payment` must not be Free, even after a free spin.
    platform::DetachedTask<std::optional<game::Grant>> Claim(WheelPayment payment);

    void ScheduleLocalNotification(const ScheduleReminder& schedule) const;

private:
    bool isBusy = false;
};

void RegisterPrizeWheels(Features& features);

} // namespace client

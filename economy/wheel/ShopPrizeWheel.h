#pragma once

#include "economy/wheel/WheelSpins.h"
#include "ui/Reminders.h"

namespace game {

/// A spin: the first of its period is free, the others replace its prize.
PlayerCommand CreateMarkShopPrizeWheelSpinCommand(bool firstSpin);
/// What the player may collect; it takes the place of what he had there.
PlayerCommand CreateSetShopPrizeWheelGrantCommand(const Grant& grant);
PlayerCommand CreateMarkShopPrizeWheelClaimedCommand();
void AddShopPrizeWheelCommands(CommandTable& commands);

/// When the next free spin comes; in the past while there is one.
Time NextFreeWheelSpin(const Player& player, Time now);

} // namespace game

namespace client {

struct Features;

/// The shop's wheel: a free spin every twelve hours. Its prize waits until the player collects it or spins for another.
class ShopPrizeWheelManager : public platform::Object {
public:
    static bool IsUnlocked();
    static bool IsFreeSpinReady();
    static std::optional<game::Grant> WaitingPrize();

    /// Pays, draws and keeps the prize, in one save. None when nothing was paid.
    platform::Errand<std::optional<WheelSpin>> Spin(WheelPayment payment);
    /// Gives the prize that waits.
    platform::Errand<std::optional<game::Grant>> Claim(WheelPayment payment);

    /// Tells the player of the next free spin, but not who has left the wheel alone for a week.
    void ScheduleLocalNotification(const ScheduleReminder& schedule) const;

private:
    bool isBusy = false;
};

void RegisterPrizeWheels(Features& features);

} // namespace client

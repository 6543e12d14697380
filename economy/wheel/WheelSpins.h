#pragma once

#include "economy/wheel/PrizeWheelRules.h"
#include "platform/core/Task.h"

namespace client {

using WheelSpin = game::PrizeWheelRewardGrantedModelEvent;
inline const game::Grant& PrizeOf(const WheelSpin& spin) { return spin.prizes(spin.prize_index()).grant(); }

/// Draws the prize of the player's next spin, but does not grant it.
platform::Task<std::optional<WheelSpin>> DrawPrize(int wheelEtid, game::WheelPrize forced = {},
                                                   game::WheelPrize avoided = {});

enum class WheelPayment { Free, Video, Coins };
constexpr int WheelPrice = 20; // price in coins, both for a spin and for collecting its prize
/// Whether an ad is available to pay for a spin. It can be a rewarded video or an interstitial.
bool HasAdForWheel();
/// Takes the payment and runs the given commands, so that both are saved together. Returns false if the payment fails
/// or the player cancels it.
platform::DetachedTask<bool> PayForWheel(WheelPayment payment, std::string source,
                                         std::vector<game::PlayerCommand> commands);

/// Draws a prize, takes the payment and grants the prize. Returns none if the player did not pay, or if no prize could
/// be drawn.
platform::DetachedTask<std::optional<WheelSpin>> SpinWheel(int wheelEtid, WheelPayment payment, std::string source,
                                                           std::vector<game::PlayerCommand> extraCommands = {});

/// Returns the prize that the player has won but not paid for. It is stored until the player collects it or spins that
/// wheel again.
std::optional<game::Grant> FindStoredPrize(int wheelEtid);
/// Like SpinWheel, but does not grant the prize. Stores it, so that the player can pay for it with CollectStoredPrize.
platform::DetachedTask<std::optional<WheelSpin>> SpinForStoredPrize(int wheelEtid, WheelPayment payment,
                                                                    std::string source, game::WheelPrize forced,
                                                                    std::vector<game::PlayerCommand> extraCommands);
/// Takes the payment and grants the stored prize. Returns none if no prize is stored, if the payment fails, or if
/// `payment` is `Free`.
platform::DetachedTask<std::optional<game::Grant>>
CollectStoredPrize(int wheelEtid, WheelPayment payment, std::string source, game::GrantContextType reason,
                   std::vector<game::PlayerCommand> extraCommands = {});

/// Returns the number of unused spins that the player owns.
int CountOwnedSpins(int wheelEtid);
/// Uses one of the player's spins. Pass this command to SpinWheel in `extraCommands`.
game::PlayerCommand CreateUseOwnedSpinCommand(int wheelEtid);
/// Returns the entity template id of a wheel for which the player owns an unused spin; 0 for none.
int FindOwnedSpin();
/// Uses all of the player's spins for one wheel at once, without showing the wheel. FindOwnedSpin chooses the wheel.
/// Returns the prizes.
platform::DetachedTask<std::vector<game::Grant>> UseOwnedSpins();

} // namespace client

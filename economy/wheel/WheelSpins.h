#pragma once

#include "economy/wheel/PrizeWheelRules.h"
#include "platform/core/Task.h"

namespace client {

using WheelSpin = game::PrizeWheelRewardGrantedModelEvent;
inline const game::Grant& PrizeOf(const WheelSpin& spin) { return spin.prizes(spin.prize_index()).grant(); }

/// Lets the player's dice decide what his next spin of a wheel wins. Nobody has seen it yet and nothing is paid: the
/// prize is given together with the price, in one save, and only then the wheel turns.
platform::Task<std::optional<WheelSpin>> DrawPrize(int wheelEtid, game::WheelPrize forced = {},
                                                   game::WheelPrize avoided = {});

enum class WheelPayment { Free, Video, Coins };
constexpr int WheelPrice = 20; // in coins, for a spin and for what it has won
/// Whether an ad can pay for it: a video, else one that nobody has to watch to its end.
bool HasAdForWheel();
/// Takes the price and runs the commands with it. Whether that was done.
platform::Errand<bool> PayForWheel(WheelPayment payment, std::string source, std::vector<game::PlayerCommand> commands);

/// One spin whose prize is given at once, in the save of its price and its marks. None when nothing was paid.
platform::Errand<std::optional<WheelSpin>> SpinWheel(int wheelEtid, WheelPayment payment, std::string source,
                                                     std::vector<game::PlayerCommand> marks = {});

/// What the wheel has won and its player has not paid for yet. It waits in his record until he collects it, or until
/// another spin of that wheel takes its place.
std::optional<game::Grant> FindWaitingPrize(int wheelEtid);
/// One whose prize has a price of its own, and waits for it.
platform::Errand<std::optional<WheelSpin>> SpinForWaitingPrize(int wheelEtid, WheelPayment payment, std::string source,
                                                               game::WheelPrize forced,
                                                               std::vector<game::PlayerCommand> marks);
/// Gives what waits at the wheel. None when nothing does, or when nothing was paid.
platform::Errand<std::optional<game::Grant>> CollectWaitingPrize(int wheelEtid, WheelPayment payment,
                                                                 std::string source, game::GrantContextType reason,
                                                                 std::vector<game::PlayerCommand> marks = {});

/// Spins that the player has been given or has bought, and not used.
int CountOwnedSpins(int wheelEtid);
/// Uses one: a mark for SpinWheel.
game::PlayerCommand CreateUseOwnedSpinCommand(int wheelEtid);
/// The first wheel with one; 0 for none.
int FindOwnedSpin();
/// All of that wheel at once, without showing it. What they have won.
platform::Errand<std::vector<game::Grant>> UseOwnedSpins();

} // namespace client

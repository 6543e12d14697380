#pragma once

#include "state/Commands.h"

namespace game {

// Gains that cannot be earned again, such as purchases. If the player chooses between two saves, these gains must not
// be lost, whichever save is continued. So the player's record stores the commands that gave them, and the continued
// save executes those that it lacks.

/// Registers a function that returns the unique name of a gain, such as its transaction id or promotion code. Gains for
/// which it returns an empty name are not stored.
template <class Payload> void RegisterGainName(std::string (*nameOf)(const Payload&));

/// Stores the command that gave a gain, so that another save can execute it later. Keeps only the latest gains of each
/// type. If `hasBeenNotified` is false, the player is notified of the gain when the other save executes the command.
void RecordGain(Player& player, const PlayerCommand& command, bool hasBeenNotified = true);
/// Whether the player has already been notified of the gain that this stored command gives.
bool HasBeenNotified(const PlayerCommand& command);
/// Returns the account to which a guest has transferred the gain; 0 if it was not transferred. No other account may
/// receive it.
std::int64_t RecipientOf(const PlayerCommand& command);
void TrimGains(Player& player);

/// Whether this save already contains the gain that the command gives.
bool HasGained(const Player& player, const PlayerCommand& command);

/// Compares two saves. Returns a command for each gain that `other` contains and `player` lacks. Skips gains that are
/// so old that `player` may no longer list them.
std::vector<PlayerCommand> FindMissingGains(const LivePlayer& player, const Player& other);

/// Whether `player` contains purchases that `other` lacks. Ignores purchases that a guest has transferred to a third
/// account.
bool HasBoughtMore(const Player& player, const Player& other);

/// Copies the gains of an abandoned save to `pending`, from where the save that the player continues receives them.
/// Skips gains that a guest has transferred to another account. Also copies the purchase counters, unless they were
/// transferred before.
void AddPendingGains(Player& pending, const Player& abandoned);

/// Returns the gains that an account receives when a guest signs in to it. Also marks them as transferred in the
/// guest's save. So if the guest later signs in to another account, that account does not receive them again.
Player TransferGains(Player& guest, std::int64_t account);

/// Removes gains that are prizes of events. Call it when the save moves to another account, since that account has its
/// own event rankings.
void RemoveEventPrizes(Player& player);

// --- Implementation

/// Maps each type of command to the function that names its gains. The key is the number of the type's field in
/// PlayerCommand.
using GainNames = std::map<int, std::function<std::string(const PlayerCommand&)>>;
GainNames& NamesOfGains();

template <class Payload> void RegisterGainName(std::string (*nameOf)(const Payload&)) {
    NamesOfGains()[CaseOf<PlayerCommand, Payload>().number()] = [nameOf](const PlayerCommand& command) {
        return nameOf(PayloadOf<Payload>(command));
    };
}

} // namespace game

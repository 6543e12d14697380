#pragma once

#include "state/Commands.h"

namespace game {

// Gains that cannot be earned again, such as purchases, stay with the player whichever save is continued. The record
// stores the commands that gave them; the continued save runs those that it lacks.

/// Registers how to identify a gain: by the name of its transaction or code. Commands with an empty name are not
/// carried over.
template <class Payload> void RegisterGainName(std::string (*nameOf)(const Payload&));

/// Stores the command of a gain. Keeps the latest ones of each kind. With `hasBeenNotified` false, the player is
/// notified when another save runs it.
void RecordGain(Player& player, const PlayerCommand& command, bool hasBeenNotified = true);
/// Whether the player has been notified of this gain.
bool HasBeenNotified(const PlayerCommand& command);
/// Returns the account to which a guest has transferred the gain; 0 for none. No other account may get it.
std::int64_t RecipientOf(const PlayerCommand& command);
void TrimGains(Player& player);

/// Whether this save has the gain of this command.
bool HasGained(const Player& player, const PlayerCommand& command);

/// Returns the commands of gains that the other save has and this one lacks.
std::vector<PlayerCommand> FindMissingGains(const LivePlayer& player, const Player& other);

/// Whether this save holds purchases that the other one lacks and would get.
bool HasBoughtMore(const Player& player, const Player& other);

/// Adds the gains of an abandoned save to those that wait for the continued one, except gains that a guest has
/// transferred to another account.
void AddPendingGains(Player& pending, const Player& abandoned);

/// Returns the gains that an account gets when a guest signs in. Marks them as transferred in the guest's save, since
/// the guest may later sign in to another account.
Player TransferGains(Player& guest, std::int64_t account);

/// Removes the prizes of events when the save moves to another account, which has its own event rankings.
void RemoveEventPrizes(Player& player);

// --- Implementation

using GainNames = std::map<int, std::function<std::string(const PlayerCommand&)>>; // by kind of command
GainNames& NamesOfGains();

template <class Payload> void RegisterGainName(std::string (*nameOf)(const Payload&)) {
    NamesOfGains()[CaseOf<PlayerCommand, Payload>().number()] = [nameOf](const PlayerCommand& command) {
        return nameOf(PayloadOf<Payload>(command));
    };
}

} // namespace game

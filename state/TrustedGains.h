#pragma once

#include "state/Commands.h"

namespace game {

// What the player has from outside and cannot earn again, such as a purchase, stays his whichever of his games goes on.
// His record keeps the commands by which it came; in the game that goes on they run once more, unless it knows them.

/// By what name games know what such a command has brought: that of a transaction or code. One without a name stays
/// behind.
template <class Payload> void NameGain(std::string (*nameOf)(const Payload&));

/// Notes what a command has brought. Of each kind the latest stay. What came while somebody else played on his device
/// he is told once he has it.
void NoteGain(Player& player, const PlayerCommand& command, bool hasBeenTold = true);
/// Whether he knows already what a noted command has brought.
bool HasBeenTold(const PlayerCommand& noted);
/// The account to which a guest has taken it along: nobody else gets it. 0 where there is none.
std::int64_t WhoHasHad(const PlayerCommand& noted);
void ForgetOldGains(Player& player);

/// Whether this game has had what the command brings.
bool HasGained(const Player& player, const PlayerCommand& command);

/// The commands that have yet to run in this game, as they did in another one of the player.
std::vector<PlayerCommand> FindMissingGains(const LivePlayer& player, const Player& other);

/// Whether he has bought something in this game that the other one does not know and would get.
bool HasBoughtMore(const Player& player, const Player& other);

/// Of a game that is left: what the one that goes on needs to know of it, joined with what waits already. In a guest's
/// game that he has taken along may be what another account has had.
void KeepGains(Player& waiting, const Player& left);

/// A guest signs in: what this account gets of his. He may go back to his own game and sign in as somebody else, so it
/// is noted there: each thing goes to one account.
Player HandOverGains(Player& guest, std::int64_t account);

/// The game goes on with another account, which has places of its own in each event.
void ForgetPrizesOfEvents(Player& player);

// ---

using GainNames = std::map<int, std::function<std::string(const PlayerCommand&)>>; // by kind of command
GainNames& NamesOfGains();

template <class Payload> void NameGain(std::string (*nameOf)(const Payload&)) {
    NamesOfGains()[CaseOf<PlayerCommand, Payload>().number()] = [nameOf](const PlayerCommand& command) {
        return nameOf(PayloadOf<Payload>(command));
    };
}

} // namespace game

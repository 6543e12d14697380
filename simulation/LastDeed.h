#pragma once

#include "platform/core/Time.h"

namespace game {

// How far a player is in a game, to tell his games apart. What he did last himself is in his record, whatever it was:
// where two games have the same, he has gone on in neither since, however often they were opened and closed.

/// The command was his doing.
void NoteDeed(Player& player, const PlayerCommandHeader& command);
/// When he did something in this game last.
Time LastPlayedOn(const Player& player);

/// How far he is, in one line: it changes when he has gone on.
std::string ProgressOf(const Player& player);
/// Noted by a program that did not know yet what he did last: it has compared figures.
bool IsInFigures(const std::string& progress);

} // namespace game

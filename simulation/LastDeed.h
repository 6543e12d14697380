#pragma once

#include "platform/core/Time.h"

namespace game {

// How far a player is in a game, to tell his games apart. His record names what he did last himself, whatever it was:
// where two games have the same, he has gone on in neither since, however often they were opened and closed. Behind it
// stand the latest deeds that another device may know, so that each game says from which ones it has come, and which
// ones he has left for it.

/// The command was his doing. It takes the place of what he did before.
void NoteDeed(Player& player, const PlayerCommand& command);
/// Another device may have this game as it was then.
void NoteSeen(Player& player, const std::string& progress);
/// He goes on with the one of two games: no other device has to ask him again.
void NoteChoice(Player& chosen, const Player& left);
/// When he did something in this game last.
Time LastPlayedOn(const Player& player);
/// What he would call it: "match", "puzzle", "word", "letters", "jumble", "journey", "shop"; empty where nobody knows.
std::string LastPlayed(const Player& player);
/// Whether everything that he did in the earlier game is in the later one.
bool HasComeFrom(const Player& later, const Player& earlier);
/// Whether he has left this game for that one, as it is here.
bool WasChosenOver(const Player& chosen, const Player& left);
/// Whether he has done something here that is not in the game elsewhere.
bool IsAnotherGame(const Player& elsewhere, const Player& here);

/// How far he is, in one line: it changes when he has gone on.
std::string ProgressOf(const Player& player);
/// Noted by a program that did not know yet what he did last: it has compared figures.
bool IsInFigures(const std::string& progress);

} // namespace game

#pragma once

#include "backend/Participants.h"

namespace backend {

// Steps that match actions share. Nothing is stored before SaveMatch.

/// Maximum bytes of a chat message or other text in a match: a few sentences in any script. Every answer with the match
/// contains all of them.
constexpr std::size_t maxChatText = 4 << 10;

using TextNames = std::initializer_list<std::pair<const char*, const char*>>;
/// Copies texts of the request into the match. Each pair holds the name in the request and the name in the match. A
/// missing text becomes empty, never null.
void CopyTexts(const Call& call, MatchRecord& match, TextNames names);
void NotifyOpponent(const Call& call, const MatchRecord& match);
/// Marks a challenge as accepted, and notifies the opponent. Returns false if it was accepted before, or is over.
bool AcceptChallenge(const Call& call, MatchRecord& match);
/// Plans the reminders in the request. Their delays count from the last move.
void PlanReminders(const Call& call, MatchRecord& match);
void SetExpiry(MatchRecord& match);
bool IsExpired(const MatchRecord& match, Int now);
void AddChatLine(const Call& call, MatchRecord& match, Id sender, std::string text);
/// Clears the planned move of a computer player.
void ClearBotMove(MatchRecord& match);
/// Ends the match. `winner` is 0 for a draw, and none if the match does not count.
void FinishMatch(const Call& call, MatchRecord& match, std::optional<Id> winner);
/// Ends a match that `loser` has conceded or let expire. The opponent wins if both have played; otherwise the match
/// does not count.
void Concede(const Call& call, MatchRecord& match, Id loser, bool isTimedOut);
/// Ends the match without a winner, however many turns were played.
void CancelMatch(const Call& call, MatchRecord& match);

/// These functions return the match as "NewMatch". AnswerEnd adds the caller's state, and AnswerNewMatch also the
/// opponent's.
Answer AnswerMatch(const Call& call, Id matchId);
Answer AnswerEnd(const Call& call, Id matchId);
Answer AnswerNewMatch(const Call& call, Id matchId);

} // namespace backend

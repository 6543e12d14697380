#pragma once

#include "backend/Participants.h"

namespace backend {

// Functions that several match actions share. None of them saves the match; call SaveMatch afterwards.

/// Maximum bytes of a chat message or other text in a match: a few sentences in any script. Each response with the
/// match contains all of its texts.
constexpr std::size_t maxChatText = 4 << 10;

using TextNames = std::initializer_list<std::pair<const char*, const char*>>;
/// Copies texts from the request to the match. Each pair holds a text's name in the request and its name in the match.
void CopyTexts(const Call& call, MatchRecord& match, TextNames names);
void NotifyOpponent(const Call& call, const MatchRecord& match);
/// Marks a challenge as accepted, and notifies the opponent. Returns false if the challenge was accepted before, or if
/// the match is over.
bool AcceptChallenge(const Call& call, MatchRecord& match);
/// Schedules the reminders that the request contains, in place of earlier ones. Their delays count from the last move.
void PlanReminders(const Call& call, MatchRecord& match);
void SetExpiry(MatchRecord& match);
bool IsExpired(const MatchRecord& match, Int now);
void AddChatLine(const Call& call, MatchRecord& match, Id sender, std::string text);
/// Clears the planned move of a bot.
void ClearBotMove(MatchRecord& match);
/// Ends the match. `winner` is 0 for a draw, and none if the match does not count.
void FinishMatch(const Call& call, MatchRecord& match, std::optional<Id> winner);
/// Ends a match that `loser` has conceded or let expire. The opponent wins if both have played; otherwise the match
/// does not count.
void Concede(const Call& call, MatchRecord& match, Id loser, bool isTimedOut);
/// Ends the match without a winner, however many turns were played.
void CancelMatch(const Call& call, MatchRecord& match);

/// These functions return the match as "NewMatch". AnswerEnd adds the caller's player data, and AnswerNewMatch also
/// those of the opponent.
Answer AnswerMatch(const Call& call, Id matchId);
Answer AnswerEnd(const Call& call, Id matchId);
Answer AnswerNewMatch(const Call& call, Id matchId);

} // namespace backend

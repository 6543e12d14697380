#pragma once

#include "backend/Participants.h"

namespace backend {

// What the actions of a match have in common. Nothing is stored before SaveMatch.

/// Of a chat or of news: one sentence or a few, in any alphabet. Each answer with the match brings all of them.
constexpr std::size_t longestLine = 4 << 10;

/// A first turn that nobody answers; matches without a time limit would wait for ever.
constexpr Id abandonedAfter = 80 * 60 * 60;

using Names = std::initializer_list<std::pair<const char*, const char*>>;
/// Texts go on as they were sent; one that is missing is empty, never null.
void CopyTexts(const Call& call, MatchRecord& match, Names names);
void TellOpponent(const Call& call, const MatchRecord& match);
/// Who was asked for a match is there, and the other one sees it. Whether that is new.
bool SitDown(const Call& call, MatchRecord& match);
/// Reminders count from the last move.
void PlanReminders(const Call& call, MatchRecord& match);
void SetExpiry(MatchRecord& match);
bool IsExpired(const MatchRecord& match, Id now);
void AddLine(const Call& call, MatchRecord& match, Id sender, std::string text);
/// A computer has made its next move, or makes none.
void ClearBotMove(MatchRecord& match);
/// The winner is 0 for a draw; a match that nobody won lists none.
void Finish(const Call& call, MatchRecord& match, std::optional<Id> winner);
/// Counts once both have played.
void Concede(const Call& call, MatchRecord& match, Id loser, bool isTimedOut);
/// Ends the match for both, however far it has come. It counts for nobody.
void CallOff(const Call& call, MatchRecord& match);

/// "NewMatch"; at the end of a match also the caller's own part, for a new one also his opponent's.
Answer AnswerMatch(const Call& call, Id made);
Answer AnswerEnd(const Call& call, Id made);
Answer AnswerNewMatch(const Call& call, Id made);

} // namespace backend

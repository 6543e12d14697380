#include "match/lifecycle/Rematches.h"

#include "app/TimeManager.h"
#include "match/lifecycle/GameMatchManager.h"

namespace client {

/// Whether the opponent created the match, and the player has not joined yet.
static bool IsUnansweredInvitation(const Match& match) {
    return match.CreatedBy != match.MyPlayerId && !match.IsComplete() && !match.IsActiveMatch && match.TurnCount < 2;
}

bool IsOpponentWaitingInDuel(const Match& match) {
    return match.IsDuelMatch() && match.IsInProgress() && IsUnansweredInvitation(match) &&
           match.SecondsTillExpires(GameTime::Now()) > 0;
}

bool HasOpponentJoinedDuel(const Match& match) {
    const bool isCreatedByOpponent = match.CreatedBy != match.MyPlayerId;
    return match.IsDuelMatch() &&
           (isCreatedByOpponent || match.IsActiveMatch || match.IsBotMatch || match.TurnCount > 1);
}

bool HasInvitationFailed(const Match& match) {
    return !match.IsPractice && match.WasCancelled() && !match.IsCalledOff && match.ConcededBy != match.CreatedBy &&
           (!match.IsActiveMatch || match.WasSilentInvite);
}

bool IsRematchByOpponent(const Match& match) { return !match.RematchOf.empty() && IsUnansweredInvitation(match); }

const Match* FindRematchByOpponent(const Match& played) {
    if (played.IsPractice || !OnlineMatches()) return nullptr;
    for (const auto& [id, match] : OnlineMatches()->AllMatches())
        if (match.RematchOf == played.UniqueId && IsUnansweredInvitation(match)) return &match;
    return nullptr;
}

} // namespace client

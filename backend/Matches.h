#pragma once

#include "backend/Blobs.h"

namespace backend {

/// Ends the caller's expired matches. A result that the player has not seen within two days stays listed for 60 days
/// from the player's next visit. This function records the time of that visit.
void ExpireMatches(const Call& call);
/// Returns the caller's match data: formats, own state, and open and recently finished matches.
json::object DescribeMatches(const Call& call);
/// Returns the blob that holds a match's board. With `isWriting`, returns none if the player may not change the board
/// now.
std::optional<Blob> FindBoardBlob(ServiceContext& context, const Blob& signedBlob, bool isWriting);
/// Sends some of the reminders that are due. Returns whether there were any.
bool SendReminders(ServiceContext& context);
/// Hides the match from the player, but remembers a human opponent for rematches.
void HideMatch(Database& data, Id match, Id player);
/// Cleans up some finished matches, beginning after this id. Hides old results from the players. Deletes the board of a
/// match that no player lists any more, and after 60 days the match itself. Returns the last id checked; 0 if there
/// were no more matches.
Id ClearOldMatches(ServiceContext& context, Id afterId);

void AddMatchActions(Actions& actions);

} // namespace backend
